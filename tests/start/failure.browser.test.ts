import { text as read_text } from 'node:stream/consumers';
import { expect, test } from 'vitest';
import { button, open_editor } from '../support/editor.ts';

declare const ot_adapter: typeof import('#document/store/project_doc_store.ts')['project_doc_adapter'];

test('an editor that cannot be drawn any more still gives the project away', async () => {
  await using editor = await open_editor();
  const { page } = editor;
  await page.getByRole('textbox', { name: 'Project Name' }).fill('Rescued');
  await page.keyboard.press('Enter');
  await page.waitForFunction(() => 'ot_adapter' in window);
  await page.evaluate(() => {
    const [id = ''] = Object.keys(ot_adapter.getDoc()?.theatre.actors ?? {});
    ot_adapter.applyOpFromIDE([['theatre', 'actors', id, 'name', { r: true, i: { not: 'a text' } }]]);
  });
  const [file] = await Promise.all([page.waitForEvent('download'), button(page, 'Save to local').click()]);
  const project = JSON.parse(await read_text(await file.createReadStream()));
  expect(project.project_name).toBe('Rescued');
  expect(Object.values(project.theatre.actors)).toHaveLength(1);
});
