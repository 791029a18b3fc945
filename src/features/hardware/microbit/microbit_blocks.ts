import { body, head_icon_field, menu, number, row_end, words } from '#blocks/definitions/building/arguments.ts';
import { type Argument, blocks_of, hat_around, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { choices } from '#blocks/definitions/building/options.ts';
import { write_image } from '#blocks/engine/fields/lattice/lattice_image.ts';
import { get_custom_default, get_lattice_list, get_preset_default } from './pixel_list.ts';

const head = head_icon_field('BLOCK_MICROBIT_EVENT_ICON');
const action = menu('action', choices(['microbit_pressed', 'down'], ['microbit_released', 'up']));
const key = menu('key', () => [
  ['A', 'A'],
  ['B', 'B'],
]);
const incline = menu('incline', choices(['microbit_left', 'LEFT'], ['microbit_right', 'RIGHT']));
const operation = menu(
  'operation',
  choices(
    ['microbit_shake', 'SHAKE'],
    ['microbit_logo_up', 'LOGOUP'],
    ['microbit_logo_down', 'LOGODOWN'],
    ['microbit_screen_up', 'SCREENUP'],
    ['microbit_screen_down', 'SCREENDOWN'],
    ['microbit_free_fall', 'FREEFALL'],
    ['3G', 'THREEG'],
    ['6G', 'SIXG'],
    ['8G', 'EIGHTG'],
  ),
);
const axis = (name: string) => menu(name, choices(['microbit_strength', 'i'], ['x', 'x'], ['y', 'y'], ['z', 'z']));
const pin = menu('pin', choices(['P0', '0'], ['P1', '1'], ['P2', '2']));
/** The firmware says "false" for a high pin. */
const level = menu('level', choices(['microbit_high', 'false'], ['microbit_low', 'true']));
const x_and_y = ['x', 'y'].map((name) => number(name, 0, '0,4,1,,1'));
const intensity = number('intensity', 255, '0,255');

const preset_lattice: Argument = {
  type: 'field_lattice',
  name: 'preset_lattice',
  mode: 'preset',
  lattice: write_image(get_preset_default()),
  presets: get_lattice_list,
};
const custom_lattice: Argument = {
  type: 'field_lattice',
  name: 'custom_lattice',
  mode: 'custom',
  lattice: write_image(get_custom_default()),
};

export const microbit_blocks = blocks_of('BLUE_6', {
  microbit_when_press_key: hat_around('MICROBIT_WHEN_PRESS_KEY', head, action, key, row_end, body),
  microbit_when_incline: hat_around('MICROBIT_WHEN_INCLINE', head, incline, row_end, body),
  microbit_when_be_operated: hat_around('MICROBIT_WHEN_BE_OPERATED', head, operation, row_end, body),

  microbit_display_lattice_image: statement('MICROBIT_DISPLAY_LATTICE_IMAGE', preset_lattice),
  microbit_display_custom_lattice_image: statement('MICROBIT_DISPLAY_CUSTOM_LATTICE_IMAGE', custom_lattice),
  microbit_display_text: statement('MICROBIT_DISPLAY_TEXT', words('content', 'Hello', ['Number', 'String'])),
  microbit_set_light_intensity: statement('MICROBIT_SET_LIGHT_INTENSITY', intensity),
  microbit_set_xy_light_intensity: statement('MICROBIT_SET_XY_LIGHT_INTENSITY', ...x_and_y, intensity),
  microbit_turn_off_xy_light: statement('MICROBIT_TURN_OFF_XY_LIGHT', ...x_and_y),
  microbit_clear_screen: statement('MICROBIT_CLEAR_SCREEN'),

  microbit_is_press_key: reporter('Boolean', 'MICROBIT_IS_PRESS_KEY', action, key),
  microbit_is_incline: reporter('Boolean', 'MICROBIT_IS_INCLINE', incline),
  microbit_get_incline_angle: reporter('Number', 'MICROBIT_GET_INCLINE_ANGLE', incline),
  microbit_get_acceleration: reporter('Number', 'MICROBIT_GET_ACCELERATION', axis('acceleration')),
  microbit_get_light_intensity: reporter('Number', 'MICROBIT_GET_LIGHT_INTENSITY'),
  microbit_get_temperature: reporter('Number', 'MICROBIT_GET_TEMPERATURE'),
  microbit_get_compass_heading: reporter('Number', 'MICROBIT_GET_COMPASS_HEADING'),
  microbit_get_compass_field_strength: reporter(
    'Number',
    'MICROBIT_GET_COMPASS_FIELD_STRENGTH',
    axis('field_strength'),
  ),
  microbit_is_pin_level: reporter('Boolean', 'MICROBIT_IS_PIN_LEVEL', pin, level),
});
