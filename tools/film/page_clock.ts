import type { Page } from 'playwright-core';
import type { Clock } from './film.ts';

const FPS = 20;

/** Before the page loads. Its time goes on as usual until `stop_page_clock`. */
export const prepare_page_clock = (page: Page) => page.clock.install();

/** From now on the page's timers and animation frames, and so a running program, go on only while it is filmed. */
export async function stop_page_clock(page: Page): Promise<Clock> {
  // The moment must not have passed when the page hears of it.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 5000);
  return { fps: FPS, advance_to: () => page.clock.runFor(1000 / FPS) };
}
