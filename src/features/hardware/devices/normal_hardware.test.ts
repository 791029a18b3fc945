/*
 * Runs the generic line driver against a simulated board behind a fake assistant. Listeners are
 * attached before the port opens, lines go in both directions, and after `destroy` one more
 * message must reach nobody.
 */
import { expect, test } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { fake_assistant, PORT } from '../testing/fake_assistant.ts';
import { use_quick_clock } from '../testing/quick_clock.ts';
import { simulated_line_board } from '../testing/simulated_boards.ts';
import { NormalHardware } from './normal_hardware.ts';

use_quick_clock();

test('messages and variables travel both ways, one line each, while the port is open', async () => {
  const board = simulated_line_board(() => undefined);
  const hardware = new NormalHardware(fake_assistant(board).sps);
  const events: string[][] = [];
  for (const name of ['VX-VER', 'VX-MSG', 'VX-VAR'] as const)
    hardware.on(name, (...values: string[]) => events.push([name, ...values]));
  await hardware.connect(PORT.comName, 9600);
  // "mail@a@b" splits at its first "@" only, so the value is "a@b". "score@" and "score" carry no
  // value and give no event, and neither does "noise".
  for (const line of ['VXV0@1.0', 'VXV1@go', 'VXV2@mail@a@b', 'VXV2@score@', 'VXV2@score', 'noise']) board.say(line);
  // The line break inside the message must not start a second line, so the board hears one line
  // with a space there.
  hardware.boardcastMSG('go\nVXV1@twice');
  hardware.updateVariable('score', 12);
  await sleep(5);
  await hardware.destroy();
  hardware.boardcastMSG('late');
  expect(events).toEqual([
    ['VX-VER', 'COM3', '1.0'],
    ['VX-MSG', 'go'],
    ['VX-VAR', 'mail', 'a@b'],
  ]);
  expect(board.heard).toEqual(['VXV1@go VXV1@twice', 'VXV2@score@12']);
});
