/** The editor's own menus and pickers for the fields of blocks. */
import { type Block, type BlockSvg, type Field, type FieldDropdown, Plyk } from '#plyk';
import { get_block_data_provider as provider } from './provider_slot.ts';
import type { NumberedAs, WidgetRequest } from './widget_request.ts';

type FieldTable<T> = Record<string, Record<string, T>>;

/** Fields that are chosen on an image of keys. */
const pickers: FieldTable<'keyboard' | 'note'> = {
  on_keydown: { key: 'keyboard' },
  check_key: { key: 'keyboard' },
  get_notes: { note: 'note' },
};

/** Menus whose entries carry numbers; "scene" and "style" ones also show images of these. */
const numbered: FieldTable<NumberedAs> = {
  get_audios: { sound_id: true },
  get_whole_audios: { sound_id: true },
  get_midis: { midimusic_id: true },
  get_whole_midis: { midimusic_id: true },
  get_any_midis: { midimusic_id: true },
  backdrop_on_change: { sprite: 'scene' },
  get_current_scene: { scene: 'scene' },
  get_sensing_current_scene: { scene: 'scene' },
  get_current_costume: { style_id: 'style' },
};

const get_type = (block_type: string, field: string) => pickers[block_type]?.[field] ?? 'dropdown';

const is_have_index = (block_type: string, field: string): NumberedAs => numbered[block_type]?.[field] ?? false;

function get_img_type(block_type: string, field: string): 'scene' | 'style' | undefined {
  const kind = is_have_index(block_type, field);
  return typeof kind === 'string' ? kind : undefined;
}

/** Opens below what is edited; in the lower half of the window above it. */
export function place_beside({ left, top, bottom }: DOMRect, gap: number): WidgetRequest['position'] {
  return bottom + gap > innerHeight / 2 ? { left, bottom: innerHeight - top + gap } : { left, top: bottom + gap };
}

type Popup = Pick<WidgetRequest, 'type' | 'option'> & Partial<Pick<WidgetRequest, 'is_have_index' | 'item_type'>>;

/** Opens a pop-up beside a field. All that is chosen until it closes is one step to undo. */
export function open_field_popup(field: Field, popup: Popup) {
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
    position: place_beside(frame, Plyk.theme.renderer.STATEMENT_ROW_PADDING_Y_TO_FIELD * scale),
    block_info: { scale: Math.max(1, scale), field_width: frame.width },
  });
}

function show_editor(this: Block, _set_value: (value: string) => void, _value: string, field: FieldDropdown) {
  const { name = '' } = field;
  const advanced = field.get_advanced_options();
  const img_type = get_img_type(this.type, name);
  open_field_popup(field, {
    type: get_type(this.type, name),
    option: advanced.length > 0 ? advanced : field.get_options(),
    is_have_index: is_have_index(this.type, name),
    ...(img_type && { item_type: { img_type } }),
  });
}

export function register_field_editors() {
  Plyk.extensions.register_mixin('show_editor', { show_editor });
}
