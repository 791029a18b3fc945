import { app_store } from '#app/store/app_store.ts';
import { type BlockSvg, type FieldColour, Plyk } from '#plyk';
import { hide_palette, show_palette } from '#ui_kit/palette/palette_state.ts';

/** Distances to the field at scale 1. */
const BELOW = 33;
const LEFT = 10;
const GAP = 6;

export function get_palette_place({ top, left }: { top: number; left: number }) {
  const field_height = BELOW * (Plyk.mainWorkspace?.get_scale() ?? 1);
  return { left, top, bottom: innerHeight - top + field_height + GAP };
}

/** Opens the editor's palette for a field. Opening it changes nothing, and all choices are one step to undo. */
export function edit_colour(field: FieldColour) {
  const block = field.source_block as BlockSvg | null;
  const { name } = field;
  if (!block || !name) return;
  const scale = block.workspace.get_scale();
  const [x, y] = field.get_absolute_xy();
  const default_color = field.get_value();
  const step = Plyk.utils.gen_uid();
  Plyk.widget_div.show(field, () => app_store.dispatch(hide_palette()));
  app_store.dispatch(
    show_palette({
      show: true,
      top: y + BELOW * scale,
      left: x - LEFT * scale,
      default_color,
      select_color: (color) => {
        // The eyedropper answers later: the block may be gone then, or redrawn.
        const field_now = block.disposed ? Plyk.mainWorkspace?.get_block_by_id(block.id)?.get_field(name) : field;
        Plyk.events.in_group(step, () => field_now?.set_value(color ?? default_color));
      },
      dispose_callback: () => Plyk.widget_div.hide_if_owner(field),
    }),
  );
}
