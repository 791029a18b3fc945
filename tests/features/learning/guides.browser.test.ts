import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { type GuideProject, guide_v2_projects } from '#features/learning/guides/guide_projects.ts';
import type { Plyk } from '#plyk';
import { find_snap } from '../../../tools/learning/guides/find_snap.ts';
import { at_rest, open_page, speak_english } from '../../support/browser.ts';
import { button, editor_is_ready } from '../../support/editor.ts';

declare const Blockly: typeof Plyk;

type Point = { x: number; y: number };

async function drag(page: Page, from: Point, to: Point) {
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  await page.mouse.move(to.x, to.y, { steps: 5 });
  await page.mouse.up();
}

/** Where the loose stack lies, once it and the bubble stay where they are. */
async function find_stack(page: Page, guide: GuideProject) {
  await at_rest(page);
  return find_snap(page, guide);
}

const wait_for_step = (page: Page, { steps }: GuideProject, index: number) =>
  page.getByText(steps[index]?.tips ?? '').waitFor();

const count_blocks = (page: Page) => page.evaluate(() => Blockly.mainWorkspace?.get_all_blocks().length);

/** Where the scripts lie in the workspace, however far a slow drag along its edge has scrolled it. */
const read_places = (page: Page) =>
  page.evaluate(() =>
    Object.fromEntries(Blockly.mainWorkspace?.get_top_blocks().map((one) => [one.id, one.get_location()]) ?? []),
  );

test('a guide is finished with the mouse, whatever goes wrong on the way', async () => {
  const guide = guide_v2_projects.get('2') as GuideProject;
  await using opened = await open_page('?guide_id=2', {
    prepare: speak_english,
    viewport: { width: 1440, height: 900 },
  });
  const { page } = opened;
  await editor_is_ready(page);

  await button(page, '开始创作').click();
  await page.locator('.style-item').nth(1).click();
  // Another actor, whose blocks are not those of the next step.
  await button(page, '飞船').click();
  // What would lead away from the guide's first actor.
  expect(await button(page, 'Add Scene').isDisabled()).toBe(true);
  await button(page, '飞船').dragTo(button(page, '子弹'), { targetPosition: { x: 5, y: 5 }, steps: 5 });
  const dataTransfer = await page.evaluateHandle(() => {
    const dragged = new DataTransfer();
    dragged.items.add(new File([], 'cat.png'));
    return dragged;
  });
  await page.dispatchEvent('#content_stage', 'dragenter', { dataTransfer });
  await at_rest(page);
  expect(await page.locator('.drop-shadow').count()).toBe(0);
  await page.setViewportSize({ width: 1024, height: 768 });
  await button(page, '我选好了').click();
  await page.setViewportSize({ width: 1440, height: 900 });
  await wait_for_step(page, guide, 2);

  // What is thrown away comes back.
  const count = await count_blocks(page);
  const places = await read_places(page);
  await drag(page, (await find_stack(page, guide)).from, { x: 650, y: 400 });
  await expect.poll(() => count_blocks(page)).toBe(count);
  // So does what is dropped on the clip, or beside the highlight.
  const { x = 0, y = 0 } = (await page.locator('.guide-bubble video').boundingBox()) ?? {};
  for (const to of [
    { x: x + 40, y: y + 40 },
    // Nearer the edge a slow drag would scroll the stack away.
    { x: 1390, y: 300 },
  ]) {
    await drag(page, (await find_stack(page, guide)).from, to);
    await expect.poll(() => read_places(page)).toEqual(places);
  }

  // The stack in two parts: its upper block alone does not pass.
  const { from, to } = await find_stack(page, guide);
  await drag(page, { x: from.x, y: from.y + 36 }, { x: from.x + 60, y: from.y + 200 });
  await drag(page, from, to);
  const rest = await find_stack(page, guide);
  expect(await page.locator('.guide-stepper [aria-current=step]').textContent()).toBe('2');
  await drag(page, rest.from, rest.to);
  await wait_for_step(page, guide, 3);

  await page.clock.install();
  await button(page, 'Start').click();
  await page.locator('#curtain-wrap').waitFor({ state: 'detached' });
  // The reminder to save comes when there is a button to press.
  await button(page, 'Fullscreen').click();
  await page.clock.fastForward(16_000);
  await at_rest(page);
  const reminder = page.locator('.save-tip');
  expect(await reminder.count()).toBe(0);
  await page.locator('.leave-full-screen').click();
  await reminder.waitFor();
  await button(page, 'Stop').click();
  expect(opened.problems).toEqual([]);
});
