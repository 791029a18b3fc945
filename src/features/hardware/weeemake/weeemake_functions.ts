/*
 * Maps every block of the Weeemake board to a call on the ELF mini driver. All but the buzzer go
 * through `command`, which pairs an M-code with a function that picks that code's arguments out of
 * the block. Speeds, angles and number channels are clamped before they are sent, and readings
 * with a known full scale come back as a percentage.
 */
import { colord } from 'colord';
import type { BlockArguments } from '#vorn';
import { type BoardFunctions, board_functions, type GetDevice } from '../block_functions.ts';
import { constrain, MAP } from '../ranges.ts';
import { ElfMini } from './elf_mini.ts';

type Run = BoardFunctions<ElfMini>[string];

/** The ports of the sensors on the board itself. */
const [LIGHT_SENSOR, SOUND_SENSOR, INFRARED_RECEIVER] = [21, 17, 2];
/** In ms: the menu's two beats. */
const LONGEST_NOTE = 2000;

/** A block that is one M-code. The reply is its value, in percent of `full_scale` where that is given. */
const command =
  (code: string, read_arguments: (args: BlockArguments) => unknown[], full_scale?: number): Run =>
  async (device, args) => {
    // Everything is turned into a number here, so a switch goes out as 1 or 0 and the text "12.50"
    // from `four_digits` as 12.5.
    const reply = await device.command(code, read_arguments(args).map(Number));
    // Without a full scale the reply is handed on as it came, not converted to a number.
    return full_scale ? MAP(Number(reply), 0, full_scale, 0, 100) : reply;
  };

const port = ({ pin }: BlockArguments) => [pin];
/**
 * Any value other than 'on' counts as off.
 */
const port_and_switch = ({ pin, on }: BlockArguments) => [pin, on === 'on'];
const port_and_speed = ({ pin, speed }: BlockArguments) => [
  pin,
  MAP(constrain(speed, -100, 100), -100, 100, -255, 255),
];

/** What fits on four digits; a point takes no place of its own. */
function four_digits(value: unknown) {
  // Fixed notation keeps tiny values from turning into exponents before the cut. The cut does not
  // round: 12.3456 gives "12.34". A minus sign does take a place: -12.345 gives "-12.3".
  const text = constrain(value, -999, 9999).toFixed(8);
  return text.slice(0, 5);
}

/**
 * Alpha is dropped, and text that colord can't parse comes out as black.
 */
function channels_of(colour: unknown) {
  const { r, g, b } = colord(String(colour)).toRgb();
  return [r, g, b];
}

const functions: BoardFunctions<ElfMini> = {
  led_light_on: command('M125', port_and_switch),
  car_light_on: command('M119', port_and_switch),
  digital_show: command('M123', ({ pin, value }) => [pin, four_digits(value)]),
  buzzer_play_midi: (device, { hardware_midi, beats }) =>
    device.buzzer(Number(hardware_midi), constrain(beats, 0, LONGEST_NOTE)),
  fan_speed: command('M204', port_and_speed),
  steering_angle: command('M202', ({ pin, angle }) => [pin, Math.round(constrain(angle, 0, 180))]),
  rgb_light_color: command('M109', ({ pin, flanking, color }) => [pin, flanking, ...channels_of(color)]),
  rgb_light_color_digital: command('M109', ({ pin, flanking, rgb_r, rgb_g, rgb_b }) => [
    pin,
    flanking,
    ...[rgb_r, rgb_g, rgb_b].map((channel) => Math.round(constrain(channel, 0, 255))),
  ]),
  weeemake_motor_turn_speed: command('M200', port_and_speed),

  get_distance: command('M110', port),
  sensor_get_light_intensity: command('M8', () => [LIGHT_SENSOR], 1023),
  sensor_get_sound_intensity: command('M11', () => [SOUND_SENSOR], 1023),
  get_temp_humi: command('M122', ({ pin, sensor_type }) => [pin, sensor_type]),
  weeemake_get_potentiometer_angle: command('M126', port, 255),
  weeemake_get_double_line: command('M111', ({ pin, line_num }) => [pin, line_num], 1023),
  weeemake_joystick_get_x_value: command('M22', ({ pin }) => [pin, 0], 255),
  weeemake_joystick_get_y_value: command('M22', ({ pin }) => [pin, 1], 255),

  is_touch_sensor_switch: command('M121', port),
  is_infrared_control: command('M7', ({ button }) => [INFRARED_RECEIVER, button]),
  weeemake_is_get_sport: command('M16', port),
};

export const weeemake_functions = (get_device: GetDevice) =>
  board_functions(get_device, { driver: ElfMini, name: 'Weeemake', board_name: () => 'Weeemake ELF mini' }, functions);
