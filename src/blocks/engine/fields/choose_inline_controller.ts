import type { Block } from '#plyk';
import { default_slider_colours, dials, type Slider, sliders, sliders_by_choice } from './inline_controller_tables.ts';

export type InlineController = { type: 'angle'; face: string } | { type: 'scroll'; slider: Slider };

type End = [value: number, label: string];
type ControllerOption = { controller?: boolean; min?: End; max?: End };

/** What a number is set with beside typing; nothing when it is only typed. */
export function choose_inline_controller(parent: Block | null, number: Block): InlineController | undefined {
  if (!parent) return undefined;
  const face = dials[parent.type];
  if (face) {
    // In blocks with more numbers only one of them is a direction.
    const is_direction = parent.inputList.length <= 2 || parent.get_input_target_block('dir') === number;
    return is_direction ? { type: 'angle', face } : undefined;
  }
  const slider = get_device_slider(parent.stash_opt) ?? get_slider(parent);
  return slider && { type: 'scroll', slider };
}

/** Blocks of devices bring the range that their device has. */
function get_device_slider({ controller, min, max }: ControllerOption = {}): Slider | undefined {
  if (!controller || !min || !max) return undefined;
  return { min: min[0], left: min[1], max: max[0], right: max[1], colours: default_slider_colours };
}

function get_slider(parent: Block) {
  const by_choice = sliders_by_choice[parent.type];
  return by_choice ? by_choice.sliders[parent.get_field_value(by_choice.field) ?? ''] : sliders[parent.type];
}
