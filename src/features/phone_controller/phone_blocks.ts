import { body, head_icon_field, menu, row_end } from '#blocks/definitions/building/arguments.ts';
import { type Argument, blocks_of, hat_around, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { choices } from '#blocks/definitions/building/options.ts';
import { get_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';

const phone = menu('mobile', () => get_block_data_provider().get_mobile_dropdown());
const direction = menu('type', choices(['UP', 'up'], ['DOWN', 'down'], ['LEFT', 'left'], ['RIGHT', 'right']));
const button = menu('type', choices(['BTN_A', 'A'], ['BTN_B', 'B'], ['BTN_X', 'X'], ['BTN_Y', 'Y']));
const button_event = menu(
  'btn_event_type',
  choices(['MOUSE_CLICK', 'click'], ['MOUSE_DOWN', 'keydown'], ['MOUSE_UP', 'keyup']),
);
const coordinate = (...axes: string[]) =>
  menu('coordinate', choices(...axes.map((axis): [string, string] => [`BTN_${axis.toUpperCase()}`, axis])));

const phone_hat = (message: string, icon: string, ...args: Argument[]) =>
  hat_around(message, head_icon_field(icon), phone, ...args, row_end, body);

export const mobile_control_blocks = blocks_of('SENSING_HUE', {
  on_mobile_slide: phone_hat('ON_MOBILE_SLIDE', 'BLOCK_MOBILE_CONTROL_HEAD', direction),
  on_mobile_slope: phone_hat('ON_MOBILE_SLOPE', 'BLOCK_MOBILE_SLOPE_HEAD', direction),
  on_mobile_click_btn: phone_hat('ON_MOBILE_CLICK_BTN', 'BLOCK_MOBILE_CONTROL_HEAD', button_event, button),
  on_mobile_shake: phone_hat('ON_MOBILE_SHAKE', 'BLOCK_MOBILE_SHAKE_HEAD'),
  get_mobile_slope_value: reporter('Number', 'GET_MOBILE_SLOPE_VALUE', phone, coordinate('x', 'y', 'z')),
  get_mobile_rocker_value: reporter('Number', 'GET_MOBILE_ROCKER_VALUE', phone, coordinate('x', 'y')),
  mobile_vibrate: statement('MOBILE_VIBRATE', phone),
});
