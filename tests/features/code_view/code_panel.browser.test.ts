import { expect, test } from 'vitest';
import type { BlockRecord } from '#plyk';
import { program_project } from '#runtime/testing/program_project.ts';
import { block } from '#vorn/testing';
import { button } from '../../support/editor.ts';
import { open_project } from '../../support/program.ts';

/** Changes are followed only in records with such ids. */
const BEN = crypto.randomUUID();

test('the code panel follows edits by anyone, renames and the selected actor, and can be resized and closed', async () => {
  const anna = [[block('on_keydown', { key_event_type: 'down', key: '65', DO: [block('self_pen_down', {}, 'pen')] })]];
  const ben = [[block('self_face_to', { sprite: BEN })]];
  const project = JSON.parse(program_project({ scene: { anna, [BEN]: ben } }));
  project.theatre.actors[BEN].name = 'ben';
  // Where the panel will be.
  for (const block of Object.values<BlockRecord>(project.theatre.actors[BEN].block_data_json.blocks)) {
    block.location = [420, 100];
  }
  await using opened = await open_project(JSON.stringify(project));
  const { page, problems } = opened;
  const code = () => page.locator('.code-panel .code-text-plain').textContent();
  for (const id of [BEN, 'anna']) {
    await page.locator(`.entity[data-entity-id="${id}"]`).click();
    await page.locator(`.entity-selected[data-entity-id="${id}"]`).waitFor();
  }
  await button(page, 'Help').click();
  await page.getByRole('menuitem', { name: 'Tool' }).hover();
  await page.getByRole('menuitem', { name: 'Code Convert' }).click();
  await button(page, 'Enable').click();
  await expect.poll(code).toBe('def when_press_key(keycode):\n  if keycode == 65:\n      Velmora.start_drawing()\n');

  await page.locator('[data-id=pen]').click({ button: 'right' });
  await page.locator('.blocklyMenuItem', { hasText: 'Delete' }).click();
  await expect.poll(code).toBe('def when_press_key(keycode):\n  if keycode == 65:\n      pass\n');
  await page.locator(`.entity[data-entity-id="${BEN}"]`).click();
  await expect.poll(code).toBe("Velmora.face_to('ben')\n");
  const sides_of = async (selector: string) => {
    const { x = 0, width = 0 } = (await page.locator(selector).first().boundingBox()) ?? {};
    return { left: x, right: x + width };
  };
  const panel_start = (await sides_of('.code-panel')).left;
  expect((await sides_of('.block-workspace .blocklyBlockCanvas .blocklyBlock')).right).toBeLessThan(panel_start);
  const name = page.locator('#content_stage input[value=ben]');
  await name.fill('Bert');
  await page.keyboard.press('Enter');
  await expect.poll(code).toBe("Velmora.face_to('Bert')\n");
  const theirs = { r: true, i: project.theatre.actors.anna.block_data_json };
  await page.evaluate(
    ([id, change]) => ot_adapter.applyOpFromServer([['theatre', 'actors', id, 'block_data_json', change]]),
    [BEN, theirs] as const,
  );
  await expect.poll(code).toBe('def when_press_key(keycode):\n  if keycode == 65:\n      Velmora.start_drawing()\n');

  await page.getByRole('separator', { name: 'Width of the code panel' }).hover();
  await page.mouse.down();
  await page.mouse.move(880, 400, { steps: 3 });
  await page.mouse.up();
  await expect.poll(async () => (await page.locator('.code-panel').boundingBox())?.width).toBe(560);
  await page.setViewportSize({ width: 800, height: 600 });
  await expect.poll(async () => (await sides_of('.code-panel-close')).right).toBeLessThan(800);
  await page.locator('.code-panel-close').click();
  await page.locator('.code-panel').waitFor({ state: 'detached' });
  expect(problems).toEqual([]);
});
