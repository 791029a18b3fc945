import type { Page } from 'playwright-core';
import type { BlockSvg, Plyk } from '#plyk';
import { at_rest } from './browser.ts';

declare const Blockly: typeof Plyk;

/** Where a block is held, from its top left corner. */
const GRIP = { x: 26, y: 14 };
/** From the corner of a loop to the corner of its first block. */
const MOUTH = { x: 16, y: 38 };
const FREE_PLACE = { x: 1000, y: 200 };

/** The first block of a type in the flyout or among the scripts, once it is there. */
async function find_block(page: Page, type: string, is_offered = false) {
  const found = await page.waitForFunction(
    ([wanted, in_flyout]) => {
      const main = Blockly.mainWorkspace;
      const blocks = (in_flyout ? main?.get_toolbox()?.flyout.workspace : main)?.get_all_blocks() ?? [];
      const block = blocks.find((one) => one.type === wanted) as BlockSvg | undefined;
      if (!block) return undefined;
      const [x, y] = block.get_page_position();
      return { x, y, height: block.height * block.workspace.get_scale(), parent: block.parent_block?.type };
    },
    [type, is_offered] as const,
  );
  return (await found.jsonValue()) as { x: number; y: number; height: number; parent?: string };
}

type Place = { below: string } | { inside: string };

async function corner_at(page: Page, place?: Place) {
  if (!place) return FREE_PLACE;
  const { x, y, height } = await find_block(page, 'below' in place ? place.below : place.inside);
  return 'below' in place ? { x, y: y + height } : { x: x + MOUTH.x, y: y + MOUTH.y };
}

/** Drags a block out of the open category: to a free place, or until it snaps to the block of that type. */
export async function drag_block(page: Page, type: string, place?: Place) {
  await find_block(page, type, true);
  await at_rest(page);
  const from = await find_block(page, type, true);
  await page.mouse.move(from.x + GRIP.x, from.y + GRIP.y);
  await page.mouse.down();
  // The flyout makes way once the block has left it.
  await page.mouse.move(1200, 750, { steps: 2 });
  await at_rest(page);
  const to = await corner_at(page, place);
  await page.mouse.move(to.x + GRIP.x, to.y + GRIP.y, { steps: 2 });
  await page.mouse.up();
  const { parent } = await find_block(page, type);
  if (parent !== Object.values(place ?? {})[0]) throw new Error(`${type} has snapped to ${parent}.`);
}
