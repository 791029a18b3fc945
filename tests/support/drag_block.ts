import type { Page } from 'playwright-core';
import {
  GRIP,
  type MeasuredBlock,
  measure_block,
  parent_of,
  type Snap,
  snapped_corner,
} from '../../tools/block_places.ts';
import { at_rest } from './browser.ts';

const FREE_PLACE = { x: 1000, y: 200 };

/** A block of the flyout or of the scripts, once it is there. */
async function find_block(page: Page, type: string, is_offered = false) {
  const found = await page.waitForFunction(measure_block, [type, is_offered] as const);
  return (await found.jsonValue()) as MeasuredBlock;
}

/** Drags a block out of the open category: to a free place, or until it snaps to the block of that type. */
export async function drag_block(page: Page, type: string, snap?: Snap) {
  await find_block(page, type, true);
  await at_rest(page);
  const from = await find_block(page, type, true);
  await page.mouse.move(from.x + GRIP.x, from.y + GRIP.y);
  await page.mouse.down();
  // The flyout makes way once the block has left it.
  await page.mouse.move(1200, 750, { steps: 2 });
  await at_rest(page);
  const to = snap ? snapped_corner(snap, await find_block(page, parent_of(snap))) : FREE_PLACE;
  await page.mouse.move(to.x + GRIP.x, to.y + GRIP.y, { steps: 2 });
  await page.mouse.up();
  const { parent } = await find_block(page, type);
  if (parent !== (snap && parent_of(snap))) throw new Error(`${type} has snapped to ${parent}.`);
}
