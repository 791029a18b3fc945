import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { text } from '#vorn/testing';
import { at_rest } from '../support/browser.ts';
import { button, open_editor, save_to_local } from '../support/editor.ts';
import { open_project } from '../support/program.ts';

/** Where each script and note lies, by its text, from the corner of the workspace. */
async function read_places(page: Page) {
  const { actors } = (await save_to_local(page)).theatre;
  const { blocks = {}, comments = {} } = actors.hero?.block_data_json ?? {};
  const scripts = Object.values(blocks).filter(({ parent_id }) => parent_id === null);
  return {
    scripts: scripts.map(({ location }) => location),
    notes: Object.values(comments).map(({ text: words, location }) => [words, ...location]),
  };
}

test('notes go with the script that they explain: in the hand, by Clean Up and to the clipboard', async () => {
  const project = JSON.parse(
    program_project({ scene: { hero: [[note_out(text('first'))], [note_out(text('second'))]], other: [] } }),
  );
  const scripts = project.theatre.actors.hero.block_data_json;
  const [first, second] = Object.values<{ parent_id: string | null; location: number[] }>(scripts.blocks).filter(
    ({ parent_id }) => parent_id === null,
  );
  if (!first || !second) throw new Error('There are no scripts.');
  [first.location, second.location] = [
    [100, 200],
    [500, 200],
  ];
  scripts.comments = {
    a: { id: 'a', text: 'of the first', location: [100, 60] },
    b: { id: 'b', text: 'of the second', location: [500, 60] },
  };
  await using opened = await open_project(JSON.stringify(project));
  const { page } = opened;
  await page.locator('.entity', { hasText: 'hero' }).click();
  const script = page.locator('.blocklyBlockCanvas > .blocklyBlock', { hasText: 'first' });
  const grip = { x: 8, y: 14 };
  await at_rest(page);

  await script.hover({ position: grip });
  const at = await script.boundingBox();
  if (!at) throw new Error('The script is not seen.');
  await page.mouse.down();
  await page.mouse.move(at.x + grip.x + 30, at.y + grip.y + 200, { steps: 5 });
  await page.mouse.up();
  const moved = await read_places(page);
  const [[x = 0, y = 0] = []] = moved.scripts;
  expect(y).toBeGreaterThan(300);
  expect(moved.notes).toEqual([
    ['of the first', x, y - 140],
    ['of the second', 500, 60],
  ]);
  await page.keyboard.press('ControlOrMeta+z');
  expect((await read_places(page)).notes).toContainEqual(['of the first', 100, 60]);

  await button(page, 'Clean Up').click();
  const clean = await read_places(page);
  expect(clean.notes.map(([, left, top]) => [left, top])).toEqual([
    [100, 50],
    [100, expect.any(Number)],
  ]);
  const [, below] = clean.scripts[1] ?? [];
  expect(clean.notes[1]).toEqual(['of the second', 100, Number(below) - 140]);

  await at_rest(page);
  await script.click({ position: grip });
  await page.keyboard.press('ControlOrMeta+x');
  await page.locator('.entity', { hasText: 'other' }).click();
  await page.mouse.move(1000, 500);
  await page.keyboard.press('ControlOrMeta+v');
  await page.locator('.blocklyNote', { hasText: 'of the first' }).waitFor();
  expect((await read_places(page)).notes.map(([words]) => words)).toEqual(['of the second']);
});

test('a new note in the corner leaves the tools there free', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const tools = (await page.locator('#redo_undo_wrap').boundingBox()) as DOMRect;
  await page.mouse.click(tools.x - 40, tools.y, { button: 'right' });
  await page.getByText('Add Global Comment').click();
  const note = (await page.locator('.blocklyNoteInput').boundingBox()) as DOMRect;
  expect(note.y + note.height).toBeLessThan(tools.y);
  expect(note.x + note.width).toBeGreaterThan(tools.x);
});
