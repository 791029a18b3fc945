import { block_images } from '#blocks/definitions/block_images.ts';

/** The images themselves, not their URLs: they must also show in images that are made of blocks. */
const files = import.meta.glob<string>('./block_icons/*.svg', { eager: true, query: '?inline', import: 'default' });

/** Key by which blocks name an image -> its file. */
const icons = {
  BLOCK_ARDUINO_ICON: 'arduino',
  BLOCK_WEEEMAKE_ICON: 'weeemake',
  BLOCK_KW_ICON: 'kw',
  BLOCK_ARDUINO_COMMON_ICON: 'port',
  BLOCK_ARDUINO_LED_ICON: 'led',
  BLOCK_ARDUINO_PRESS_ICON: 'pressure',
  BLOCK_ARDUINO_SERVO_MOTOR_ICON: 'servo',
  BLOCK_ARDUINO_SOUND_INTENSITY_ICON: 'sound_level',
  BLOCK_ARDUINO_SOUND_CONTROL_ICON: 'sound_trigger',
  BLOCK_ARDUINO_SWITCH_ICON: 'switch',
  BLOCK_ARDUINO_BUTTON_ICON: 'button',
  BLOCK_ARDUINO_TOUCH_SENSOR: 'touch',
  BLOCK_ARDUINO_TILT_SENSOR: 'tilt',
  BLOCK_ARDUINO_COLOR_SENSOR: 'colour_sensor',
  BLOCK_ARDUINO_LIMIT_SWITCH: 'limit_switch',
  BLOCK_ARDUINO_RELAY_PORT: 'relay',
  BLOCK_ARDUINO_INFRARED_AVOID: 'obstacle',
  BLOCK_ARDUINO_GET_LINE: 'line',
  BLOCK_ARDUINO_TEMP_ICON: 'heat',
  BLOCK_ARDUINO_RHEOSTAT_ICON: 'slide_dimmer',
  BLOCK_ARDUINO_POTENTIOMETER_ICON: 'knob',
  BLOCK_ARDUINO_SINGLE_MOTOR_ICON: 'motor',
  BLOCK_ARDUINO_BOTH_MOTOR_ICON: 'motor_two_way',
  BLOCK_ARDUINO_MAGNET_ICON: 'magnet',
  BLOCK_ARDUINO_ULTRASONIC_DISTANCE: 'distance',
  BLOCK_ARDUINO_TEMP_HUMI: 'climate',
  BLOCK_ARDUINO_SOIL: 'soil',
  BLOCK_ARDUINO_GRAYSCALE: 'greyscale',
  BLOCK_ARDUINO_BUZZER_ICON: 'buzzer',
  BLOCK_ARDUINO_ACTIVE_BUZZER_ICON: 'active_buzzer',
  BLOCK_ARDUINO_SPORT_ICON: 'motion',
  BLOCK_ARDUINO_SHAKE_SENSOR_ICON: 'vibration',
  BLOCK_ARDUINO_LIGHT_INTENSITY_ICON: 'light_level',
  BLOCK_ARDUINO_FLAME_INTENSITY_ICON: 'flame',
  BLOCK_ARDUINO_LIGHT_CONTROL_ICON: 'light_trigger',
  BLOCK_ARDUINO_INFRARED_CODE: 'remote',
  BLOCK_ARDUINO_JOYSTICK: 'joystick',
  BLOCK_WEEEMAKE_LED_ICON: 'led',
  BLOCK_WEEEMAKE_DIGITAL: 'digits',
  BLOCK_WEEEMAKE_BUZZER_ICON: 'buzzer',
  BLOCK_WEEEMAKE_FAN: 'fan',
  BLOCK_WEEEMAKE_9G_STEERING: 'servo',
  BLOCK_WEEEMAKE_RGB_LIGHT: 'colour_sensor',
  BLOCK_WEEEMAKE_ULTRASONIC_DISTANCE: 'distance',
  BLOCK_WEEEMAKE_LIGHT_INTENSITY_ICON: 'light_level',
  BLOCK_WEEEMAKE_SOUND_INTENSITY_ICON: 'sound_level',
  BLOCK_WEEEMAKE_TEMP_HUMI: 'climate',
  BLOCK_WEEEMAKE_TOUCH: 'touch',
  BLOCK_WEEEMAKE_INFRARED: 'remote',
  BLOCK_WEEEMAKE_POTENTIOMETER_ICON: 'knob',
  BLOCK_WEEEMAKE_SPORT_ICON: 'motion',
  BLOCK_WEEEMAKE_GET_LINE: 'line',
  BLOCK_WEEEMAKE_JOYSTICK: 'joystick',
  BLOCK_WEEEMAKE_BOTH_MOTOR_ICON: 'motor_two_way',
  BLOCK_MICROBIT_ICON: 'microbit',
  BLOCK_MICROBIT_EVENT_ICON: 'microbit_event',
};

export function install_board_icons() {
  for (const [key, name] of Object.entries(icons)) {
    block_images.add({ [key]: files[`./block_icons/${name}.svg`] ?? '' });
  }
}
