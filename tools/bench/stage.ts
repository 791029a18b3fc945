// How quick the stage is: hundreds of moving actors or monitors, many starts and stops, a list that grows.

import { chromium, type Page } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { heap_size } from '../heap_size.ts';
import { median, tell } from './report.ts';

const RUNS = 50;
/** By then everything has been loaded and compiled. */
const SETTLED_AFTER = 5;

async function run(page: Page) {
  await page.evaluate(() => window.stage_bench.fill_stage());
  await page.evaluate(() => window.stage_bench.moving()); // the first round measures the browser's compiler
  const { actors_ms, bare_ms } = await page.evaluate(() => window.stage_bench.moving());

  const { single_ms, double_ms } = await page.evaluate(() => window.stage_bench.dense());

  const stops: number[] = [];
  let settled = 0;
  for (let i = 1; i <= RUNS; i++) {
    stops.push(await page.evaluate(() => window.stage_bench.restart()));
    if (i === SETTLED_AFTER) settled = await heap_size(page);
  }
  const grown = (await heap_size(page)) - settled;

  const short = await page.evaluate(() => window.stage_bench.growing_list(100));
  const long = await page.evaluate(() => window.stage_bench.growing_list(100_000));
  const small_view = await page.evaluate(() => window.stage_bench.small_view());

  // The renderer remembers the sizes of 1,000 texts, and measures more of them twice: both numbers are beyond that.
  const monitors: Record<600 | 1200, number[]> = { 600: [], 1200: [] };
  for (let i = 0; i < 7; i++) {
    for (const count of [600, 1200] as const) {
      monitors[count].push(await page.evaluate((count) => window.stage_bench.monitors(count), count));
    }
  }

  tell('stage', 'script of a frame with 300 moving actors', actors_ms);
  tell('stage', 'the same against 300 bare sprites', actors_ms / bare_ms);
  tell('stage', 'the same at density 2 against density 1', double_ms / single_ms);
  tell('stage', 'drawn by software: a small view against a full one', small_view);
  tell('stage', '1,200 monitors beyond the edge against 600', Math.min(...monitors[1200]) / Math.min(...monitors[600]));
  tell('stage', 'stop and rebuild', median(stops));
  tell('stage', 'heap growth', grown, `run ${SETTLED_AFTER} to ${RUNS}`);
  tell('stage', 'a growing list of 100,000 over one of 100', long - short);
}

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1100, height: 960 } });
  await page.goto(`${services.url}/dev/stage/`);
  await page.waitForFunction(() => document.title === 'Stage: ready');
  await run(page);
} finally {
  await browser.close();
}
