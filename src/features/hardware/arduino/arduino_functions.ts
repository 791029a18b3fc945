import { sleep } from '#app/utils/sleep.ts';
import type { BlockArguments } from '#vorn';
import { type BoardFunctions, board_functions, type GetDevice } from '../block_functions.ts';
import { constrain, MAP } from '../ranges.ts';
import { ArduinoDevice } from './arduino_device.ts';

type Run = BoardFunctions<ArduinoDevice>[string];

const LAST_PIN = 13;
/** The sensors that are asked need this many ms before the next question. */
const SENSOR_REST = 50;
const CHANNELS = ['red', 'green', 'blue'];
const MOTOR_DUTIES: Record<string, number> = { forward: 127, reverse: 255 };

/** A pin becomes part of a command byte, so a project's own text is checked. */
function pin_of(value: unknown) {
  const pin = Number(value);
  if (!Number.isInteger(pin) || pin < 0 || pin > LAST_PIN) throw new Error('No such pin.');
  return pin;
}

const then = <T, R>(value: T | Promise<T>, next: (value: T) => R) =>
  value instanceof Promise ? value.then(next) : next(value);

const percent_to_pwm = (percent: unknown) => MAP(constrain(percent, 0, 100), 0, 100, 0, 255);

const write_digital =
  (field: string): Run =>
  (device, args) =>
    device.write_digital(pin_of(args.pin), args[field] === 'on');

const write_pwm =
  (input: string): Run =>
  (device, args) =>
    device.write_pwm(pin_of(args.pin), percent_to_pwm(args[input]));

const is_level =
  (wants_high: (args: BlockArguments) => boolean): Run =>
  (device, args) =>
    then(device.read_digital(pin_of(args.pin)), (is_high) => is_high === wants_high(args));

const is_high = is_level(() => true);
const is_low = is_level(() => false);
/** `high_status`: the menu's entry that stands for a high pin. */
const has_status = (high_status: string) => is_level(({ status }) => status === high_status);

const read_percent = (device: ArduinoDevice, pin: unknown) =>
  then(device.read_analog(pin_of(pin)), (raw) => MAP(constrain(raw, 0, 1023), 0, 1023, 0, 100));

const read_analog: Run = (device, { pin }) => read_percent(device, pin);

/** Of equal channels the earlier one; none in the dark. */
function strongest_channel(percents: number[]) {
  const best = Math.max(...percents);
  return best > 0 ? CHANNELS[percents.indexOf(best)] : undefined;
}

const functions: BoardFunctions<ArduinoDevice> = {
  set_digital_port_status: write_digital('status'),
  set_relay_port_status: write_digital('status'),
  led_light: write_digital('switch'),
  dc_single_motor_turn: write_digital('switch'),
  buzzer_sound: write_digital('switch'),
  shake_sensor: write_digital('switch'),

  set_pwm_port_value: write_pwm('value'),
  set_buzzer_port_value: write_pwm('value'),
  led_light_intensity: write_pwm('intensity'),
  dc_single_motor_speed: write_pwm('intensity'),
  shake_sensor_intensity: write_pwm('intensity'),

  servo_motor_angle: (device, { pin, angle }) => device.write_servo(pin_of(pin), constrain(angle, 0, 180)),
  dc_both_motor_turn: (device, args) => device.write_pwm(pin_of(args.pin), MOTOR_DUTIES[String(args.switch)] ?? 0),
  dc_both_motor_speed: (device, { pin, intensity }) =>
    device.write_pwm(pin_of(pin), MAP(constrain(intensity, -100, 100), -100, 100, 0, 255)),
  pwm_double_motor(device, { pin_pairs, direction, intensity }) {
    const [speed_pin, direction_pin] = String(pin_pairs).split('&');
    device.write_pwm(pin_of(speed_pin), percent_to_pwm(intensity));
    device.write_digital(pin_of(direction_pin), direction === 'forward');
  },

  is_digital_port_status: has_status('high'),
  is_switch_on: has_status('on'),
  is_button_pressed: has_status('on'),
  is_limit_switch_pressed: has_status('on'),
  is_sensor_touched: has_status('on'),
  is_sensor_level: has_status('level'),
  is_sensor_get_line: has_status('white'),
  is_get_sound: is_high,
  is_get_light: is_high,
  is_get_sport: is_high,
  is_get_high_temp: is_high,
  is_get_magnetic: is_high,
  infrared_sensor_switch: is_low,
  is_joystick_pressed: is_low,

  get_analog_port_value: read_analog,
  get_sound_intensity: read_analog,
  get_light_sensor_intensity: read_analog,
  get_fire_sensor_intensity: read_analog,
  get_press_intensity: read_analog,
  soil_sensor_get_humi: read_analog,
  grayscale_sensor_get: read_analog,
  get_potentiometer_turn_angle: read_analog,
  get_resistance_intensity: read_analog,
  joystick_get_x_value: read_analog,
  joystick_get_y_value: read_analog,

  is_color_picked(device, args) {
    const readings = CHANNELS.map((channel) => read_percent(device, args[`pin_${channel}`]));
    const percents = readings.every((one) => typeof one === 'number') ? readings : Promise.all(readings);
    return then(percents, (all) => strongest_channel(all) === args.color);
  },
  async hcsr04_get_distance(device, { pin_TRI, pin_ECH }) {
    const distance = await device.UltrasonicSensorHCSR04(pin_of(pin_TRI), pin_of(pin_ECH));
    await sleep(SENSOR_REST);
    return distance / 10;
  },
  async dht11_get_temp_humi(device, { pin, sensor_type }) {
    const { humidity, temperature } = await device.DHT11(pin_of(pin));
    await sleep(SENSOR_REST);
    return sensor_type === 'temp' ? temperature : humidity;
  },
};

const board_name = ({ boardModel }: ArduinoDevice) => (boardModel === 'uno' ? 'Arduino Uno' : 'Arduino Nano');

export const arduino_functions = (get_device: GetDevice) =>
  board_functions(get_device, { driver: ArduinoDevice, name: 'Arduino', board_name }, functions);
