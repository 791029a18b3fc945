/** The editor's own menus and pickers for the fields of blocks. */
import { type Block, type BlockSvg, type Field, type FieldDropdown, list_choices, Plyk } from '#plyk';
import { block_definitions } from '../block_definitions.ts';
import type { MenuRecord } from './block_table.ts';
import { get_entry_number } from './option_icons.ts';
import { get_block_data_provider as provider } from './provider_slot.ts';
import type { WidgetRequest } from './widget_request.ts';

/** What its block's definition says of a menu. */
export const get_menu_record = ({ source_block, name = '' }: Field): MenuRecord =>
  block_definitions.entries.get(source_block?.type ?? '')?.menus?.[name] ?? {};

/** Scenes and styles that carry numbers are shown as images. */
function get_img_type({ names = [] }: MenuRecord) {
  return (['scene', 'style'] as const).find((kind) => names.includes(kind));
}

export const place_beside = ({ left, top, bottom }: DOMRect, gap: number) => ({
  left,
  top: bottom + gap,
  bottom: innerHeight - top + gap,
});

/** In the lower half of the window a menu opens above its field, however short it is. */
function place_menu(frame: DOMRect, gap: number): WidgetRequest['position'] {
  const { left, top, bottom } = place_beside(frame, gap);
  return top > innerHeight / 2 ? { left, bottom } : { left, top };
}

type Popup = Pick<WidgetRequest, 'type' | 'option'> & Partial<Pick<WidgetRequest, 'is_have_index' | 'item_type'>>;

/** Opens a pop-up beside a field. All that is chosen until it closes is one step to undo. */
export function open_field_popup(field: Field, popup: Popup, find_place = place_menu) {
  const block = field.source_block as BlockSvg | null;
  const { name } = field;
  if (!block || !field.svg_group || !name) return;
  const scale = block.workspace.get_scale();
  // A menu that fills its slot is edited as the whole slot.
  const frame = (block.is_shadow() ? block.svg_group : field.svg_group).getBoundingClientRect();
  const step = Plyk.utils.gen_uid();
  // The field owns the place for pop-ups: whatever closes that place closes the menu, once.
  Plyk.widget_div.show(field, () => provider().hide_widget());
  provider().show_widget({
    is_have_index: false,
    ...popup,
    value: field.get_value(),
    set_value(chosen, goes_on = false) {
      // An answer may come late: the block may be gone then, or redrawn.
      const field_now = block.disposed ? Plyk.mainWorkspace?.get_block_by_id(block.id)?.get_field(name) : field;
      Plyk.events.in_group(step, () => field_now?.set_value(chosen));
      if (!goes_on) Plyk.widget_div.hide_if_owner(field);
    },
    position: find_place(frame, Plyk.theme.renderer.STATEMENT_ROW_PADDING_Y_TO_FIELD * scale),
    block_info: { scale: Math.max(1, scale), field_width: frame.width },
  });
}

function show_editor(this: Block, _set_value: (value: string) => void, _value: string, field: FieldDropdown) {
  const record = get_menu_record(field);
  const { picker } = record;
  const advanced = field.get_advanced_options();
  const option = advanced.length > 0 ? advanced : field.get_options();
  const is_numbered = list_choices(option).some(({ icon }) => get_entry_number(icon) !== undefined);
  const img_type = is_numbered ? get_img_type(record) : undefined;
  open_field_popup(field, {
    type: picker === 'keyboard' || picker === 'note' ? picker : 'dropdown',
    option,
    is_have_index: img_type ?? is_numbered,
    ...(img_type && { item_type: { img_type } }),
  });
}

export function register_field_editors() {
  Plyk.extensions.register_mixin('show_editor', { show_editor });
}
