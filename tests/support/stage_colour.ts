import type { Page } from 'playwright-core';
import UPNG from 'upng-js';
import type { Point } from '#document/project_document.ts';
import { page_point } from './program.ts';

/** What the user sees at a place of the stage. */
export const stage_colour = async (page: Page, point: Point) => page_colour(page, await page_point(page, point));

/** Each channel is rounded to 0, 8 or f: "#0f0" is green. */
export async function page_colour(page: Page, point: Point) {
  const file = await page.screenshot({ clip: { ...point, width: 1, height: 1 } });
  const [pixel] = UPNG.toRGBA8(UPNG.decode(new Uint8Array(file).buffer));
  return `#${[...new Uint8Array(pixel as ArrayBuffer, 0, 3)].map((value) => '08f'[Math.round(value / 127.5)]).join('')}`;
}
