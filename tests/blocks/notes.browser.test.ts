import { expect, test } from 'vitest';
import { open_editor } from '../support/editor.ts';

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
