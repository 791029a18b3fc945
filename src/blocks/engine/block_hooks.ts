/** What the editor's blocks do otherwise than the engine's. */
import { app_store } from '#app/store/app_store.ts';
import { get_menu_record } from '#blocks/definitions/building/field_editors.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { type Field, FieldColour, I, Plyk } from '#plyk';
import { is_second_press } from '#ui_kit/double_click.ts';
import { edit_colour } from './fields/colour_palette.ts';

/** A teacher sees what is hidden from the class; with neither, nothing is hidden. */
function get_visibility({ visible }: { visible: I.BlockVisibility }) {
  const { VISIBLE, TRANSLUCENT, HIDDEN } = I.BlockVisibility;
  const mode = app_store.get_state().switch_mode_dialog_states.current_mode;
  if (mode === 'default' || visible === VISIBLE) return VISIBLE;
  return mode === 'teacher' ? TRANSLUCENT : HIDDEN;
}

function edit_field(field: Field) {
  if (field instanceof FieldColour) {
    edit_colour(field);
    return true;
  }
  if (get_menu_record(field).picker !== 'piano') return false;
  editor_parts.show_midi_keyboard(field);
  return true;
}

/** Once for the page, before the first workspace. */
export function set_block_hooks() {
  const with_large_images = new Set(get_toolbox_manager().get_blocks_with_type_icon());
  Object.assign(Plyk.hooks, {
    get_visibility,
    edit_field,
    get_image_scale: (block) => (with_large_images.has(block?.type ?? '') ? 1.2 : 1),
    is_second_press,
  } satisfies typeof Plyk.hooks);
}
