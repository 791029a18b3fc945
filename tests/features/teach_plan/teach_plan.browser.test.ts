import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import type { BlockSvg, Plyk } from '#plyk';
import { program_project } from '#runtime/testing/program_project.ts';
import { block, forever } from '#vorn/testing';
import { notice } from '../../support/browser.ts';
import { button } from '../../support/editor.ts';
import { open_project } from '../../support/program.ts';

declare const Blockly: typeof Plyk;
declare const ot_adapter: ProjectDocAdapter;

const block_widths = (page: Page) =>
  page.evaluate(() => Blockly.mainWorkspace?.get_all_blocks().map((one) => (one as BlockSvg).width));

async function generate_plan(page: Page) {
  await button(page, 'Help').click();
  await page.getByRole('menuitem', { name: 'Tool' }).hover();
  await page.getByRole('menuitem', { name: 'Teaching Plan' }).click();
  await button(page, 'Generate').click();
}

test('a plan shows every actor of both scenes with its images; one stops the program, and can be cancelled; a failed one says so', async () => {
  const move = block('self_go_forward', { steps: 10 });
  const scripts = [[block('start_on_click'), forever(move)]];
  const laps = [[block('variables_get', { VAR: 'laps' })]];
  const long = [[block('start_on_click'), ...Array.from({ length: 30 }, () => move)]];
  const project = JSON.parse(
    program_project({ Park: { Cat: [...laps, ...scripts], '<b>Dog': [] }, Sea: { Fish: long } }),
  );
  // The sprite list has the newest first.
  project.theatre.scenes.Park.group_order.reverse();
  const own = { id: 'laps', name: 'laps around the park', type: 'any', value: 0, is_global: false, visible: false };
  project.variables.laps = { ...project.variables.out, ...own, current_entity: 'Cat' };
  project.variable_order.push('laps');
  await using opened = await open_project(JSON.stringify(project), (page, services) =>
    page.context().addCookies([services.add_user().cookie]),
  );
  const { page } = opened;
  await button(page, 'Child 1').waitFor();
  const selected_actor = page.getByRole('textbox', { name: 'Name', exact: true });
  const before = await selected_actor.inputValue();
  const widths = await block_widths(page);

  const popup = page.waitForEvent('popup');
  await generate_plan(page);
  const plan = await popup;
  await plan.waitForLoadState();
  const articles = await plan
    .locator('article')
    .evaluateAll((all) =>
      all.map((article) => [
        article.querySelector('h3')?.textContent,
        Boolean(article.querySelector<HTMLImageElement>('.stage img')?.naturalWidth),
        [...article.querySelectorAll<SVGImageElement>('.scripts image')].filter((one) => one.getBBox().width).length,
      ]),
    );
  expect(articles.filter(([name]) => name)).toEqual([
    ['<b>Dog', true, 0],
    ['Cat', true, 2],
    // A page can end between any two of its blocks but the first.
    ['Fish', true, 30],
  ]);
  await plan.close();
  await expect.poll(() => selected_actor.inputValue()).toBe(before);
  expect(await block_widths(page)).toEqual(widths);

  await page.route(/pdf_tpx/, () => {});
  const run_meanwhile = async (route: Route) => {
    await button(page, 'Start').click();
    await button(page, 'Stop').waitFor();
    await route.continue();
  };
  await page.route(/checkname/, run_meanwhile, { times: 1 });
  await generate_plan(page);
  await page.getByText('(6/7)').waitFor();
  await button(page, 'Cancel').click();
  await page.getByText('(6/7)').waitFor({ state: 'detached' });
  await button(page, 'Start').waitFor();
  await expect.poll(() => selected_actor.inputValue()).toBe(before);

  await page.unroute(/pdf_tpx/);
  await page.route(/pdf_tpx/, (route) => route.fulfill({ status: 500 }));
  await generate_plan(page);
  await notice(page, 'Something wrong with the');
  await expect.poll(() => selected_actor.inputValue()).toBe(before);

  // A co-editor deletes the selected actor meanwhile.
  await page.route(/pdf_tpx/, () => {});
  await generate_plan(page);
  await page.getByText('(6/7)').waitFor();
  await page.evaluate((name) => {
    const { actors, groups, scenes } = ot_adapter.getDoc()?.theatre ?? {};
    const actor = Object.values(actors ?? {}).find((one) => one.name === name)?.id ?? '';
    const group = Object.values(groups ?? {}).find((one) => one.actors.includes(actor))?.id ?? '';
    const place = scenes?.Park?.group_order.indexOf(group) ?? 0;
    const removed = [
      ['actors', actor],
      ['groups', group],
      ['scenes', 'Park', 'group_order', place],
    ];
    ot_adapter.applyOpFromServer(removed.map((path) => ['theatre', ...path, { r: true }]) as never, '7');
  }, before);
  await button(page, 'Cancel').click();
  // The scene is selected, which has no name of its own.
  await expect.poll(() => selected_actor.inputValue()).toBe('');
});
