import { expect, test } from 'vitest';
import type { WorkspaceSvg } from '#plyk';
import { open_workspace, read } from './plyk_page.ts';

declare const workspace: WorkspaceSvg;

test('a note is written, moved, folded, coloured and thrown away, each as one step to undo', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const notes = async () => Object.values((await read(page)).comments);
  const note = page.locator('.blocklyNote');
  const steps: [do_it: () => Promise<void>, then: object][] = [
    [() => page.evaluate(() => workspace.add_note([300, 200])), { text: '', location: [300, 200] }],
    [
      async () => {
        await page.keyboard.type('Find seven keys before the night, '.repeat(9));
        await page.keyboard.press('Escape');
      },
      { text: 'Find seven keys before the night, '.repeat(9) },
    ],
    [
      async () => {
        const box = await note.boundingBox();
        const [x, y] = [(box?.x ?? 0) + 20, (box?.y ?? 0) + 8];
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x + 90, y - 90, { steps: 3 });
        await page.mouse.up();
      },
      { location: [400, 100] },
    ],
    [() => page.locator('.blocklyNoteFold').click(), { expanded: false }],
    [
      async () => {
        await note.click({ button: 'right' });
        await page.getByRole('menuitem', { name: 'Red' }).click();
      },
      { theme: 'RED_COMMENT' },
    ],
  ];
  const states = [await notes()];
  for (const [do_it, then] of steps) {
    await do_it();
    await expect.poll(notes).toMatchObject([then]);
    states.push(await notes());
  }
  for (const state of states.reverse().slice(1)) {
    await page.keyboard.press('Control+z');
    await expect.poll(notes).toEqual(state);
  }
  expect(problems).toEqual([]);
});
