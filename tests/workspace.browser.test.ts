import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { open_page } from './browser.ts';

declare global {
  interface Window {
    project_doc_adapter: typeof project_doc_adapter;
  }
}

const ACTOR = 'Velmora_Jump_Jump';
const SCENE = 'Scene';

async function open_workspace() {
  const opened = await open_page('src/editor/dev/');
  // Dialogs take no presses in their first moment.
  await opened.page.locator('#mask').waitFor({ state: 'detached' });
  return opened;
}

const choose = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function type_into(page: Page, shown: string, text: string) {
  await page.locator('.blocklySvg .blocklyWorkspace').getByText(shown, { exact: true }).click({ force: true });
  await page.keyboard.type(text);
}

/** The numbers in the stored scripts of an actor or scene. */
const get_numbers = (page: Page, name: string) =>
  page.evaluate((wanted) => {
    const theatre = window.project_doc_adapter.getDoc()?.theatre;
    const entity =
      Object.values(theatre?.actors ?? {}).find((actor) => actor.name === wanted) ??
      Object.values(theatre?.scenes ?? {}).find((scene) => scene.screen_name === wanted);
    return Object.values(entity?.block_data_json?.blocks ?? {}).flatMap(({ fields }) => fields.NUM ?? []);
  }, name);

test('each actor and scene keeps its own scripts and history, whatever is shown in between', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  await type_into(page, '0.2', '0.5');
  // The field is still open when another entity is chosen: what was typed belongs to the one before.
  await choose(page, SCENE);
  expect([await get_numbers(page, ACTOR), await get_numbers(page, SCENE)]).toEqual([['0.5'], ['-2']]);

  await type_into(page, '-2', '-5');
  await choose(page, ACTOR);
  await page.getByLabel('language').selectOption('zh');
  await page.getByRole('button', { name: '撤销' }).click();
  await expect.poll(() => get_numbers(page, ACTOR)).toEqual(['0.2']);
  expect(await get_numbers(page, SCENE)).toEqual(['-5']);
  expect(await page.locator('.blocklySvg .blocklyWorkspace').textContent()).toContain('0.2');
  expect(problems).toEqual([]);
});
