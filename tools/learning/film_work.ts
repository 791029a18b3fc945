import { type Box, Film } from '../film/film.ts';
import { prepare_page_clock, stop_page_clock } from '../film/page_clock.ts';
import type { Studio } from './editor.ts';

type Size = { width: number; height: number };

/** Opens a project in a window of that size and films `area` of it, or all. The caller closes `film.page`. */
export async function film_work(studio: Studio, project: object, language: string, window: Size, area?: Box) {
  const page = await studio.open(project, language, async (fresh) => {
    await fresh.setViewportSize(window);
    await prepare_page_clock(fresh);
  });
  await page.waitForLoadState('networkidle');
  return new Film(page, area ?? { x: 0, y: 0, ...window }, await stop_page_clock(page));
}
