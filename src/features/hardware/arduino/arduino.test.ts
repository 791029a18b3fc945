// @vitest-environment page

import { expect, test } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { block_runner } from '../testing/block_runner.ts';
import { connected, PORT } from '../testing/fake_assistant.ts';
import { use_quick_clock } from '../testing/quick_clock.ts';
import { simulated_arduino } from '../testing/simulated_boards.ts';
import { ArduinoDevice } from './arduino_device.ts';
import { arduino_functions } from './arduino_functions.ts';

use_quick_clock();

async function set_up() {
  const board = simulated_arduino();
  const { device, assistant } = await connected(board, (sps) => new ArduinoDevice(sps, 'nano'));
  return { board, device, assistant, run: block_runner(arduino_functions(() => device)) };
}

test.each([
  ['set_digital_port_status', { pin: '13', status: 'on' }, ['F4 0D 01', '91 20 00', '91 20 00']],
  ['set_pwm_port_value', { pin: '3', value: 50 }, ['F4 03 03', 'E3 00 01', 'E3 00 01']],
  ['dc_both_motor_speed', { pin: '5', intensity: -50 }, ['F4 05 03', 'E5 40 00', 'E5 40 00']],
  ['servo_motor_angle', { pin: '9', angle: 200 }, ['F0 70 09 20 04 60 12 F7', 'E9 34 01', 'E9 34 01']],
  [
    'pwm_double_motor',
    { pin_pairs: '9&11', direction: 'forward', intensity: 150 },
    ['F4 09 03', 'E9 7F 01', 'F4 0B 01', '91 08 00', 'E9 7F 01', '91 08 00'],
  ],
])('%s twice sets its pin up once', async (type, args, expected) => {
  const { board, run } = await set_up();
  await run(type, args);
  await run(type, args);
  expect(board.heard).toEqual(expected);
});

test('a pin changes between output and input, and keeps its neighbours as they are', async () => {
  const { board, run } = await set_up();
  await run('led_light', { pin: '4', switch: 'on' });
  await run('led_light', { pin: '5', switch: 'on' });
  await run('is_get_light', { pin: '5' });
  await run('led_light', { pin: '4', switch: 'on' });
  await run('led_light', { pin: '5', switch: 'off' });
  expect(board.heard.slice(3)).toEqual(['90 30 00', 'F4 05 00', 'D0 01', '90 10 00', 'F4 05 01', '90 10 00']);
});

test.each([
  ['get_analog_port_value', { pin: '0' }, 50],
  ['is_button_pressed', { pin: '9', status: 'on' }, true],
  ['is_button_pressed', { pin: '8', status: 'on' }, false],
  ['infrared_sensor_switch', { pin: '8' }, true],
  ['is_color_picked', { pin_red: '0', pin_green: '1', pin_blue: '2', color: 'red' }, true],
  ['is_color_picked', { pin_red: '0', pin_green: '1', pin_blue: '2', color: 'green' }, false],
  ['is_color_picked', { pin_red: '3', pin_green: '4', pin_blue: '5', color: 'red' }, false],
])('%s %o is %s from its first reading on', async (type, args, expected) => {
  const { board, run } = await set_up();
  Object.assign(board, { analog: [512, 512, 100, 0, 0, 0], digital: [0, 0b10] });
  expect([await run(type, args), await run(type, args)]).toEqual([expected, expected]);
});

test('two scripts that begin with two sensors of one port each get a report that knows their pin', async () => {
  const { board, run } = await set_up();
  const reports = [0b0100, 0b1100];
  Object.defineProperty(board.digital, 0, { get: () => reports.shift() });
  expect(await Promise.all(['2', '3'].map((pin) => run('is_get_light', { pin })))).toEqual([true, true]);
});

test('later readings follow the reports without waiting, also when these come cut or after noise', async () => {
  const { board, device } = await set_up();
  await device.read_analog(2);
  board.say(0x12, 0xf0, 0x33, 0xe2, 0x7f);
  board.say(0x07);
  await sleep(5);
  expect(device.read_analog(2)).toBe(1023);
});

test.each([
  ['hcsr04_get_distance', { pin_TRI: '7', pin_ECH: '8' }, 'F0 C1 07 08 F7', 'C1 7-8-123', 12.3],
  ['hcsr04_get_distance', { pin_TRI: '7', pin_ECH: '8' }, 'F0 C1 07 08 F7', 'C1 2-3-123', Number.NaN],
  ['dht11_get_temp_humi', { pin: '4', sensor_type: 'temp' }, 'F0 C3 04 F7', 'C3-4-55--3', -3],
  ['dht11_get_temp_humi', { pin: '4', sensor_type: 'humi' }, 'F0 C3 04 F7', 'C3-4-55-23', 55],
])('%s %o asks %s, and the reply "%s" gives %d', async (type, args, question, reply, expected) => {
  const { board, run } = await set_up();
  const result = run(type, args);
  board.say_string(reply);
  expect([await result, board.heard]).toEqual([expected, [question]]);
});

test('tone, infrared receiver and display speak the firmware’s own messages', async () => {
  const { board, device } = await set_up();
  device.Tone(8, 262, 500);
  device.stop_tone(8);
  device.IRSensor(4);
  board.say_string('C2 69');
  const clearing = device.control_display('clear');
  for (const reply of ['C4 00', 'C4 03']) await sleep(5).then(() => board.say_string(reply));
  await clearing;
  const writing = device.LCD_I2C_1602(2, 'Hi');
  await sleep(5).then(() => board.say_string('C4 TEXT'));
  await writing;
  expect([device.IRSensor(4), device.IRSensor(4)]).toEqual([69, 0]);
  expect(board.heard).toEqual([
    'F0 5F 00 08 06 02 74 03 F7',
    'F0 5F 01 08 F7',
    'F0 C2 04 F7',
    'F0 C4 00 F7 F0 C4 01 F7',
    'F0 C4 03 F7',
    `F0 71 43 00 34 00 31 00 48 00 69 00 ${'20 00 '.repeat(14)}00 00 F7`,
  ]);
});

test('after a reset or a new connection the pins are set up again', async () => {
  const { board, device, assistant, run } = await set_up();
  const light = () => run('led_light', { pin: '2', switch: 'on' });
  await light();
  device.reset();
  await light();
  assistant.unplug();
  await sleep(5);
  expect(await light()).toEqual({ id: 'hardware_not_connected', hardware: 'Arduino Nano' });
  await device.connect(PORT.comName);
  await light();
  expect(board.heard.join()).toBe('F4 02 01,90 04 00,FF,F4 02 01,90 04 00,F4 02 01,90 04 00');
});

test('a block checks its pins, then the board, and sends nothing when they fail', async () => {
  const { board, run } = await set_up();
  const without_board = block_runner(arduino_functions(() => undefined));
  expect(await without_board('led_light', { pin: 'none' })).toEqual({ id: 'no_set_pin' });
  expect(await without_board('led_light', { pin: '2' })).toEqual({ id: 'hardware_type_error', hardware: 'Arduino' });
  expect(await run('set_pwm_port_value', { pin: '4', value: 1 })).toEqual({ id: 'unknown_error_hardware' });
  expect(await run('led_light', { pin: '255' })).toEqual({ id: 'unknown_error_hardware' });
  expect(board.heard).toEqual([]);
});
