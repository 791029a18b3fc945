import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { at_rest, begin_presses, move_at_a_stretch, notice, stop_clock } from '../support/browser.ts';
import { button, editor_is_ready, move_actor, open_editor, x_field } from '../support/editor.ts';
import { stage_colour } from '../support/stage_colour.ts';

test('the stage is dragged narrower and wider, and keeps its proportion', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const measure = async () => {
    const area = await page.locator('#content_stage').boundingBox();
    const view = await page.locator('#theater-panel canvas').boundingBox();
    return [area?.width, ((view?.width ?? 0) / (view?.height ?? 1)).toFixed(3)];
  };
  const [widest] = await measure();
  const bar = await page.locator('.stage-drag-bar').boundingBox();
  await page.mouse.move((bar?.x ?? 0) + 5, 300);
  await page.mouse.down();
  await page.mouse.move(60, 300, { steps: 4 });
  await expect.poll(measure).toEqual([370, (31 / 45).toFixed(3)]);
  await page.mouse.move(1200, 300, { steps: 4 });
  await page.mouse.up();
  await expect.poll(measure).toEqual([widest, (31 / 45).toFixed(3)]);
  // The next arrow key is not for the bar.
  expect(await page.locator('.stage-drag-bar:focus').count()).toBe(0);
});

test("an actor's rotation centre can be moved until something beside the stage is pressed", async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const stage = await page.locator('#theater-panel canvas').boundingBox();
  if (!stage) throw new Error('The stage does not show.');
  // The new project's actor, and the menu button of the frame round it.
  const actor = [stage.x + 0.284 * stage.width, stage.y + 0.709 * stage.height] as const;
  const menu_button = [actor[0] + 51, actor[1] - 53] as const;
  const entry = page.getByText('Modify center point');
  // The frame and its buttons take presses when they have been drawn.
  const open_menu = async () => {
    await page.mouse.click(...actor);
    await at_rest(page);
    await page.mouse.click(...menu_button);
    return entry.isVisible();
  };
  await expect.poll(open_menu).toBe(true);
  // The rest of a double click is not for the stage below the entry.
  const box = (await entry.boundingBox()) as DOMRect;
  const [x, y] = [box.x + 9, box.y + 9];
  const press = await begin_presses(page);
  for (const time of [0, 100]) await press(x, y, time);
  await at_rest(page);
  const has_buttons = async () => (await stage_colour(page, { x: -64, y: -104 })) === '#fff';
  expect(await has_buttons()).toBe(false);
  await page.locator('#workspace').click({ position: { x: 500, y: 600 } });
  await expect.poll(has_buttons).toBe(true);
  // The button is back, and who clicks it twice does not close the menu again.
  for (const time of [1000, 1100]) await press(...menu_button, time);
  await at_rest(page);
  await entry.waitFor();
  await page.keyboard.press('Escape');
  await entry.waitFor({ state: 'detached' });
});

test('who hammers on a button gets one of it, or each of its steps; half a second later it works again', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const press = await begin_presses(page);
  let time = 0;
  /** Presses as a finger on a mouse does: it moves a little. */
  async function hammer(target: Locator, times = 10) {
    await target.hover();
    const { x, y, width, height } = (await target.boundingBox()) as DOMRect;
    for (let count = 0; count < times; count++) {
      time += 150;
      await press(x + width / 2 + (count % 2) * 4, y + height / 2, time);
    }
    time += 350;
    await at_rest(page);
  }
  await hammer(button(page, 'Start'));
  await button(page, 'Stop').waitFor();
  await hammer(button(page, 'Stop'));
  await button(page, 'Start').waitFor();

  await page.locator('.entity-unfold').first().click();
  const costumes = page.locator('.style-item');
  const count = await costumes.count();
  await costumes.first().hover();
  for (const more of [1, 2]) {
    await hammer(costumes.first().getByRole('button', { name: 'Copy' }));
    await expect.poll(() => costumes.count()).toBe(count + more);
  }
  // The next costume comes under the pointer with its own button.
  await hammer(costumes.first().getByRole('button', { name: 'Delete' }));
  await expect.poll(() => costumes.count()).toBe(count + 1);

  await hammer(button(page, 'zoom in'), 3);
  await expect.poll(() => page.locator('#redo_undo_wrap .percent').textContent()).toBe('175%');
  expect(problems).toEqual([]);
});

test('a button that is disabled while it works gets one of four quick presses of a still hand', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await page.evaluate(() => {
    const worker = document.createElement('button');
    worker.textContent = 'Work';
    worker.style.cssText = 'position: fixed; inset: 0 auto auto 0; z-index: 9999';
    let presses = 0;
    worker.onclick = () => {
      worker.title += 'done ';
      worker.disabled = true;
    };
    worker.onpointerup = () => {
      if (++presses === 3) worker.disabled = false;
    };
    document.body.append(worker);
  });
  const worker = button(page, 'Work');
  const { x, y, width, height } = (await worker.boundingBox()) as DOMRect;
  const press = await begin_presses(page);
  for (const time of [0, 100, 200, 300]) await press(x + width / 2, y + height / 2, time);
  expect(await worker.getAttribute('title')).toBe('done ');
});

test('a double click on a script starts it, and the next click ends it', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const hat = page.locator('#workspace').getByText('when game starts');
  const glow = page.locator('#workspace [filter="url(#blocklySelectedFilter)"]');
  const { x, y, width, height } = (await hat.boundingBox()) as DOMRect;
  const press = await begin_presses(page);
  for (const time of [0, 100]) await press(x + width / 2, y + height / 2, time);
  await glow.waitFor();
  await at_rest(page);
  expect(await glow.count()).toBe(1);
  await press(x + width / 2, y + height / 2, 700);
  await glow.waitFor({ state: 'detached' });
});

test('a click opens the menus of the header, the pointer the next ones, until it leaves the header', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const [file, help] = [page.getByText('Open Local File'), page.getByText('Tool', { exact: true })];
  await button(page, 'Help').hover();
  await expect.poll(() => help.isVisible()).toBe(false);
  await button(page, 'File').click();
  await file.waitFor();
  await button(page, 'Help').hover();
  await help.waitFor();
  await expect.poll(() => file.isVisible()).toBe(false);

  await page.mouse.move(900, 500);
  await help.waitFor({ state: 'hidden' });
  await button(page, 'File').hover();
  await expect.poll(() => file.isVisible()).toBe(false);
  await stop_clock(page);
  await button(page, 'Help').click();
  // As if on its way to the menu's far corner.
  await button(page, 'Settings').hover();
  await page.keyboard.press('Escape');
  await page.clock.runFor(1000);
  expect(await page.getByRole('menu').filter({ visible: true }).count()).toBe(0);
  await page.clock.resume();
  await button(page, 'File').hover();
  await at_rest(page);
  expect(await file.isVisible()).toBe(false);
  await page.keyboard.press('Tab');
  await button(page, 'File').press('ArrowDown');
  await file.waitFor();
});

test('where "debug" is on, the settings open a console, also after it was hidden, and its keys are not for the scripts', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await page.route('**/client_config.json', async (route) =>
    route.fulfill({ json: { ...(await (await route.fetch()).json()), debug: 'true' } }),
  );
  await page.reload();
  await editor_is_ready(page);
  const scripts = page.locator('#workspace .blocklyBlockCanvas .blocklyPath');
  await scripts.first().click();
  await page.keyboard.press('Control+x');
  await expect.poll(() => scripts.count()).toBe(0);

  const input = page.locator('.eruda-js-input textarea');
  for (const key of ['Control+z', 'Control+v']) {
    await button(page, 'Settings').click();
    await page.getByText('开发者选项').hover();
    await page.getByText('打开控制台').click();
    await input.fill('6 * 7');
    await input.press(key);
    await page.locator('.eruda-entry-btn').click();
    await input.waitFor({ state: 'hidden' });
  }
  expect(await scripts.count()).toBe(0);
  expect(problems).toEqual([]);
});

test('a pointer reaches the far corner of a menu over other buttons, fast or slowly', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const entry = page.getByRole('menuitem', { name: 'New Project' });
  for (const steps of [3, 12, 60]) {
    await button(page, 'File').click();
    const to = await entry.boundingBox();
    if (!to) throw new Error('The menu is not open.');
    await move_at_a_stretch(page, to.x + to.width - 8, to.y + 8, steps);
    expect(await entry.isVisible()).toBe(true);
    await page.mouse.move(900, 500);
    await entry.waitFor({ state: 'hidden' });
  }
});

test.each([
  ['Settings', 'Language', 'English', 'over the next item, which has a submenu, too'],
  ['Help', 'Tool', 'Code Convert', 'out of both menus'],
])('a pointer goes straight from %s, %s to %s, fast or slowly: %s', async (menu, item, name) => {
  await using opened = await open_editor();
  const { page } = opened;
  const entry = page.locator('.ZUI-menu-label').getByText(name, { exact: true });
  await button(page, menu).click();
  for (const steps of [12, 60]) {
    await page.getByRole('menuitem', { name: item }).hover();
    const to = await entry.boundingBox();
    if (!to) throw new Error('The submenu is not open.');
    await move_at_a_stretch(page, to.x + to.width / 2, to.y + to.height / 2, steps);
    expect(await entry.isVisible()).toBe(true);
  }
  await page.mouse.move(900, 500);
  await entry.waitFor({ state: 'hidden' });
});

test('the keyboard comes to the header first, and Escape gives it back from the global search', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const focused = page.locator(':focus');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  expect(await focused.getAttribute('aria-label')).toBe('File');
  await page.keyboard.press('Control+f');
  await page.keyboard.type('wait');
  await page.keyboard.press('Escape');
  expect(await focused.getAttribute('aria-label')).toBe('File');
  await page.keyboard.press('Control+f');
  await page.keyboard.type('wait');
  await page.locator('.global-search-block').click();
  await page.keyboard.press('Escape');
  expect(await focused.getAttribute('aria-label')).toBe('File');

  // Another click on the selected actor's name opens that, unless a key has followed.
  await stop_clock(page);
  await page.locator('.entity-selected .entity-name').click();
  await page.keyboard.press('Control+f');
  await page.clock.runFor(1000);
  expect(await focused.getAttribute('placeholder')).toBe('Keyword of block');
});

test('Escape closes what was opened last, and a dialog gives the keyboard back', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const drawer = page.locator('.blocklyFlyout:not(.blocklyFlyoutHidden)');
  await page.locator('.blocklyTreeRow[name="variable"]').click();
  const add = button(page, 'Variable');
  await add.click();
  await page.getByRole('dialog').getByRole('textbox').fill('score');
  // This one only leaves the field.
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await expect.poll(() => add.evaluate((element) => element === document.activeElement)).toBe(true);

  await button(page, 'File').click();
  const menu = page.getByRole('menuitem', { name: 'Save to local' });
  await menu.waitFor();
  await page.keyboard.press('Escape');
  await menu.waitFor({ state: 'hidden' });
  expect(await drawer.count()).toBe(1);
  await page.keyboard.press('Escape');
  await drawer.waitFor({ state: 'detached' });
});

test('the name of the project takes what a name may hold', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const name = page.getByRole('textbox', { name: 'Project Name' });
  const rename = async (text: string, end = 'Enter') => {
    await name.fill('');
    await name.pressSequentially(text);
    await name.press(end);
    return name.inputValue();
  };
  expect(await rename('a#b')).toBe('ab');
  await notice(page, 'Illegal characters are deleted.');
  expect(await rename('a.b')).toBe('a.b');
  expect(await rename('#')).toBe('a.b');
  expect(await rename('c', 'Escape')).toBe('a.b');
  expect(await rename('1234567890123456789012345')).toBe('12345678901234567890');
});

test('in another language the scripts keep their blocks, their zoom and their history', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await page.getByText('0.2', { exact: true }).click({ force: true });
  await page.keyboard.type('0.5\n');
  const zoom = page.getByRole('toolbar').getByText('%');
  for (const percent of ['125%', '150%', '175%', '200%']) {
    await button(page, 'zoom in').click();
    await expect.poll(() => zoom.innerText()).toBe(percent);
  }
  await expect.poll(() => button(page, 'zoom in').isDisabled()).toBe(true);

  await button(page, 'Settings').click();
  await page.getByText('Language', { exact: true }).hover();
  await page.getByText('简体中文').click();
  await page.getByText('等待', { exact: true }).waitFor();
  await expect.poll(() => zoom.innerText()).toBe('200%');
  await page.getByText('0.5', { exact: true }).waitFor();
  await button(page, '撤销').click();
  await page.getByText('0.2', { exact: true }).waitFor();
});

test.each([1440, 1024])(
  'in a window of %i px the scripts can be scrolled, zoomed and searched during a run',
  async (width) => {
    await using opened = await open_editor({ viewport: { width, height: 768 } });
    const { page } = opened;
    await button(page, 'Start').click();
    await button(page, 'Stop').waitFor();
    const height = async () => (await page.getByText('0.2', { exact: true }).boundingBox())?.y ?? 0;
    const before = await height();
    await page.locator('.run-mask').hover();
    await page.mouse.wheel(0, 40);
    await expect.poll(height).toBeCloseTo(before - 40);
    await button(page, 'zoom in').click();
    await expect.poll(() => page.getByRole('toolbar').getByText('%').innerText()).toBe('125%');
    await button(page, 'Search block in this project').click();
    await page.getByPlaceholder('Keyword of block').waitFor();
    expect(await button(page, 'Stop').isVisible()).toBe(true);
  },
);

test('a new scene has no scripts yet, and the project can start from it', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const scripts = page.locator('.block-workspace .blocklyBlockCanvas').first();
  const shown_scene = () => page.locator('#screen_2').getAttribute('aria-pressed');
  await scripts.getByText('costume').waitFor();
  await button(page, 'Add Scene').click();
  await scripts.getByText('costume').waitFor({ state: 'detached' });
  await at_rest(page);
  await expect.poll(() => scripts.textContent()).toBe('');

  await button(page, 'Start from current scene').click();
  await page.getByRole('menuitemradio', { name: 'Start from current scene' }).click();
  await button(page, 'Start').click();
  await button(page, 'Stop').waitFor();
  await expect.poll(shown_scene).toBe('true');
  expect(problems).toEqual([]);
});

test('in a small window the scripts are seen whole, though they were left elsewhere on a larger screen', async () => {
  await using opened = await open_editor({ viewport: { width: 1024, height: 700 } });
  const { page } = opened;
  const head = page.locator('.block-workspace .blocklyBlockCanvas').first().getByText('when game starts');
  for (const card of ['.entity.of-scene', '.entity:not(.of-scene)']) {
    await page.locator(`${card} .entity-image`).click();
    await page.locator(`${card}.entity-selected`).waitFor();
    await expect
      .poll(async () => {
        const { x = 0, width = 0 } = (await head.boundingBox()) ?? {};
        return x > 0 && x + width < 1024;
      })
      .toBe(true);
  }
});

test('while it is hidden with unsaved work, a tab says so and has a text edited, for which Chromium does not discard it', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const turn = (hidden: boolean) =>
    page.evaluate((value) => {
      Object.defineProperty(document, 'hidden', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
      return document.title;
    }, hidden);
  const edited = page.frameLocator('iframe').getByText('●');
  const title = await turn(true);
  expect(await edited.count()).toBe(0);

  await move_actor(page, 5);
  await x_field(page).fill('6');
  expect(await turn(true)).toBe(`● ${title}`);
  await edited.waitFor();
  expect(await turn(false)).toBe(title);
  expect(await edited.count()).toBe(0);
  // What the user was typing goes on.
  await page.keyboard.type('7');
  expect(await x_field(page).inputValue()).toBe('67');

  await page.evaluate(() => Reflect.deleteProperty(document, 'hidden'));
  page.on('dialog', (question) => question.accept());
  await Promise.all([page.waitForEvent('close'), page.close({ runBeforeUnload: true })]);
  expect(problems).toEqual([]);
});
