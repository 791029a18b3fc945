import type { Block } from '#plyk';
import { type Dial, default_slider_colours, inline_controllers, type Slider } from './inline_controller_tables.ts';

export type InlineControllerDetail = { type: 'angle'; detail: Dial } | { type: 'scroll'; detail: Slider };

type End = [value: number, label: string];
type ControllerOption = { controller?: boolean; min?: End; max?: End };

/** What a number is set with beside typing; nothing when it is only typed. */
export function choose_inline_controller(parent: Block | null, number: Block): InlineControllerDetail | undefined {
  if (!parent) return undefined;
  const controller = inline_controllers.entries.get(parent.type);
  if (controller && 'angle_table_style' in controller) {
    // In blocks with more numbers only one of them is a direction.
    const is_direction = parent.inputList.length <= 2 || parent.get_input_target_block('dir') === number;
    return is_direction ? { type: 'angle', detail: controller } : undefined;
  }
  const slider =
    controller && 'field' in controller
      ? controller.sliders[parent.get_field_value(controller.field) ?? '']
      : controller;
  const detail = get_device_slider(parent.stash_opt) ?? slider;
  return detail && { type: 'scroll', detail };
}

/** Blocks of devices bring the range that their device has. */
function get_device_slider({ controller, min, max }: ControllerOption = {}): Slider | undefined {
  if (!controller || !min || !max) return undefined;
  return { min_value: min[0], text_left: min[1], max_value: max[0], text_right: max[1], ...default_slider_colours };
}
