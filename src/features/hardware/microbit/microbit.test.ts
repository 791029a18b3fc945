// @vitest-environment page

import { expect, test } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { write_image } from '#blocks/engine/fields/lattice/lattice_image.ts';
import { block_runner } from '../testing/block_runner.ts';
import { connected } from '../testing/fake_assistant.ts';
import { use_quick_clock } from '../testing/quick_clock.ts';
import { simulated_microbit } from '../testing/simulated_boards.ts';
import { microbit_functions } from './microbit_functions.ts';
import { MicrobitSerialPort } from './microbit_serial_port.ts';
import { get_custom_default } from './pixel_list.ts';

use_quick_clock();

async function set_up(answers: Parameters<typeof simulated_microbit>[0] = {}) {
  const board = simulated_microbit(answers);
  const { device, assistant } = await connected(board, (sps) => new MicrobitSerialPort(sps));
  const commands = () => board.heard.map((line) => line.replace(/^\d+ /, ''));
  return { board, commands, device, assistant, run: block_runner(microbit_functions(() => device)) };
}

test.each([
  ['microbit_set_light_intensity', { intensity: 300 }, ['M53 255']],
  ['microbit_set_light_intensity', { intensity: '100' }, []],
  ['microbit_set_xy_light_intensity', { x: 7, y: -2, intensity: 100.5 }, ['M56 4 0 100.5']],
  ['microbit_turn_off_xy_light', { x: 1.5, y: 0 }, []],
  ['microbit_display_text', { content: '你好\n9 M54 and much more' }, ['& ?? 9 M54 and m']],
  ['microbit_display_lattice_image', { preset_lattice: '{"index":34,"value":[]}' }, ['M52 34']],
  [
    'microbit_display_custom_lattice_image',
    { custom_lattice: write_image(get_custom_default()) },
    ['M54', '$ 0 0#0#0', '$ 1 #####', '$ 2 #####', '$ 3 0###0', '$ 4 00#00'],
  ],
])('%s %o sends %j', async (type, args, expected) => {
  const { commands, run } = await set_up();
  await run(type, args);
  expect(commands()).toEqual(expected);
});

test.each([
  ['microbit_get_incline_angle', { incline: 'LEFT' }, -30],
  ['microbit_get_acceleration', { acceleration: 'i' }, 4],
  ['microbit_is_pin_level', { pin: '1', level: 'true' }, true],
  ['microbit_is_pin_level', { pin: '2', level: 'true' }, false],
  ['microbit_get_temperature', {}, Number.NaN],
])('%s %o is %s', async (type, args, expected) => {
  const { run } = await set_up({ M10: '5 30', M04: '1 2 3 4', M11: 'false true false', M07: null });
  expect(await run(type, args)).toBe(expected);
});

test('numbers start again after 99, and an old reply does not answer a new command', async () => {
  const { board, run } = await set_up({ M06: null });
  for (let id = 3; id <= 99; id++) await run('microbit_clear_screen');
  board.say('#1 M06 183');
  await sleep(5);
  expect(await run('microbit_get_light_intensity')).toBeNaN();
  expect(board.heard.slice(-2)).toEqual(['99 M54', '1 M06']);
});

test('commands wait for the one before, however it ends; a reset drops them', async () => {
  const { commands, device, run } = await set_up({ M07: null });
  const blocks = Promise.all([run('microbit_get_temperature'), run('microbit_get_compass_heading')]);
  await sleep(5);
  device.reset();
  await sleep(1900);
  expect(commands()).toEqual(['M07']);
  await blocks;
  await run('microbit_get_light_intensity');
  expect(commands()).toEqual(['M07', 'M54', 'M53 255', 'M06']);
});

test('the wait for a calibration ends when the board is unplugged', async () => {
  const { device, assistant } = await set_up({ M98: null });
  void sleep(60_000).then(assistant.unplug);
  await expect(device.testCompass()).rejects.toThrow('disconnected');
});
