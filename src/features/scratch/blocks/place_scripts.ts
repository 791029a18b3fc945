import type { Point } from '#document/project_document.ts';
import { rows_of, type Written } from './block_xml.ts';

export type Script = Point & { stack: Written[] };

/** Enough for a line with several reporters inside each other. */
const ROW_HEIGHT = 48;
/** Loading puts the timer's script at a fixed place, left of this. */
const BESIDE_TIMER_SCRIPT = 260;

export const height_of = (stack: Written[]) => ROW_HEIGHT * (rows_of(stack) + 1);

/** Keeps the author's arrangement. What was set aside stands in a column below it, where it covers nothing. */
export function place_scripts(scripts: Script[], aside: Written[][], has_timer_script = false): Script[] {
  const left = Math.min(...scripts.map(({ x }) => x));
  const shift = has_timer_script ? Math.max(BESIDE_TIMER_SCRIPT - left, 0) : 0;
  const placed = scripts.map((script) => ({ ...script, x: script.x + shift }));
  let y = Math.max(...scripts.map((script) => script.y + height_of(script.stack)));
  for (const stack of aside) {
    placed.push({ stack, x: left + shift, y });
    y += height_of(stack);
  }
  return placed;
}
