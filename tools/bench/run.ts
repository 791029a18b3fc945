// How quick programs are in the editor: the press on start, and frames full of moving clones.
import { chromium, type Page } from 'playwright-core';
import { program_project } from '#runtime/testing/program_project.ts';
import { block, forever, repeat, type TestBlock, warp } from '#vorn/testing';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { open_program } from './open_program.ts';
import { tell, typical } from './report.ts';
import { time_frames } from './time_frames.ts';

const STARTS = 9;
const FRAMES = 60;

const start = block('start_on_click');
const step = block('self_go_forward', { steps: 3 });
const CLONED = 'aaaaaaaa-0000-4000-8000-000000000001';
const OTHER = 'aaaaaaaa-0000-4000-8000-000000000002';

/** 50 actors with 20 steps each; every step has a number in it. */
const many_blocks = program_project({
  Scene: Object.fromEntries(Array.from({ length: 50 }, (_, i) => [`Actor ${i}`, [[start, ...Array(20).fill(step)]]])),
});

/** 300 clones walk in all directions; `more` is what else each of them does in every frame. */
const walking_clones = (...more: TestBlock[]) => {
  const turn = block('self_face_to', { sprite: '__random' });
  const walk = forever(step, block('self_bounce_off_edge'), ...more);
  const scripts = [
    [start, warp(repeat(300, block('mirror', { sprite: '__self' })))],
    [block('start_as_a_mirror', { DO: [turn, walk] })],
  ];
  return program_project({ Scene: { [CLONED]: scripts, [OTHER]: [] } });
};
const touch = block('controls_if', { IF0: block('bump', { sprite1: '__self', sprite2: OTHER }), DO0: [step] });

/** Presses start or stop, and gives how long the page is busy with it. */
const press = (page: Page) =>
  page.evaluate(() => {
    const button = document.querySelector<HTMLButtonElement>('.start-button button');
    const begin = performance.now();
    button?.click();
    return performance.now() - begin;
  });

async function open(project: string) {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await page.addInitScript(time_frames);
  await open_program(page, services.url, project);
  return page;
}

async function time_start(page: Page) {
  const times: number[] = [];
  for (let i = 0; i < STARTS; i++) {
    times.push(await press(page));
    await press(page);
  }
  // A child waits longest for the first start.
  return { first: times[0] ?? Number.NaN, later: typical(times) };
}

async function time_frame(page: Page) {
  await press(page);
  await page.waitForFunction((frames) => window.frame_times.length > frames, 2 * FRAMES, { timeout: 120_000 });
  return typical((await page.evaluate(() => window.frame_times)).slice(FRAMES, 2 * FRAMES));
}

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const { first, later } = await time_start(await open(many_blocks));
  const moving = await time_frame(await open(walking_clones()));
  const touching = await time_frame(await open(walking_clones(touch)));
  tell('run', 'first start of 50 actors with 2,000 blocks', first);
  tell('run', 'each start after it', later);
  tell('run', 'frame with 300 moving clones', moving);
  tell('run', 'frame with 300 clones that look for a touch', touching);
} finally {
  await browser.close();
}
