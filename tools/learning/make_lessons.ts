/**
 * Builds the projects of the tutorial and the courses, and films their videos: `make_lessons.ts [folder [name…]]`.
 * It needs ffmpeg.
 */
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import type { Plyk } from '#plyk';
import type { Box } from '../film/film.ts';
import { write_works } from './builder/write_works.ts';
import { start_studio } from './editor.ts';
import { film_work } from './film_work.ts';
import { growing_dog } from './lessons/growing_dog.ts';
import { rainbow_sun } from './lessons/rainbow_sun.ts';
import { star_ship } from './lessons/star_ship.ts';
import { Teacher } from './lessons/teacher.ts';
import { tutorial } from './lessons/tutorial.ts';
import { LANGUAGES } from './source/work.ts';

declare const Blockly: typeof Plyk;

/** By their paths in the folder. */
const LESSONS = {
  'tutorial/tutorial_lesson': tutorial,
  'courses/growing_dog': growing_dog,
  'courses/star_ship': star_ship,
  'courses/rainbow_sun': rainbow_sun,
};
const WINDOW = { width: 1200, height: 720 };
const VIDEO_WIDTH = 1080;

const [folder = 'resources/offline/tavlon', ...names] = process.argv.slice(2);
const lessons = Object.entries(LESSONS).filter(([path]) => names.length === 0 || names.some((n) => path.endsWith(n)));

/** A course's card shows the middle of its stage: still, and while the program runs. */
function cut_card_images(path: string, stage: Box, started_at: number) {
  const side = stage.width - 16;
  const crop = [side, side, stage.x + 8, stage.y + (stage.height - side) / 2].map(
    (n) => (n * VIDEO_WIDTH) / WINDOW.width,
  );
  const cut = (from: number, options: string, file: string) =>
    execFileSync('ffmpeg', [...`-y -v error -ss ${from} -i`.split(' '), `${path}_en.mp4`, ...options.split(' '), file]);
  cut(started_at + 3, `-frames:v 1 -vf crop=${crop.join(':')} -quality 90`, `${path}.webp`);
  cut(started_at, `-t 4 -vf crop=${crop.join(':')},fps=10 -c:v libwebp_anim -loop 0`, `${path}_moving.webp`);
}

await using studio = await start_studio();
const project_file = (path: string, language: string) => `${folder}/${path}_${language}.tpx4`;
await write_works(
  studio,
  lessons.flatMap(([path, { work }]) =>
    LANGUAGES.map((language) => ({ work, language, file: project_file(path, language) })),
  ),
);
for (const [path, { teach, scale = 1 }] of lessons) {
  for (const language of ['en', 'zh'] as const) {
    const project = JSON.parse(readFileSync(project_file(path, language), 'utf8'));
    const film = await film_work(studio, project, language, WINDOW);
    await using _page = film.page;
    await film.page.evaluate((wanted) => Blockly.mainWorkspace?.set_scale(wanted), scale);
    const teacher = new Teacher(film, language);
    await teach(teacher);
    film.save(`${folder}/${path}_${language}.mp4`, VIDEO_WIDTH);
    if (language === 'en' && teach !== tutorial.teach) {
      cut_card_images(`${folder}/${path}`, await teacher.stage(), teacher.started_at);
    }
  }
}
