import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, can_leave, save_to_local } from '../../support/editor.ts';
import { open_project, press_start, read_out } from '../../support/program.ts';
import { classifier_project, flying_game, MODEL } from './projects.ts';

declare const ot_adapter: typeof import('#document/store/project_doc_store.ts')['project_doc_adapter'];

test('two sprites train one classifier to the count 400, and it tells left from right', async () => {
  await using opened = await open_project(JSON.stringify(classifier_project('Points')));
  const { page } = opened;
  // A friend has given one of theirs the same name.
  const renamed = { id: MODEL, name: 'a"<b' };
  await page.evaluate((i) => ot_adapter.applyOpFromServer([['models', i.id, { r: true, i }]]), renamed);
  await page.locator('#workspace').getByText('a"<b').first().waitFor();
  await press_start(page);
  const diagram = page.getByRole('region', { name: 'a"<b' });
  await diagram.getByText('400', { exact: true }).waitFor();
  expect([await diagram.getByText('3*4').count(), await diagram.locator('circle').count()]).toEqual([1, 40]);
  await diagram.getByRole('button').click();
  await expect.poll(() => read_out(page)).toEqual(['蓝点', '红点', '蓝点', '红点']);
  expect(opened.problems).toEqual([]);
});

/** The number of the generation that plays. */
const generation = async (page: Page) =>
  Number.parseInt((await page.locator('.model-panel .running').textContent()) ?? '', 10);

test('a game restarts itself generation by generation, and goes on from there when it is opened again', async () => {
  const game = { actors: 5, most_frames: 5 };
  await using first = await open_project(JSON.stringify(flying_game({ ...game, makes_model: true })));
  await press_start(first.page);
  await expect.poll(() => generation(first.page)).toBeGreaterThan(2);
  await button(first.page, 'Stop').click();
  // What it has learned is gone with the next start, so nobody is asked to save it.
  expect(await can_leave(first.page)).toBe(true);
  const { models } = await save_to_local(first.page);
  expect(models[MODEL]).toMatchObject({ best_generation: [expect.any(Number), 5] });
  // So far on that a fresh start cannot have caught up by the time of the first look.
  Object.assign(models[MODEL] ?? {}, { generation_num: 5000 });

  await using second = await open_project(JSON.stringify({ ...flying_game({ ...game, makes_model: false }), models }));
  await press_start(second.page);
  await second.page.locator('.model-panel .running').waitFor();
  expect(await generation(second.page)).toBeGreaterThanOrEqual(5000);
  await expect.poll(() => can_leave(second.page)).toBe(false);
  expect([...first.problems, ...second.problems]).toEqual([]);
});
