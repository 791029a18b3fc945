/** Films the three steps of a guide, in its own project. */
import type { GuideProject } from '#features/learning/guides/guide_projects.ts';
import type { Film } from '../../film/film.ts';
import type { Studio } from '../editor.ts';
import { film_work } from '../film_work.ts';
import { find_snap } from './find_snap.ts';

const WINDOW = { width: 1280, height: 640 };
/** Each is 3:2, with its caption above what it shows. */
const STAGE = { x: 0, y: 44, width: 756, height: 504 };
const BLOCKS = { x: 640, y: 84, width: 570, height: 380 };
const CLIP_WIDTH = 570;

async function choose_style(film: Film) {
  await film.caption('点击一个你喜欢的造型');
  for (const index of [2, 1]) {
    await film.press(film.page.locator('.style-item').nth(index));
    await film.hold(0.7);
  }
}

async function snap_block(film: Film, guide: GuideProject) {
  const { from, to } = await find_snap(film.page, guide);
  await film.caption('按住积木，拖过去拼好');
  await film.hold(0.6);
  await film.drag(from, to);
  await film.hold(1.4);
}

async function run_work(film: Film) {
  await film.caption('点击“开始”，玩一玩');
  await film.press(film.page.getByRole('button', { name: '开始', exact: true }));
  const { x, y } = await film.middle_of(film.page.locator('#theater-panel canvas').first());
  await film.glide({ x: x - 70, y }, 0.6);
  await film.glide({ x: x + 70, y }, 1.2);
  await film.page.mouse.down();
  await film.glide({ x: x - 40, y: y + 40 }, 1.2);
  await film.page.mouse.up();
  await film.wait(0.6);
}

export async function film_guide(studio: Studio, project: object, guide: GuideProject, folder: string) {
  const [style_file = '', snap_file = '', run_file = ''] = guide.steps.flatMap(({ video_url }) =>
    video_url ? folder + video_url : [],
  );
  const film = await film_work(studio, project, 'zh', WINDOW, STAGE);
  await using page = film.page;
  // Music keeps the film's time.
  await page.evaluate(() =>
    Object.defineProperty(AudioContext.prototype, 'currentTime', { get: () => performance.now() / 1000 }),
  );

  const styles = page.locator('.entity-selected .entity-unfold');
  await styles.click();
  // They slide in.
  await page.locator('.style-item').nth(2).click({ trial: true });
  await choose_style(film);
  film.save(style_file, CLIP_WIDTH);

  await styles.click();
  film.cut_to(BLOCKS);
  await snap_block(film, guide);
  film.save(snap_file, CLIP_WIDTH);

  film.cut_to(STAGE);
  await run_work(film);
  film.save(run_file, CLIP_WIDTH);
}
