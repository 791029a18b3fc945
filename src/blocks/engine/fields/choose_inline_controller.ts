import type { Block } from '#plyk';
import {
  angle_table_style,
  default_slider_colours,
  type Slider,
  sliders,
  sliders_by_choice,
} from './inline_controller_tables.ts';

export type InlineControllerDetail =
  { type: 'angle'; detail: { angle_table_style: string } } | { type: 'scroll'; detail: Slider };

type End = [value: number, label: string];
type ControllerOption = { controller?: boolean; min?: End; max?: End };

/** What a number is set with beside typing; nothing when it is only typed. */
export function choose_inline_controller(parent: Block | null, number: Block): InlineControllerDetail | undefined {
  if (!parent) return undefined;
  const face = angle_table_style[parent.type];
  if (face) {
    // In blocks with more numbers only one of them is a direction.
    const is_direction = parent.inputList.length <= 2 || parent.get_input_target_block('dir') === number;
    return is_direction ? { type: 'angle', detail: { angle_table_style: face } } : undefined;
  }
  const detail = get_device_slider(parent.stash_opt) ?? get_slider(parent);
  return detail && { type: 'scroll', detail };
}

/** Blocks of devices bring the range that their device has. */
function get_device_slider({ controller, min, max }: ControllerOption = {}): Slider | undefined {
  if (!controller || !min || !max) return undefined;
  return { min_value: min[0], text_left: min[1], max_value: max[0], text_right: max[1], ...default_slider_colours };
}

function get_slider(parent: Block) {
  const by_choice = sliders_by_choice[parent.type];
  return by_choice ? by_choice.sliders[parent.get_field_value(by_choice.field) ?? ''] : sliders[parent.type];
}
