import { chromium, type Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Plyk as PlykRoot } from '#plyk';
import { program_project } from '#runtime/testing/program_project.ts';
import { block, text } from '#vorn/testing';
import { start_test_services } from '../../services/testing.ts';
import { find_chromium } from '../../tools/chromium.ts';
import { on_canvas, paint_new_sprite, painter_button } from '../features/painter/painter_page.ts';
import { at_rest, open_page, speak_english } from '../support/browser.ts';
import { button, editor_is_ready, open_editor } from '../support/editor.ts';
import { open_project, page_point, press_start } from '../support/program.ts';

declare const Blockly: typeof PlykRoot;

type Card = { name: string; x: number; y: number };

/** Puts fingers on points of the page, moves them there, or lifts them all. */
async function use_fingers(page: Page) {
  const session = await page.context().newCDPSession(page);
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [x: number, y: number][]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y], id) => ({ id, x, y })) });
}

test('a finger that taps the corner of a card chooses the card; only then can it remove what it shows', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  const card = page.locator('.entity').last();
  const { x, y, width } = (await card.boundingBox()) ?? { x: 0, y: 0, width: 0 };
  const tap_corner = () => page.touchscreen.tap(x + width - 12, y + 12);
  await tap_corner();
  await page.locator('.entity.of-scene.entity-selected').waitFor();
  const remove = card.getByRole('button', { name: 'Delete', exact: true });
  await remove.waitFor();
  // A tap elsewhere, or the next one would count as the second of a double tap.
  await page.touchscreen.tap(700, 20);
  await tap_corner();
  await page.getByRole('dialog', { name: 'Delete the background?' }).getByRole('button', { name: 'Delete' }).tap();
  await remove.waitFor({ state: 'detached' });
  expect(opened.problems).toEqual([]);
});

test('a tap opens the file menu again after something was chosen in it, and a tap elsewhere closes it', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  const entry = page.getByText('New Project', { exact: true });
  for (const _ of [1, 2]) {
    await button(page, 'File').tap();
    await entry.tap();
    await button(page, 'Close').tap();
    await entry.waitFor({ state: 'hidden' });
  }
  await button(page, 'File').tap();
  await entry.waitFor();
  await page.touchscreen.tap(700, 20);
  await entry.waitFor({ state: 'hidden' });
});

test("a tap on the button of an actor's frame opens its menu, and a tap elsewhere closes it", async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  const stage = await page.locator('#theater-panel canvas').boundingBox();
  if (!stage) throw new Error('The stage does not show.');
  const [x, y] = [stage.x + 0.284 * stage.width, stage.y + 0.709 * stage.height];
  const entry = page.getByText('Modify center point');
  // The frame and its buttons take taps when they have been drawn.
  const open_menu = async () => {
    for (const way of [0, 52]) {
      await page.touchscreen.tap(x + way, y - way);
      await at_rest(page);
    }
    return entry.isVisible();
  };
  await expect.poll(open_menu).toBe(true);
  await page.touchscreen.tap(700, 20);
  await entry.waitFor({ state: 'detached' });
});

test('a tap on the image of a script, or just beside the script, runs it, and another ends it', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  const box = async (part: string) => (await page.locator(`#workspace ${part}`).first().boundingBox()) as DOMRect;
  const script = await box('.blocklyPath');
  const image = await box('.blockly_head_icon_wrapper');
  const glow = page.locator('#workspace [filter="url(#blocklySelectedFilter)"]');
  const on_image = [image.x + image.width / 2, image.y + image.height / 2] as const;
  const beside = (x: number) => [script.x + x, script.y - 1] as const;
  for (const [[x, y], count] of [
    [on_image, 1],
    [beside(100), 0],
    [beside(60), 1],
    [on_image, 0],
  ] as const) {
    await page.touchscreen.tap(x, y);
    await at_rest(page);
    expect(await glow.count()).toBe(count);
  }
});

test('a finger that just misses the plus of a block means it', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  await page.evaluate(() => void Blockly.mainWorkspace?.new_block('controls_if'));
  const buttons = page.locator('#workspace .blocklySvg .blocklyMutationButton');
  const plus = (await buttons.locator('path').boundingBox()) as DOMRect;
  await page.touchscreen.tap(plus.x + plus.width / 2 + 12, plus.y + plus.height / 2);
  await expect.poll(() => buttons.count()).toBe(2);
});

test('a tap on the corner of a costume in the painter chooses the costume', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  await paint_new_sprite(page);
  await painter_button(page, 'Style Frame').tap();
  await page.locator('.painter-add-frame').tap();
  const first = page.locator('.painter-frame-tile').first();
  await expect.poll(() => first.getAttribute('aria-pressed')).toBe('false');
  await first.tap({ position: { x: 12, y: 12 } });
  await expect.poll(() => first.getAttribute('aria-pressed')).toBe('true');
});

test('a name that is being changed opens no menu, for which a tap on selected text asks too', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  await page.locator('.scenes-tool').first().tap();
  const name = page.locator('.scene-name');
  await name.tap();
  await page.waitForFunction(() => document.activeElement?.matches('.scene-name'));
  await name.dispatchEvent('contextmenu');
  await at_rest(page);
  expect(await page.getByRole('menuitem').count()).toBe(0);
});

test('the first tap on the link of a card in the lab opens its page', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  await page.locator('.toolbox_plus_btn').tap();
  await Promise.all([page.waitForEvent('popup'), page.locator('.lab-link').first().tap()]);
});

test('a tap on a block of the toolbox brings its end, which may lie outside the window', async () => {
  await using opened = await open_editor({ hasTouch: true, viewport: { width: 911, height: 512 } });
  const { page } = opened;
  await page.locator('.blocklyTreeRow[name="sound"]').tap();
  // The flyout slides in.
  await at_rest(page);
  const flyout = page.locator('.blocklyFlyout');
  const { y = 0, height = 0 } = (await flyout.getByText('change', { exact: true }).boundingBox()) ?? {};
  const end_of_block = async () => {
    const { x = 0, width = 0 } = (await flyout.getByText('increasing', { exact: true }).boundingBox()) ?? {};
    return x + width;
  };
  expect(await end_of_block()).toBeGreaterThan(911);
  // On the rim, below the fields.
  await page.touchscreen.tap(889, y + height / 2 + 14);
  await expect.poll(end_of_block).toBeLessThan(911);
});

test('two fingers do not zoom the page, neither on its frame nor on the scripts while the project runs', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  await button(page, 'Start').tap();
  await button(page, 'Stop').waitFor();
  const touch = await use_fingers(page);
  for (const y of [26, 450]) {
    const spread = (type: 'touchStart' | 'touchMove', way: number) => touch(type, [900 - way, y], [900 + way, y]);
    await spread('touchStart', 50);
    for (const way of [60, 70, 80, 90]) await spread('touchMove', way);
    await touch('touchEnd');
    await at_rest(page);
    expect(await page.evaluate(() => visualViewport?.scale)).toBe(1);
  }
});

test('a swipe over the list of sprites does not go back to the page before the editor', async () => {
  await using services = await start_test_services();
  // The browser that tests share goes back by no swipe.
  await using browser = await chromium.launch({ executablePath: find_chromium() });
  const page = await browser.newPage({ hasTouch: true, viewport: { width: 1440, height: 900 } });
  await speak_english(page);
  await page.goto(`${services.url}/client_config.json`);
  await page.goto(services.url);
  await editor_is_ready(page);
  const { x, y } = (await page.locator('.entity').last().boundingBox()) as DOMRect;
  const touch = await use_fingers(page);
  await touch('touchStart', [x + 10, y + 10]);
  for (let way = 50; way <= 800; way += 50) await touch('touchMove', [x + 10 + way, y + 10]);
  await touch('touchEnd');
  await at_rest(page);
  await button(page, 'Start').click();
  await button(page, 'Stop').waitFor();
});

test('where the browser tells of no resting finger, it opens a menu that stays when it is lifted, and goes when it drags on', async () => {
  const prepare = async (page: Page) => {
    await speak_english(page);
    await page.addInitScript(() => {
      const { supports } = CSS;
      CSS.supports = (name: string, value?: string) =>
        name === '-webkit-touch-callout' || (value === undefined ? supports(name) : supports(name, value));
    });
  };
  await using opened = await open_page('', { prepare, hasTouch: true, viewport: { width: 1440, height: 900 } });
  const { page } = opened;
  await editor_is_ready(page);
  const { x, y } = (await page.locator('.entity').first().boundingBox()) as DOMRect;
  const touch = await use_fingers(page);
  const entry = page.getByRole('menuitem', { name: 'Change name' });
  await touch('touchStart', [x + 40, y + 40]);
  await entry.waitFor();
  await touch('touchEnd');
  await at_rest(page);
  await entry.tap();
  await page.getByRole('textbox', { name: 'Change name' }).waitFor();
  await page.keyboard.press('Escape');

  await touch('touchStart', [x + 40, y + 40]);
  await entry.waitFor();
  await touch('touchMove', [x + 40, y + 80]);
  await entry.waitFor({ state: 'detached' });
  await touch('touchEnd');

  await paint_new_sprite(page);
  const [left, top] = await on_canvas(page, [0, 0]);
  const painter_entry = page.getByRole('menuitem', { name: 'Select All' });
  await touch('touchStart', [left, top]);
  await painter_entry.waitFor();
  await touch('touchMove', [left, top + 40]);
  await painter_entry.waitFor({ state: 'detached' });
  await touch('touchEnd');
  expect(opened.problems).toEqual([]);
});

// Without locators: what Playwright adds to the page for these lets every finger drag.
test('a finger that has rested on a sprite carries it to another place in the list', async () => {
  const body = program_project({ Scene: { Cat: [], Dog: [], Owl: [] } });
  const prepare = (page: Page) => page.route('**/program.tpx4', (route) => route.fulfill({ body }));
  await using opened = await open_page('?tpx_url=program.tpx4', { prepare, viewport: { width: 1440, height: 900 } });
  const { page } = opened;
  const count = (selector: string) => page.evaluate((it) => document.querySelectorAll(it).length, selector);
  const cards = () =>
    page.evaluate(() =>
      [...document.querySelectorAll<HTMLElement>('.entity:not(.of-scene)')].map((card) => {
        const { x, y } = card.getBoundingClientRect();
        return { name: card.textContent, x: x + 40, y: y + 40 };
      }),
    );
  await expect.poll(cards).toHaveLength(3);
  await expect.poll(() => count('#theater-panel canvas[style*=touch-action]')).toBe(1);
  await expect.poll(() => count('#tavlon-loader-wrap, #mask')).toBe(0);
  const [cat, dog, owl] = (await cards()) as [Card, Card, Card];
  const touch = await use_fingers(page);
  await touch('touchStart', [cat.x, cat.y]);
  await expect.poll(() => count('.carried-item')).toBe(1);
  for (const part of [0.1, 0.3, 0.6, 1])
    await touch('touchMove', [cat.x + part * (owl.x + 20 - cat.x), cat.y + part * (owl.y + 20 - cat.y)]);
  await touch('touchEnd');
  const names = async () => (await cards()).map(({ name }) => name);
  await expect.poll(names).toEqual([dog.name, owl.name, cat.name]);
});

test('a tap on a sprite that asks leads to the input for the answer', async () => {
  const tapped = block('sprite_on_tap', { actor: '__self', type: 'mouse_down' });
  const ask = block('self_ask', { text: text('Who?') });
  const project = program_project({ Scene: { Cat: [[block('start_on_click')], [tapped, ask]] } });
  await using opened = await open_project(project);
  const { page } = opened;
  await press_start(page);
  await button(page, 'Stop').waitFor();
  const { x, y } = await page_point(page, { x: 0, y: 0 });
  await page.evaluate(() => addEventListener('click', () => document.body.setAttribute('data-tapped', '')));
  const touch = await use_fingers(page);
  await touch('touchStart', [x, y]);
  await page.locator('.stage-ask input:focus').waitFor();
  await touch('touchEnd');
  await page.locator('body[data-tapped]').waitFor();
  await page.keyboard.type('Mia');
  expect(await page.locator('.stage-ask input').inputValue()).toBe('Mia');
});
