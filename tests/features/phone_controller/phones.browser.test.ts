import { syncBuiltinESMExports } from 'node:module';
import os, { type NetworkInterfaceInfo } from 'node:os';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block, text } from '#vorn/testing';
import { notice } from '../../support/browser.ts';
import { button } from '../../support/editor.ts';
import { open_project, press_start, read_out } from '../../support/program.ts';

/** This machine may be in another network than a phone, or in none. */
function set_address(...addresses: string[]) {
  const adapters = addresses.map((address) => ({ family: 'IPv4', internal: false, address }) as NetworkInterfaceInfo);
  vi.spyOn(os, 'networkInterfaces').mockReturnValue({ WLAN: adapters });
  // Other modules have imported the function by its name.
  syncBuiltinESMExports();
}

async function join_as_phone(editor: Page, url: URL) {
  const browser = editor.context().browser() ?? expect.fail('There is no browser.');
  const phone = await browser.newPage({ viewport: { width: 740, height: 360 }, hasTouch: true, isMobile: true });
  await phone.goto(url.href);
  await button(phone, 'GO').tap();
  await phone.locator('#rocker').waitFor();
  return phone;
}

async function center_of(phone: Page, selector: string) {
  const { x, y, width, height } = (await phone.locator(selector).boundingBox()) ?? expect.fail(`No ${selector}`);
  return { x: x + width / 2, y: y + height / 2 };
}

test('two phones pair by the QR code, and their buttons and joysticks reach the program', async () => {
  const on_button = (mobile: string, btn_event_type: string, type: string, value: Parameters<typeof note_out>[0]) => [
    block('on_mobile_click_btn', { mobile, btn_event_type, type, DO: [note_out(value)] }),
  ];
  const scripts = [
    [block('start_on_click'), note_out(text('started'))],
    on_button('mobile_1', 'click', 'A', text('1P clicks A')),
    on_button('mobile_1', 'keyup', 'A', text('1P releases A')),
    on_button('mobile_1', 'keydown', 'X', text('1P presses X')),
    on_button('mobile_1', 'keyup', 'X', text('1P releases X')),
    on_button('mobile_2', 'keydown', 'B', block('get_mobile_rocker_value', { mobile: 'mobile_2', coordinate: 'y' })),
  ];
  onTestFinished(() => {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
  });
  set_address();
  await using opened = await open_project(program_project({ scene: { hero: scripts } }));
  const { page, problems } = opened;
  await page.getByRole('treeitem', { name: 'Gamepad' }).click();
  await button(page, 'Gamepad 1P not connected').click();
  await notice(page, 'This computer is not connected to a network');
  const refresh = page.getByRole('dialog').getByRole('button', { name: 'Retry' });
  await refresh.click();
  expect(await page.getByText('QR code refreshed').count()).toBe(0);
  set_address('192.0.2.1');
  await refresh.click();
  const url = new URL((await page.locator('.pairing-code img').getAttribute('alt')) ?? '');
  expect(url.hostname).toBe('192.0.2.1');
  url.hostname = '127.0.0.1';
  const first = await join_as_phone(page, url);
  const second = await join_as_phone(page, url);
  await page.getByRole('dialog').getByText('2P connected').waitFor();
  await button(page, 'Done').click();
  await press_start(page);
  await expect.poll(() => read_out(page)).toEqual(['started']);
  const noted = async (from: number) => (await read_out(page)).slice(from);

  await button(second, 'A').tap();
  await button(first, 'B').tap();
  await button(first, 'A').tap();
  await expect.poll(async () => (await noted(1)).toSorted()).toEqual(['1P clicks A', '1P releases A']);

  const touch = await second.context().newCDPSession(second);
  const thumb = { ...(await center_of(second, '#rocker')), id: 1 };
  const pushed = { ...thumb, y: 0 };
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [thumb] });
  await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [pushed] });
  const other_thumb = { ...(await center_of(second, '[value=B]')), id: 2 };
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [pushed, other_thumb] });
  await expect.poll(() => noted(3)).toEqual(['100']);
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await button(second, 'B').tap();
  await expect.poll(() => noted(3)).toEqual(['100', '0']);

  const press = await first.context().newCDPSession(first);
  const touchPoints = [await center_of(first, '[value=X]')];
  await press.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await expect.poll(() => noted(5)).toEqual(['1P presses X']);
  await first.close();
  await notice(page, 'Gamepad 1P was disconnected');
  await expect.poll(() => noted(6)).toEqual(['1P releases X']);
  expect(problems).toEqual([]);
});

test('a smart-home project opens and runs without its service, and says so', async () => {
  const brightness = block('WIDGET_LVMI_m1sSetBrightness', { did: 'hub', value: 5 });
  const project = program_project({ scene: { hero: [[block('start_on_click'), brightness, note_out(text('done'))]] } });
  await using opened = await open_project(
    JSON.stringify({ ...JSON.parse(project), device_widget_type: 'WIDGET_LVMI' }),
  );
  const { page } = opened;
  await notice(page, 'The smart home service cannot be reached');
  await page.getByRole('treeitem', { name: 'Aqara' }).click({ button: 'right' });
  await page.getByRole('menuitem').click();
  await notice(page, 'Related blocks are in use');
  await press_start(page);
  await expect.poll(() => read_out(page)).toEqual(['done']);
});
