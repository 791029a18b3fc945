import type { Page } from 'playwright-core';
import type { Plyk as PlykRoot, WorkspaceSvg } from '#plyk';
import { at_rest, open_page } from './browser.ts';

declare const Plyk: typeof PlykRoot;
declare const workspace: WorkspaceSvg;

export const MOVE =
  '<block type="self_go_forward" id="move" x="400" y="300"><value name="steps">' +
  '<shadow type="math_number" id="ten"><field name="NUM">10</field></shadow></value></block>';
export const LOOP = '<block type="repeat_forever" id="loop" x="100" y="60"/>';
export const SCORE = '<block type="variables_get" id="score" x="400" y="100"/>';

/** Opens the engine's page with some blocks on an otherwise empty workspace. */
export async function open_workspace(...blocks: string[]) {
  const opened = await open_page('packages/plyk/dev/');
  await opened.page.evaluate(
    (text) => {
      workspace.clear();
      Plyk.xml.dom_to_workspace(Plyk.xml.text_to_dom(text), workspace);
      workspace.clear_undo();
    },
    `<xml>${blocks.join('')}</xml>`,
  );
  await at_rest(opened.page);
  return opened;
}

export const read = (page: Page) => page.evaluate(() => Plyk.json.workspace_to_json(workspace));

/** A point of the page, seen from a block's corner. What is new there is drawn at once, so that a press meets it. */
export const near = (page: Page, id: string, x: number, y: number) =>
  page.evaluate(
    ([block_id, dx, dy]) => {
      workspace.draw();
      const block = workspace.get_block_by_id(block_id);
      const [left, top] = block?.get_location() ?? [0, 0];
      return workspace.to_page([left + dx, top + dy]);
    },
    [id, x, y] as const,
  );

export async function lift(page: Page, id: string) {
  const [x, y] = await near(page, id, 5, 20);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 20, y + 20);
}

export async function drag(page: Page, id: string, [x, y]: [number, number]) {
  await lift(page, id);
  await page.mouse.move(x, y, { steps: 4 });
  await page.mouse.up();
}
