import { buffer } from 'node:stream/consumers';
import read_qr_code from 'jsqr';
import type { Page } from 'playwright-core';
import UPNG from 'upng-js';
import { expect, test } from 'vitest';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block } from '#vorn/testing';
import { notice, type Services } from '../../support/browser.ts';
import { button, can_leave, choose_in_menu, editor_is_ready, move_actor } from '../../support/editor.ts';
import { press_start } from '../../support/program.ts';
import { is_signed_in, open_signed_in } from '../cloud/cloud_editor.ts';

const GIF = Buffer.from('R0lGODlhAQABAIAAAP8AAAAAACH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==', 'base64');

const sent_to = (services: Services, ending: string) =>
  services.received.filter(({ path }) => path.endsWith(ending)).map(({ text }) => JSON.parse(text));

/** Gives what lets the requests go on. */
function hold(services: Services, path: string) {
  let go_on = () => {};
  services.set_fault(path, { until: new Promise<void>((done) => (go_on = done)) });
  return () => go_on();
}

const read_bytes = async (url: string) => Buffer.from(await (await fetch(url)).arrayBuffer());

async function upload_cover(page: Page, name: string, mimeType: string, buffer: Buffer) {
  await button(page, 'Change Cover').click();
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Upload Img/GIF').click()]);
  await chooser.setFiles({ name, mimeType, buffer });
  await page.locator('#cover_list').waitFor({ state: 'detached' });
}

test('a work is published with the part of its cover that was framed; a failure keeps the dialog', async () => {
  await using opened = await open_signed_in();
  const { page, services, user } = opened;
  await button(page, 'Publish').click();
  await page.getByRole('dialog').getByLabel('Project Name').last().fill('Moth race');
  // Escape closes the list of covers and not the dialog, also when Tab has left the list.
  await button(page, 'Change Cover').click();
  await button(page, 'Game').focus();
  await page.keyboard.press('Escape');
  await page.locator('#cover_list').waitFor({ state: 'detached' });
  // Old programs leave the namespace out.
  const halves = `<svg width="200" height="100"><path d="M0 0h100v100H0" fill="#f00"/><path d="M100 0h100v100H100" fill="#00f"/></svg>`;
  await upload_cover(page, 'halves.svg', 'image/svg+xml', Buffer.from(halves));
  await expect.poll(async () => (await page.locator('.crop-view img').boundingBox())?.width).toBe(724);
  await page.locator('.crop-view').hover({ position: { x: 350, y: 100 } });
  await page.mouse.down();
  await page.mouse.move(0, 300, { steps: 5 });
  await page.mouse.up();
  for (const label of ['Game', 'Story', 'Art']) await button(page, label).click();
  expect(await button(page, 'Tool').isDisabled()).toBe(true);

  const path = `/tavlon/r2/work/${new URL(page.url()).hash.slice(1)}/publish`;
  services.set_fault(path, { status: 500 });
  await button(page, 'Confirm').click();
  await notice(page, 'release project failed');
  await page.getByRole('heading', { name: 'Post a work' }).waitFor();
  services.set_fault(path, undefined);
  const community = page.waitForEvent('popup');
  await button(page, 'Confirm').click();
  await (await community).getByText('Your project is published!').waitFor();
  await button(page, 'Update').waitFor();
  expect(await page.locator('#tavlon_header input').inputValue()).toBe('Moth race');

  const sent = sent_to(services, '/publish').at(-1);
  expect(sent).toMatchObject({ name: 'Moth race', labels: ['1', '2', '5'], if_default_cover: 2 });
  const left_edge = await page.evaluate(async (url) => {
    const context = new OffscreenCanvas(362, 362).getContext('2d');
    context?.drawImage(await createImageBitmap(await (await fetch(url)).blob()), 0, 0);
    return [...(context?.getImageData(20, 20, 1, 1).data ?? [])].map((value) => Math.round(value / 255));
  }, sent.cover_url);
  expect(left_edge).toEqual([0, 0, 1, 1]);
  const compiled = String(await read_bytes(sent.tpxc_url));
  expect(compiled).toContain('compiled_block_map');
  expect(compiled).not.toMatch(/block_data_json|data:image/);
  const listed = await user.request('GET', '/tavlon/r2/work/ide/list?published_status=1&version_no=1&offset=0&limit=9');
  expect((await listed.json()).items).toMatchObject([{ name: 'Moth race', cover_url: sent.cover_url }]);
});

test('an update after a reload sends the new name, and the texts and the animated cover as they were', async () => {
  await using opened = await open_signed_in();
  const { page, services } = opened;
  await button(page, 'Publish').click();
  await page.getByRole('textbox', { name: 'Introduction' }).fill('a<b & c');
  await upload_cover(page, 'red.gif', 'image/gif', GIF);
  await button(page, 'Confirm').click();
  await notice(page, 'Release project success');

  await page.reload();
  await is_signed_in(page);
  const name = page.locator('#tavlon_header input');
  await name.fill('Moth race');
  await name.press('Enter');
  // Until it is known what is published, nothing may take its place.
  const details = `/tavlon/work/detail/${new URL(page.url()).hash.slice(1)}`;
  services.set_fault(details, { status: 500 });
  const times_asked = () => services.received.filter(({ path }) => path === details).length;
  const before = times_asked();
  await button(page, 'Update').click();
  const update = page.getByRole('dialog').getByRole('button', { name: 'Update', exact: true });
  await update.click();
  await expect.poll(() => times_asked() - before).toBe(2);
  await page.locator('.release-dialog .dialog-actions [aria-busy=false]').first().waitFor();
  services.set_fault(details, undefined);
  await update.click();
  await notice(page, 'Update success');
  const sent = sent_to(services, '/publish');
  expect(sent.map(({ description }) => description)).toEqual(['a&lt;b &amp; c', 'a&lt;b &amp; c']);
  expect(sent[1].name).toBe('Moth race');
  expect(await read_bytes(sent[1].cover_url)).toEqual(GIF);

  // A text that was left empty is published as a sentence, which is none of the author's.
  await page.reload();
  await is_signed_in(page);
  await Promise.all([page.waitForResponse(`**${details}`), button(page, 'Update').click()]);
  const text = (title: string) => page.getByRole('textbox', { name: title }).inputValue();
  await expect.poll(() => text('Introduction')).toBe('a<b & c');
  expect(await text('How to Play')).toBe('');
});

test('what follows an upload leaves a game alone that was begun meanwhile; a work’s page then opens by a notice, as when the browser refuses it', async () => {
  const note = note_out(block('text', { TEXT: 'seen' }));
  await using opened = await open_signed_in(() => JSON.parse(program_project({ Scene: { Cat: [[note]] } })));
  const { page, services } = opened;
  const publish = (name: string) => page.getByRole('dialog').getByRole('button', { name }).click();
  const open_by_notice = async () => {
    const way = button(page, 'View in Community');
    const [community] = await Promise.all([page.waitForEvent('popup'), way.click()]);
    await community.close();
    await way.waitFor({ state: 'detached' });
  };
  const store = hold(services, '/tavlon/r2/work');
  await button(page, 'Publish').click();
  await press_start(page);
  await button(page, 'Stop').waitFor();
  await Promise.all([page.waitForResponse('**/tavlon/r2/work'), store()]);
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  await button(page, 'Stop').click();

  await move_actor(page, 33);
  const store_for_history = hold(services, '/tavlon/r2/work');
  const history = choose_in_menu(page, 'File', 'Restore History Version');
  await Promise.all([page.waitForRequest('**/tavlon/r2/work'), history]);
  await press_start(page);
  store_for_history();
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  expect(await page.locator('.history-page').count()).toBe(0);
  await button(page, 'Stop').click();

  // A single stack that is over is no game.
  await move_actor(page, 44);
  const store_again = hold(services, '/tavlon/r2/work');
  await Promise.all([page.waitForRequest('**/tavlon/r2/work'), button(page, 'Publish').click()]);
  await page.locator('.blocklySvg .blocklyWorkspace').getByText('add').click({ force: true });
  store_again();
  await page.evaluate(() => {
    const { open } = window;
    window.open = () => {
      window.open = open;
      return null;
    };
  });
  await publish('Confirm');
  await open_by_notice();

  const path = `/tavlon/r2/work/${new URL(page.url()).hash.slice(1)}/publish`;
  const release = hold(services, path);
  await button(page, 'Update').click();
  await Promise.all([page.waitForRequest(`**${path}`), publish('Update and open the community')]);
  await button(page, 'Close').click();
  await press_start(page);
  await button(page, 'Stop').waitFor();
  release();
  await open_by_notice();
  await button(page, 'Stop').waitFor();
});

test('who closes the dialog of a running release keeps what is typed in the header, and in the next one', async () => {
  await using opened = await open_signed_in();
  const { page, services } = opened;
  const confirm = button(page, 'Confirm');
  await button(page, 'Publish').click();
  await confirm.waitFor();
  const path = `/tavlon/r2/work/${new URL(page.url()).hash.slice(1)}/publish`;
  const release = hold(services, path);
  await Promise.all([page.waitForRequest(`**${path}`), confirm.click()]);
  await button(page, 'Close').click();
  const name = page.locator('#tavlon_header input');
  await name.fill('Moth race');
  await name.press('Enter');
  await Promise.all([page.waitForResponse('**/tavlon/r2/work'), button(page, 'Save').click()]);
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  await button(page, 'Publish').click();
  const introduction = page.getByRole('textbox', { name: 'Introduction' });
  await introduction.fill('Fly!');
  await introduction.press('Tab');
  await upload_cover(page, 'red.gif', 'image/gif', GIF);
  release();
  await notice(page, 'Release project success');
  expect([await introduction.inputValue(), await name.inputValue()]).toEqual(['Fly!', 'Moth race']);
  await button(page, 'Close').click();
  // The service has the released name now, so the saved one is not safe yet.
  expect(await can_leave(page)).toBe(false);
  await button(page, 'Update').click();
  const update = page.getByRole('dialog').getByRole('button', { name: 'Update', exact: true });
  await Promise.all([page.waitForResponse(`**${path}`), update.click()]);
  const sent = sent_to(services, '/publish').at(-1);
  expect(sent).toMatchObject({ name: 'Moth race', description: 'Fly!' });
  expect(await read_bytes(sent.cover_url)).toEqual(GIF);
});

test('of two releases that run at the same time, the later one names the work', async () => {
  await using opened = await open_signed_in();
  const { page, services } = opened;
  const header_name = page.locator('#tavlon_header input');
  async function begin_release(name: string) {
    await button(page, 'Publish').click();
    await page.getByRole('dialog').getByLabel('Project Name').last().fill(name);
    const path = `/tavlon/r2/work/${new URL(page.url()).hash.slice(1)}/publish`;
    const release = hold(services, path);
    await Promise.all([page.waitForRequest(`**${path}`), button(page, 'Confirm').click()]);
    await button(page, 'Close').click();
    return release;
  }
  const releases = [await begin_release('Moth race'), await begin_release('Owl race')];
  releases[0]?.();
  await expect.poll(() => header_name.inputValue()).toBe('Moth race');
  releases[1]?.();
  await expect.poll(() => header_name.inputValue()).toBe('Owl race');
});

test('who does not sign in again is not told that the network is bad', async () => {
  await using opened = await open_signed_in();
  const { page } = opened;
  await button(page, 'Publish').click();
  await button(page, 'Confirm').waitFor();
  await page.context().clearCookies();
  await button(page, 'Confirm').click();
  await button(page, 'Sign In').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('.release-dialog .dialog-actions [aria-busy=false]').waitFor();
  expect(await page.evaluate('notices.join()')).not.toContain('Bad network');
});

/** As if a phone player and a packager were there, which the local services are without. */
async function open_beside_player_and_packager() {
  const opened = await open_signed_in();
  await opened.page.route('**/client_config.json', async (route) => {
    const config = await (await route.fetch()).json();
    await route.fulfill({ json: { ...config, uses_local_services: undefined } });
  });
  await opened.page.reload();
  await is_signed_in(opened.page);
  return opened;
}

test('without a phone player or a packager the user is told so at once', async () => {
  await using opened = await open_signed_in();
  const { page } = opened;
  await button(page, 'Preview on phone').click();
  await notice(page, 'The phone preview is not part of Tavlon');
  await choose_in_menu(page, 'Help', 'Tool');
  await page.getByRole('menuitem', { name: 'convert to EXE format' }).click();
  await notice(page, 'Converting to EXE is not part of Tavlon');
  expect(await page.getByRole('dialog').count()).toBe(0);
});

test('the phone preview’s poster has a QR code of the link to the compiled work, which can be copied', async () => {
  await using opened = await open_beside_player_and_packager();
  const { page, services } = opened;
  await button(page, 'Preview on phone').click();
  await page.locator('.qr-poster > img[src]').waitFor();
  const [poster] = await Promise.all([page.waitForEvent('download'), button(page, 'Download Post').click()]);
  const image = UPNG.decode(new Uint8Array(await buffer(await poster.createReadStream())).buffer);
  const code = read_qr_code(new Uint8ClampedArray(UPNG.toRGBA8(image)[0]), image.width, image.height);
  const [player, tpxc_url = '', origin] = code?.data.split('?') ?? [];
  expect([player, origin]).toEqual([`${services.url}/outside/new/preview`, 'origin=tavlon_qrcode']);
  expect(String(await read_bytes(tpxc_url.replace('tpxc_url=', '')))).toContain('compiled_block_map');

  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await button(page, 'Copy Link').click();
  await notice(page, 'Copy link successfully');
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(`${player}?${tpxc_url}`);
});

test('a conversion that is retried waits in the queue, goes on as a toast and ends in a download', async () => {
  await using opened = await open_beside_player_and_packager();
  const { page, services, user } = opened;
  const asked: string[] = [];
  let tpxc_url = '';
  let status: object = { status: 3 };
  await page.route('**/tavlon/web/pack{,/*}', (route) => {
    const { pathname, search } = new URL(route.request().url());
    tpxc_url = route.request().postDataJSON()?.tpxc_url ?? tpxc_url;
    asked.push(pathname.replace('/tavlon/web/pack', '') + search);
    const task_id = asked.filter((path) => path === '').length;
    return route.fulfill({ json: { data: { amount_nums: 3, queuing_task_nums: 1, task_id, ...status } } });
  });
  const open_conversion = async () => {
    await choose_in_menu(page, 'Help', 'Tool');
    await page.getByRole('menuitem', { name: 'convert to EXE format' }).click();
  };
  await open_conversion();
  await page.getByText('Remaining conversions：2').waitFor();
  await page.getByPlaceholder('Enter the project name').fill('Race!');
  await button(page, 'Convert').click();
  await page.getByText('Conversion error').waitFor();

  status = { status: 0, queue_len: 5 };
  await button(page, 'Retry').click();
  await page.getByText('people in line：5，It is expected 3 minute').waitFor();
  expect(asked).toContain('/stop?task_id=1');
  await button(page, 'Minimize').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.getByText('Converting to EXE').waitFor();

  status = { status: 2, download_url: await user.upload('MZ') };
  await button(page, 'Download').click();
  await page.getByText('Converted successfully').waitFor();
  const download = page.getByRole('dialog').getByRole('button', { name: 'Download' });
  const [file] = await Promise.all([page.waitForEvent('download'), download.click()]);
  expect([file.suggestedFilename(), String(await buffer(await file.createReadStream()))]).toEqual(['Race.exe', 'MZ']);
  expect(String(await read_bytes(tpxc_url))).toContain('"url":"data:image');
  expect(sent_to(services, '/data-center/tracking')).toContainEqual(expect.objectContaining({ value: 180 }));

  await page.context().clearCookies();
  await page.goto(services.url);
  await editor_is_ready(page);
  await open_conversion();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await notice(page, 'Failed to open exe format conversion');
});
