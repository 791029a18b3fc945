import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import {
  type SimulatedBoard,
  simulated_arduino,
  simulated_elf,
  simulated_microbit,
} from '#features/hardware/testing/simulated_boards.ts';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block, type TestBlock, text } from '#vorn/testing';
import { double_click, notice } from '../../support/browser.ts';
import { button, open_category } from '../../support/editor.ts';
import { open_project, press_start, read_out } from '../../support/program.ts';
import { PORT_NAME, start_test_assistant } from './test_assistant.ts';

async function open_with(board: SimulatedBoard, ...scripts: TestBlock[][]) {
  const assistant = await start_test_assistant(board);
  const opened = await open_project(program_project({ scene: { actor: scripts } }), assistant.serve);
  return {
    ...opened,
    assistant,
    async [Symbol.asyncDispose]() {
      await opened[Symbol.asyncDispose]();
      await assistant[Symbol.asyncDispose]();
    },
  };
}

const category = (page: Page, name: string) => page.getByRole('treeitem', { name });
const label = (page: Page, status: string) => page.locator('.blocklyFlyoutText', { hasText: `（${status}）` });

async function choose_in_menu(page: Page, name: string, status: string, entry: string) {
  await open_category(page, name);
  // The menu opens under the pointer, and leaves the second click alone.
  await double_click(label(page, status));
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

async function choose_port(page: Page) {
  await page.getByRole('combobox').selectOption(PORT_NAME);
  await button(page, 'Connect').click();
}

async function connect(page: Page, name: string) {
  await choose_in_menu(page, name, 'Disconnected', 'Connect');
  await choose_port(page);
}

const dialog_is_gone = (page: Page) => page.getByRole('dialog').waitFor({ state: 'detached' });
const hears = (board: SimulatedBoard, expected: RegExp) => expect.poll(() => board.heard.join()).toMatch(expected);

test('a board from the lab is connected, once all that stands in the way is gone, and removed again', async () => {
  await using opened = await open_with(simulated_arduino());
  const { page, assistant } = opened;
  Object.assign(assistant.state, { version: '', is_plugged_in: false, is_busy: true });
  await button(page, 'Blocks Lab').click();
  await page.getByText('Hardware', { exact: true }).click();
  await page.getByRole('checkbox', { name: 'Nano' }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await notice(page, 'Please wait...');
  await button(page, 'Close').click();

  Object.assign(assistant.state, { is_running: false, version: '1.1.9' });
  await choose_in_menu(page, 'Arduino', 'Disconnected', 'Connect');
  await notice(page, 'Open Hardware Assistant first');
  assistant.state.is_running = true;
  await notice(page, 'Please download the latest version');
  assistant.state.version = '1.10.0';
  await notice(page, 'Please connect computer with USB cable');
  assistant.state.is_plugged_in = true;
  await choose_port(page);
  await notice(page, 'Device is being occupied');
  assistant.state.is_busy = false;
  await button(page, 'Retry').click();
  await choose_port(page);
  await notice(page, 'Arduino Nano is connected successfully.');
  await dialog_is_gone(page);

  await choose_in_menu(page, 'Arduino', 'Connected', 'Remove');
  await category(page, 'Arduino').waitFor({ state: 'detached' });
  await expect.poll(() => assistant.state.is_open).toBe(false);
});

test('a fan runs and stops with the program, also after the board was pulled out', async () => {
  const board = simulated_elf();
  const fan = block('fan_speed', { pin: '19', speed: 50 });
  await using opened = await open_with(board, [block('start_on_click'), block('repeat_forever', { DO: [fan] })]);
  const { page, assistant } = opened;
  await connect(page, 'Weeemake');
  await dialog_is_gone(page);
  await press_start(page);
  await hears(board, /M204 19 128/);
  assistant.unplug();
  await notice(page, 'It seems that your device has been disconnected.');
  await page.getByText('Have not connected to Weeemake ELF mini').waitFor();

  await connect(page, 'Weeemake');
  await dialog_is_gone(page);
  await press_start(page);
  await hears(board, /,M5,M204 19 128/);
  await button(page, 'Stop').click();
  await hears(board, /M204 19 0$/);
  await choose_in_menu(page, 'Weeemake', 'Connected', 'Remove');
  await notice(page, 'Projects using hardware blocks cannot remove this device');
});

test('a micro:bit is calibrated, and its buttons and gestures start the scripts that show the chosen images', async () => {
  const board = simulated_microbit({ M98: null });
  await using opened = await open_with(
    board,
    [block('start_on_click'), block('microbit_set_light_intensity', { intensity: 7 })],
    [block('microbit_when_press_key', { action: 'down', key: 'A', DO: [block('microbit_display_lattice_image')] })],
    [block('microbit_when_be_operated', { operation: 'SHAKE', DO: [block('microbit_display_custom_lattice_image')] })],
    [block('microbit_when_press_key', { action: 'up', key: 'A', DO: [note_out(text('A is up'))] })],
  );
  const { page, assistant, problems } = opened;
  const fields = page.locator('.blocklyBlockCanvas .lattice_group');
  await fields.first().click();
  await page.getByRole('button', { name: 'Happy' }).click();
  await fields.nth(1).click();
  await page.locator('.setter .lattice-light').first().click();
  await page.keyboard.press('Enter');

  await connect(page, 'Micro:bit');
  await hears(board, /^2 M01,.*M98,\d+ M98$/);
  await button(page, 'Close').click();
  await dialog_is_gone(page);
  await choose_in_menu(page, 'Micro:bit', 'Connected', 'Disconnect');
  board.heard.length = 0;

  await connect(page, 'Micro:bit');
  await hears(board, /M01,.*M98,\d+ M98$/);
  board.say(`#${board.heard.at(-1)}`);
  await notice(page, 'Successful calibration!');
  await dialog_is_gone(page);

  await press_start(page);
  await hears(board, /M53 255,\d+ M53 7$/);
  board.say('0 M00 gesture SHAKE');
  await hears(board, /\$ 4 /);
  board.say('0 M00 button_p B');
  board.say('0 M00 button_p A');
  await hears(board, /M52 4/);
  assistant.unplug();
  await expect.poll(() => read_out(page)).toEqual(['A is up']);
  // The button goes on for as long as it is held, the gesture does not.
  expect(board.heard.filter((line) => line.includes('$ 0 ##0#0'))).toHaveLength(1);
  expect(problems).toEqual([]);
});
