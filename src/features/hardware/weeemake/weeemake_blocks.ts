/*
 * Describes the blocks of the Weeemake board: first the arguments that several blocks share, then
 * the table that joins them with texts and icons into statements and reporters. The menus hold
 * strings, even where the board expects numbers. The names of blocks and arguments, such as
 * fan_speed and pin, are also the keys by which the blocks' functions are found and read their
 * input, so both sides have to change together.
 */
import { block_image_field, menu, number } from '#blocks/definitions/building/arguments.ts';
import { type Argument, blocks_of, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { choices } from '#blocks/definitions/building/options.ts';
import { notes } from './notes.ts';

/** A menu from the keys of its texts to the numbers that the board knows. */
const numbered = (name: string, ...entries: [key: string, value: number | string][]) =>
  menu(name, choices(...entries.map(([key, value]): [string, string] => [key, String(value)])));

/**
 * The value is the port number that goes into the command: port A gives 'M204 19 128' for a fan.
 * 17 is not offered here; the sound sensor's block has no port menu and asks for it itself.
 */
const port = numbered(
  'pin',
  ['weeemake_pin_none', 'none'],
  ['weeemake_pin_a', 19],
  ['weeemake_pin_b', 18],
  ['weeemake_pin_c', 16],
  ['weeemake_pin_d', 15],
);
/**
 * Also named 'pin', but it picks a lamp: the left yellow one is switched on by 'M119 4 1'.
 */
const tail_light = numbered(
  'pin',
  ['weeemake_left_yellow', 4],
  ['weeemake_left_red', 3],
  ['weeemake_right_yellow', 13],
  ['weeemake_right_red', 14],
);
const on_or_off = menu('on', choices(['led_on', 'on'], ['led_off', 'off']));
/**
 * 3 addresses both sides at once, which is also what the driver's stop line for the lights uses.
 */
const side = numbered('flanking', ['weeemake_all', 3], ['weeemake_left', 2], ['weeemake_right', 1]);
const measure = numbered('sensor_type', ['weeemake_temp', 0], ['weeemake_humi', 1]);
/**
 * The motor's number takes the place of the port in M200, so the driver remembers its stop line
 * under 1 or 2.
 */
const motor = numbered('pin', ['M1', 1], ['M2', 2]);
const line = numbered('line_num', ['S1', 1], ['S2', 2]);
/** In ms. */
const beats = numbered('beats', ['1/2', 500], ['1/4', 250], ['1/8', 125], ['1', 1000], ['2', 2000]);

const REMOTE_KEYS = 'A B C D E F ↑ ↓ ← → Setting 0 1 2 3 4 5 6 7 8 9'.split(' ');
/**
 * Paired with REMOTE_KEYS by position: 'A' is 69, '0' is 22 and '9' is 74. A key added to one list
 * needs its code at the same place in the other, or the later keys shift.
 */
const REMOTE_CODES = [69, 70, 71, 68, 67, 13, 64, 25, 7, 9, 21, 22, 12, 24, 94, 8, 28, 90, 66, 82, 74];
const remote_key = menu('button', () => REMOTE_KEYS.map((key, at) => [key, String(REMOTE_CODES[at])]));

/**
 * The type has to follow the spread, to replace the menu's own. create_note_field turns it back
 * into a dropdown whose editor is the piano. The option's value is the frequency, so the toolbox
 * default 262 selects C4.
 */
const note: Argument = {
  ...menu('hardware_midi', () => notes.map(({ name, frequency }) => [name, String(frequency)])),
  type: 'field_hardware_note',
  toolbox: '<field name="hardware_midi">262</field>',
};
const colour: Argument = { type: 'field_colour', name: 'color', colour: '#ff0000' };
/**
 * Three number inputs that start at 255, together white. They are spread into the block after port
 * and side, in the order in which the command lists them.
 */
const rgb = ['rgb_r', 'rgb_g', 'rgb_b'].map((name) => number(name, 255));

const icon = (name: string) => block_image_field(`BLOCK_WEEEMAKE_${name}`);

/**
 * The key of an entry is the block's type, and the capitals name its text. Reporters state the
 * type of their value first. The light and sound sensors and the remote control have no port
 * argument.
 */
export const weeemake_blocks = blocks_of('BLUE_6', {
  led_light_on: statement('LED_LIGHT_ON', icon('LED_ICON'), port, on_or_off),
  car_light_on: statement('CAR_LIGHT_ON', icon('LED_ICON'), tail_light, on_or_off),
  digital_show: statement('DIGITAL_SHOW', icon('DIGITAL'), port, number('value', 100)),
  buzzer_play_midi: statement('BUZZER_PLAY_MIDI', icon('BUZZER_ICON'), note, beats),
  fan_speed: statement('FAN_SPEED', icon('FAN'), port, number('speed', 0)),
  steering_angle: statement('STEERING_ANGLE', icon('9G_STEERING'), port, number('angle', 90)),
  rgb_light_color: statement('RGB_LIGHT_COLOR', icon('RGB_LIGHT'), port, side, colour),
  rgb_light_color_digital: statement('RGB_LIGHT_COLOR_DIGITAL', icon('RGB_LIGHT'), port, side, ...rgb),
  weeemake_motor_turn_speed: statement(
    'WEEEMAKE_MOTOR_TURN_SPEED',
    icon('BOTH_MOTOR_ICON'),
    motor,
    number('speed', 50),
  ),

  get_distance: reporter('Number', 'GET_DISTANCE', icon('ULTRASONIC_DISTANCE'), port),
  sensor_get_light_intensity: reporter('Number', 'SENSOR_GET_LIGHT_INTENSITY', icon('LIGHT_INTENSITY_ICON')),
  sensor_get_sound_intensity: reporter('Number', 'SENSOR_GET_SOUND_INTENSITY', icon('SOUND_INTENSITY_ICON')),
  get_temp_humi: reporter('Number', 'GET_TEMP_HUMI', icon('TEMP_HUMI'), port, measure),
  weeemake_get_potentiometer_angle: reporter(
    'Number',
    'WEEEMAKE_GET_POTENTIOMETER_ANGLE',
    icon('POTENTIOMETER_ICON'),
    port,
  ),
  weeemake_get_double_line: reporter('Number', 'WEEEMAKE_GET_DOUBLE_LINE', icon('GET_LINE'), port, line),
  weeemake_joystick_get_x_value: reporter('Number', 'WEEEMAKE_JOYSTICK_GET_X_VALUE', icon('JOYSTICK'), port),
  weeemake_joystick_get_y_value: reporter('Number', 'WEEEMAKE_JOYSTICK_GET_Y_VALUE', icon('JOYSTICK'), port),

  is_touch_sensor_switch: reporter('Boolean', 'IS_TOUCH_SENSOR_SWITCH', icon('TOUCH'), port),
  is_infrared_control: reporter('Boolean', 'IS_INFRARED_CONTROL', icon('INFRARED'), remote_key),
  weeemake_is_get_sport: reporter('Boolean', 'WEEEMAKE_IS_GET_SPORT', icon('SPORT_ICON'), port),
});
