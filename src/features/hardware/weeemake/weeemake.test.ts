// @vitest-environment page

import { expect, test } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { block_runner } from '../testing/block_runner.ts';
import { connected } from '../testing/fake_assistant.ts';
import { use_quick_clock } from '../testing/quick_clock.ts';
import { simulated_elf } from '../testing/simulated_boards.ts';
import { ElfMini } from './elf_mini.ts';
import { notes } from './notes.ts';
import { weeemake_functions } from './weeemake_functions.ts';

use_quick_clock();

/**
 * `answers` is laid over the simulated board's defaults, so the handshake still gets its version.
 * The returned `heard` starts empty, as `connected` clears it after the handshake.
 */
async function set_up(answers: Parameters<typeof simulated_elf>[0] = {}) {
  const board = simulated_elf(answers);
  const { device, assistant } = await connected(board, (sps) => new ElfMini(sps));
  return { board, device, assistant, run: block_runner(weeemake_functions(() => device)) };
}

// Each row holds a block, its arguments, the one line it must send and its value. Halves go up:
// speed 50 is 127.5 of 255 and is sent as 128, but -50 as -127. Colour parts are held within 0 to
// 255, so -3 becomes 0 and 300 becomes 255.
test.each([
  ['fan_speed', { pin: '19', speed: 50 }, 'M204 19 128', undefined],
  ['weeemake_motor_turn_speed', { pin: '2', speed: -50 }, 'M200 2 -127', undefined],
  ['car_light_on', { pin: '4', on: 'on' }, 'M119 4 1', undefined],
  ['steering_angle', { pin: '18', angle: 90.5 }, 'M202 18 91', undefined],
  ['digital_show', { pin: '16', value: 1234.56 }, 'M123 16 1234', undefined],
  ['digital_show', { pin: '16', value: -12.34 }, 'M123 16 -12.3', undefined],
  ['digital_show', { pin: '16', value: 1e-7 }, 'M123 16 0', undefined],
  ['rgb_light_color', { pin: '15', flanking: '3', color: '#ff8000' }, 'M109 15 3 255 128 0', undefined],
  [
    'rgb_light_color_digital',
    { pin: '15', flanking: '1', rgb_r: 127.5, rgb_g: -3, rgb_b: 300 },
    'M109 15 1 128 0 255',
    undefined,
  ],
  ['buzzer_play_midi', { hardware_midi: '262', beats: '500' }, 'M10 262 500', undefined],
  ['sensor_get_sound_intensity', {}, 'M11 17', 50],
  ['weeemake_joystick_get_y_value', { pin: '19' }, 'M22 19 1', 100],
  ['is_infrared_control', { button: '69' }, 'M7 2 69', false],
])('%s %o sends "%s"', async (type, args, line, value) => {
  const { board, run } = await set_up({ M11: '512', M22: '255', M7: 'false' });
  expect([await run(type, args), board.heard]).toEqual([value, [line]]);
});

test('a late reply does not answer the next command', async () => {
  // With null the board stays silent on both codes, so the test decides when each reply comes.
  const { board, run } = await set_up({ M110: null, M126: null });
  const results = Promise.all([
    run('get_distance', { pin: '19' }),
    run('weeemake_get_potentiometer_angle', { pin: '18' }),
  ]);
  // One millisecond short of the reply limit of 400, the second command must still be queued.
  await sleep(399);
  expect(board.heard).toEqual(['M110 19']);
  await sleep(10);
  // By now the first command has timed out and the second is waiting. Were this reply not matched
  // by its M-code, the potentiometer would take the 77.
  board.say('M110 19 77');
  board.say('M126 18 255');
  expect(await results).toEqual([Number.NaN, 100]);
});

test('stopping, even twice in a row, drops what waits and switches every output off once', async () => {
  const { board, device, run } = await set_up();
  await run('fan_speed', { pin: '19', speed: 50 });
  await run('steering_angle', { pin: '18', angle: 1 });
  await run('car_light_on', { pin: '3', on: 'on' });
  const waiting = run('led_light_on', { pin: '16', on: 'on' });
  device.reset();
  // This drops the stop lines that the first reset has queued but not sent. They are queued again,
  // because a port is forgotten only when its line goes out.
  device.reset();
  await waiting;
  await sleep(100);
  // All outputs are off and forgotten by now, so this one must send nothing.
  device.reset();
  await sleep(100);
  // The first three lines are the commands themselves. The stop lines go by port number, 3 before
  // 19, although 19 was used first. Steering has no stop line, and the dropped LED command never
  // appears.
  expect(board.heard.slice(3)).toEqual(['M119 3 0', 'M204 19 0']);
});

test.each([
  ['unplug', { id: 'hardware_not_connected', hardware: 'Weeemake ELF mini' }],
  ['quit', { id: 'hardware_assistant_offline' }],
] as const)('%s ends the waiting blocks at once, and the next one fails', async (mishap, error) => {
  const { assistant, run } = await set_up({ M110: null });
  const measure = () => run('get_distance', { pin: '19' });
  // Two measurements, so that one waits for its reply and the other in the queue; both have to
  // end.
  const [waiting, began] = [Promise.all([measure(), measure()]), Date.now()];
  await sleep(5).then(assistant[mishap]);
  expect(await waiting).toEqual([Number.NaN, Number.NaN]);
  // Far below the reply limit of 400 ms, so it was the mishap and not the timeout that ended them.
  expect(Date.now() - began).toBeLessThan(10);
  expect(await measure()).toEqual(error);
});

test('the notes keep the frequencies that projects store', () => {
  const frequencies = Object.fromEntries(notes.map(({ name, frequency }) => [name, frequency]));
  expect(frequencies).toMatchObject({ Bb0: 29, C4: 262, Gb4: 370, A4: 440, D8: 4699 });
});
