import { clamp, is_number } from '#app/utils/numbers.ts';
import { read_image, SIDE } from '#blocks/engine/fields/lattice/lattice_image.ts';
import { type BoardFunctions, board_functions, type GetDevice } from '../block_functions.ts';
import { MicrobitSerialPort } from './microbit_serial_port.ts';

const LONGEST_TEXT = 14;
/** The order of a reply's values; "i" is the strength. */
const AXES = ['x', 'y', 'z', 'i'];

const is_whole = (value: unknown): value is number => Number.isInteger(value);
const place = (value: number) => clamp(value, 0, SIDE - 1);
const brightness = (value: number) => clamp(value, 0, 255);

const show = async (device: MicrobitSerialPort, ...commands: string[]) => void (await device.send_and_wait(commands));

const read = async (device: MicrobitSerialPort, code: string, index = 0) =>
  Number((await device.send_and_wait([code]))[index]);

function rows_of(lattice: unknown) {
  const lights = read_image(String(lattice)).value.join('').replaceAll('1', '#');
  return Array.from({ length: SIDE }, (_, row) => `$ ${row} ${lights.slice(row * SIDE, (row + 1) * SIDE)}`);
}

/** A block whose numbers are of the wrong kind does nothing. */
const functions: BoardFunctions<MicrobitSerialPort> = {
  microbit_display_lattice_image: (device, { preset_lattice }) =>
    show(device, `M52 ${Number(read_image(String(preset_lattice)).index) || 0}`),
  microbit_display_custom_lattice_image: (device, { custom_lattice }) =>
    show(device, 'M54', ...rows_of(custom_lattice)),
  async microbit_display_text(device, { content = '' }) {
    const text = String(content).replace(/[\u0100-\uffff]/g, '?');
    // The reply comes when the text has scrolled by, about a second for each character.
    await device.send_and_wait([`& ${text.slice(0, LONGEST_TEXT)}`], 1000 * (text.length + 1.5));
  },
  microbit_set_light_intensity: (device, { intensity }) =>
    is_number(intensity) && show(device, `M53 ${brightness(intensity)}`),
  microbit_set_xy_light_intensity: (device, { x, y, intensity }) =>
    is_whole(x) &&
    is_whole(y) &&
    is_number(intensity) &&
    show(device, `M56 ${place(x)} ${place(y)} ${brightness(intensity)}`),
  microbit_turn_off_xy_light: (device, { x, y }) =>
    is_whole(x) && is_whole(y) && show(device, `M57 ${place(x)} ${place(y)}`),
  microbit_clear_screen: (device) => show(device, 'M54'),

  async microbit_get_incline_angle(device, { incline }) {
    const to_the_right = await read(device, 'M10', 1);
    return incline === 'LEFT' ? 0 - to_the_right : to_the_right;
  },
  microbit_get_acceleration: (device, { acceleration }) => read(device, 'M04', AXES.indexOf(String(acceleration))),
  microbit_get_compass_field_strength: (device, { field_strength }) =>
    read(device, 'M05', AXES.indexOf(String(field_strength))),
  microbit_get_light_intensity: (device) => read(device, 'M06'),
  microbit_get_temperature: (device) => read(device, 'M07'),
  microbit_get_compass_heading: (device) => read(device, 'M08'),
  microbit_is_pin_level: async (device, { pin, level }) => (await device.send_and_wait(['M11']))[Number(pin)] === level,
};

export const microbit_functions = (get_device: GetDevice) =>
  board_functions(
    get_device,
    { driver: MicrobitSerialPort, name: 'Micro:bit', board_name: () => 'Micro:bit' },
    functions,
  );
