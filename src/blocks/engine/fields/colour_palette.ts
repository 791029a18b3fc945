import { app_store } from '#app/store/app_store.ts';
import { type BlockSvg, FieldColour, Plyk } from '#plyk';
import { hide_palette, show_palette } from '#ui_kit/palette/palette_state.ts';

/** Distances to the field at scale 1. */
const BELOW = 33;
const LEFT = 10;
const GAP = 6;

/** In the lower half of the window the palette opens above its field. */
export function get_palette_place({ top, left }: { top: number; left: number }) {
  const field_height = BELOW * (Plyk.mainWorkspace?.get_scale() ?? 1);
  return top > innerHeight / 2 ? { left, bottom: innerHeight - top + field_height + GAP } : { left, top };
}

/** Lets colour fields open the editor's palette. Opening it changes nothing, and all choices are one step to undo. */
export function use_colour_palette() {
  FieldColour.prototype.show_editor = function () {
    const block = this.source_block as BlockSvg | null;
    const { name } = this;
    if (!block || !name) return;
    const scale = block.workspace.get_scale();
    const [x, y] = this.get_absolute_xy();
    const default_color = this.get_value();
    const step = Plyk.utils.gen_uid();
    Plyk.widget_div.show(this, () => app_store.dispatch(hide_palette()));
    app_store.dispatch(
      show_palette({
        show: true,
        top: y + BELOW * scale,
        left: x - LEFT * scale,
        default_color,
        select_color: (color) => {
          // The eyedropper answers later: the block may be gone then, or redrawn.
          const field = block.disposed ? Plyk.mainWorkspace?.get_block_by_id(block.id)?.get_field(name) : this;
          Plyk.events.in_group(step, () => field?.set_value(color ?? default_color));
        },
        dispose_callback: () => Plyk.widget_div.hide_if_owner(this),
      }),
    );
  };
}
