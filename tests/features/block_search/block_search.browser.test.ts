import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { program_project } from '#runtime/testing/program_project.ts';
import { block } from '#vorn/testing';
import { at_rest, double_click, notice } from '../../support/browser.ts';
import { button, open_editor } from '../../support/editor.ts';
import { open_project } from '../../support/program.ts';

const found_blocks = (page: Page) => page.locator('.blocklyFlyout .blocklyBlockCanvas > .blocklyBlock');

test('the toolbox search takes words in any order, and a hit brings its extension along', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await double_click(button(page, 'Search blocks'));
  await page.keyboard.type('video done');
  await expect.poll(() => found_blocks(page).allTextContents()).toEqual(['play video?until done']);
  await page.getByPlaceholder('Search blocks').fill('no such block');
  await page.getByText('No matching blocks found').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('.blocklyFlyout').waitFor({ state: 'hidden' });
  await expect.poll(() => page.locator('.with-toolbox-search').count()).toBe(0);
  // Opened again, it has the keys, and what is typed replaces the last word.
  await button(page, 'Search blocks').click();
  await page.keyboard.type('DONE video');
  await expect.poll(() => found_blocks(page).allTextContents()).toEqual(['play video?until done']);
  await page.getByText('More extension blocks').waitFor();

  await at_rest(page);
  await found_blocks(page).hover({ position: { x: 10, y: 10 } });
  await page.mouse.down();
  await page.mouse.move(1200, 700, { steps: 5 });
  await page.mouse.up();
  await notice(page, 'Category "Video" has been automatically added');
  await page.getByRole('treeitem', { name: 'Video' }).waitFor();
  expect(problems).toEqual([]);
});

const move = (id: string) => block('self_go_forward', { steps: 10 }, id);

test('the global search leads to each hit: in other scenes, folded blocks and large actors', async () => {
  const filler = Array.from({ length: 1000 }, () => block('self_appear'));
  const project = JSON.parse(
    program_project({
      first: { anna: [[move('one'), move('two')], [block('repeat_forever', { DO: [move('three')] }, 'loop')]] },
      second: { ben: [[...filler, move('far')]] },
    }),
  );
  project.theatre.actors.anna.block_data_json.blocks.loop.collapsed = true;
  await using opened = await open_project(JSON.stringify(project));
  const { page, problems } = opened;
  const pulsing = () => page.locator('.found-block').evaluateAll((all) => all.map(({ dataset }) => dataset.id));
  const rows = page.locator('.global-search-row');

  await page.keyboard.press('Control+f');
  await page.keyboard.type('show');
  await page.keyboard.press('Enter');
  await rows.getByText('1000').waitFor();
  // Typing searches again, also after Enter.
  await page.getByPlaceholder('Keyword of block').fill('Move');
  await expect.poll(() => page.locator('.global-search h3').allTextContents()).toEqual(['first', 'second']);

  await rows.first().click();
  for (const [place, id] of [
    ['1/3', 'one'],
    ['2/3', 'two'],
    ['3/3', 'loop'],
    ['1/3', 'one'],
  ] as const) {
    await rows.getByText(place).waitFor();
    await expect.poll(pulsing).toEqual([id]);
    await button(page, 'Next').click();
  }
  await rows.last().click();
  await expect.poll(pulsing).toEqual(['far']);

  await page.locator('.found-block').click({ button: 'right', position: { x: 10, y: 10 } });
  await page.locator('.blocklyMenuItem', { hasText: 'Delete' }).click();
  await expect.poll(() => page.locator('.global-search h3').allTextContents()).toEqual(['first']);
  expect(await pulsing()).toEqual([]);
  expect(problems).toEqual([]);
});

test('in a small window a found block shows beside the list of results', async () => {
  const names = Array.from({ length: 30 }, (_, index) => `actor ${index}`);
  const actors = Object.fromEntries(names.map((name) => [name, [[move(`move of ${name}`)]]]));
  await using opened = await open_project(program_project({ scene: actors }));
  const { page } = opened;
  await page.setViewportSize({ width: 1024, height: 768 });
  await page.keyboard.press('Control+f');
  await page.keyboard.type('move');
  await page.locator('.global-search-row').first().click();
  const found = page.locator('.found-block > .blocklyPath');
  await found.waitFor();
  await at_rest(page);
  const { x = 0, y = 0 } = (await found.boundingBox()) ?? {};
  const is_on_top = ([left, top]: [number, number]) =>
    document.elementFromPoint(left, top)?.closest('.found-block') !== null;
  expect(await page.evaluate(is_on_top, [x + 6, y + 15] as [number, number])).toBe(true);
  expect(await page.evaluate(is_on_top, [x + 100, y + 15] as [number, number])).toBe(true);
});
