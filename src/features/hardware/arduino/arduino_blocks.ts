import { block_image_field, menu, number } from '#blocks/definitions/building/arguments.ts';
import { type Argument, blocks_of, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { choices } from '#blocks/definitions/building/options.ts';
import { PWM_PINS } from './arduino_device.ts';

const DIGITAL_PINS = Array.from({ length: 14 }, (_, pin) => pin);
const ANALOG_PINS = DIGITAL_PINS.slice(0, 6);

/** Makes menus of pins. Each begins with the entry for a pin that is not set yet. */
const pins =
  (none: string, numbers: number[], text_of: (pin: number) => string) =>
  (name = 'pin') =>
    menu(name, choices([none, 'none'], ...numbers.map((pin): [string, string] => [text_of(pin), String(pin)])));

const marked = (pin: number) => `arduino_d_pin_${pin}${PWM_PINS.includes(pin) ? '_pwm' : ''}`;
const digital_pins_pwm_marked = pins('arduino_d_pin_none', DIGITAL_PINS, marked);
const pwm_pins = pins('arduino_d_pin_none', PWM_PINS, marked);
const digital_pins = pins('arduino_d_pin_none', DIGITAL_PINS, (pin) => `arduino_d_pin_${pin}`);
const analog_pins = pins('arduino_a_pin_none', ANALOG_PINS, (pin) => `arduino_a_pin_${pin}`);
const short_digital_pins = pins('?', DIGITAL_PINS, (pin) => `D${pin}`);
const short_digital_pins_d2 = pins('?', DIGITAL_PINS.slice(2), (pin) => `D${pin}`);
const short_pwm_pins = pins('?', PWM_PINS, (pin) => `D${pin}`);
const short_analog_pins = pins('?', ANALOG_PINS, (pin) => `A${pin}`);
const pin_pairs = menu(
  'pin_pairs',
  choices(['?', 'none'], ['D5 D7', '5&7'], ['D6 D8', '6&8'], ['D9 D11', '9&11'], ['D10 D12', '10&12']),
);

const status = (...entries: [string, string][]) => menu('status', choices(...entries));
const level = status(['hardware_high', 'on'], ['hardware_low', 'off']);
const pressed = status(['hardware_pressed', 'on'], ['hardware_released', 'off']);
const start_or_end = menu('switch', choices(['hardware_start', 'on'], ['hardware_end', 'off']));
const DIRECTIONS: [string, string][] = [
  ['hardware_forward', 'forward'],
  ['hardware_reverse', 'reverse'],
];
const percent = (name: string) => number(name, 50, '0,100');
const intensity = number('intensity', 50);

const icon = (name: string) => block_image_field(`BLOCK_ARDUINO_${name}`);
const command = (message: string, image: string, ...args: Argument[]) => statement(message, icon(image), ...args);
const test = (message: string, image: string, ...args: Argument[]) =>
  reporter('Boolean', message, icon(image), ...args);
const reading = (message: string, image: string, ...args: Argument[]) =>
  reporter('Number', message, icon(image), ...args);

export const arduino_blocks = blocks_of('BLUE_6', {
  set_digital_port_status: command('SET_DIGITAL_PORT_STATUS', 'COMMON_ICON', short_digital_pins(), level),
  set_relay_port_status: command('SET_RELAY_PORT_STATUS', 'RELAY_PORT', short_digital_pins_d2(), level),
  set_pwm_port_value: command('SET_PWM_PORT_VALUE', 'COMMON_ICON', short_pwm_pins(), percent('value')),
  set_buzzer_port_value: command('SET_BUZZER_PORT_VALUE', 'BUZZER_ICON', short_pwm_pins(), percent('value')),
  servo_motor_angle: command('SERVO_MOTOR_ANGLE', 'SERVO_MOTOR_ICON', digital_pins(), number('angle', 90)),
  led_light: command(
    'LED_LIGHT',
    'LED_ICON',
    digital_pins_pwm_marked(),
    menu('switch', choices(['led_on', 'on'], ['led_off', 'off'])),
  ),
  led_light_intensity: command('LED_LIGHT_INTENSIT', 'LED_ICON', pwm_pins(), intensity),
  dc_single_motor_turn: command('DC_SINGLE_MOTOR_TURN', 'SINGLE_MOTOR_ICON', digital_pins_pwm_marked(), start_or_end),
  dc_single_motor_speed: command('DC_SINGLE_MOTOR_SPEED', 'SINGLE_MOTOR_ICON', pwm_pins(), intensity),
  dc_both_motor_turn: command(
    'DC_BOTH_MOTOR_TURN',
    'BOTH_MOTOR_ICON',
    pwm_pins(),
    menu('switch', choices(...DIRECTIONS, ['hardware_end', 'off'])),
  ),
  dc_both_motor_speed: command('DC_BOTH_MOTOR_SPEED', 'BOTH_MOTOR_ICON', pwm_pins(), percent('intensity')),
  pwm_double_motor: command(
    'PWM_DOUBLE_MOTOR',
    'BOTH_MOTOR_ICON',
    pin_pairs,
    menu('direction', choices(...DIRECTIONS)),
    percent('intensity'),
  ),
  buzzer_sound: command('BUZZER_SOUND', 'ACTIVE_BUZZER_ICON', digital_pins(), start_or_end),
  shake_sensor_intensity: command('SHAKE_SENSOR_INTENSITY', 'SHAKE_SENSOR_ICON', pwm_pins(), intensity),

  is_digital_port_status: test(
    'IS_DIGITAL_PORT_STATUS',
    'COMMON_ICON',
    short_digital_pins(),
    status(['hardware_high', 'high'], ['hardware_low', 'low']),
  ),
  is_get_sound: test('IS_GET_SOUND', 'SOUND_CONTROL_ICON', digital_pins()),
  is_get_light: test('IS_GET_LIGHT', 'LIGHT_CONTROL_ICON', digital_pins()),
  is_switch_on: test(
    'IS_SWITCH_ON',
    'SWITCH_ICON',
    digital_pins(),
    status(['hardware_on', 'on'], ['hardware_off', 'off']),
  ),
  is_button_pressed: test('IS_BUTTON_PRESSED', 'BUTTON_ICON', digital_pins(), pressed),
  is_sensor_touched: test('IS_SENSOR_TOUCHED', 'TOUCH_SENSOR', short_digital_pins_d2(), pressed),
  is_limit_switch_pressed: test('IS_LIMIT_SWITCH_PRESSED', 'LIMIT_SWITCH', short_digital_pins_d2(), pressed),
  is_sensor_level: test(
    'IS_SENSOR_LEVEL',
    'TILT_SENSOR',
    short_digital_pins_d2(),
    status(['hardware_level', 'level'], ['hardware_tilt', 'tilt']),
  ),
  is_color_picked: test(
    'IS_COLOR_PICKED',
    'COLOR_SENSOR',
    ...['pin_red', 'pin_green', 'pin_blue'].map(short_analog_pins),
    menu('color', choices(['hardware_red', 'red'], ['hardware_green', 'green'], ['hardware_blue', 'blue'])),
  ),
  infrared_sensor_switch: test('INFRARED_SENSOR_SWITCH', 'INFRARED_AVOID', digital_pins()),
  is_sensor_get_line: test(
    'IS_SENSOR_GET_LINE',
    'GET_LINE',
    digital_pins(),
    status(['hardware_black_line', 'black'], ['hardware_white_line', 'white']),
  ),
  is_get_high_temp: test('IS_GET_HIGH_TEMP', 'TEMP_ICON', digital_pins()),
  is_get_magnetic: test('IS_GET_MAGNETIC', 'MAGNET_ICON', digital_pins()),
  is_joystick_pressed: test('IS_JOYSTICK_PRESSED', 'JOYSTICK', digital_pins()),

  get_analog_port_value: reading('GET_ANALOG_PORT_VALUE', 'COMMON_ICON', short_analog_pins()),
  get_sound_intensity: reading('GET_SOUND_INTENSITY', 'SOUND_INTENSITY_ICON', analog_pins()),
  get_light_sensor_intensity: reading('GET_LIGHT_SENSOR_INTENSITY', 'LIGHT_INTENSITY_ICON', analog_pins()),
  get_fire_sensor_intensity: reading('GET_FIRE_SENSOR_INTENSITY', 'FLAME_INTENSITY_ICON', analog_pins()),
  hcsr04_get_distance: reading(
    'HCSR04_GET_DISTANCE',
    'ULTRASONIC_DISTANCE',
    digital_pins('pin_TRI'),
    digital_pins('pin_ECH'),
  ),
  dht11_get_temp_humi: reading(
    'DHT11_GET_TEMP_HUMI',
    'TEMP_HUMI',
    digital_pins(),
    menu('sensor_type', choices(['weeemake_temp', 'temp'], ['weeemake_humi', 'humi'])),
  ),
  get_press_intensity: reading('GET_PRESS_INTENSITY', 'PRESS_ICON', analog_pins()),
  soil_sensor_get_humi: reading('SOIL_SENSOR_GET_HUMI', 'SOIL', analog_pins()),
  grayscale_sensor_get: reading('GRAYSCALE_SENSOR_GET', 'GRAYSCALE', analog_pins()),
  get_potentiometer_turn_angle: reading('GET_POTENTIOMETER_TURN_ANGLE', 'POTENTIOMETER_ICON', analog_pins()),
  get_resistance_intensity: reading('GET_RESISTANCE_INTENSITY', 'RHEOSTAT_ICON', analog_pins()),
  joystick_get_x_value: reading('JOYSTICK_GET_X_VALUE', 'JOYSTICK', analog_pins()),
  joystick_get_y_value: reading('JOYSTICK_GET_Y_VALUE', 'JOYSTICK', analog_pins()),

  // Of older projects; the toolbox offers them no more.
  shake_sensor: {
    ...command('SHAKE_SENSOR', 'SHAKE_SENSOR_ICON', digital_pins_pwm_marked(), start_or_end),
    is_unlisted: true,
  },
  is_get_sport: { ...test('IS_GET_SPORT', 'SPORT_ICON', digital_pins()), is_unlisted: true },
});
