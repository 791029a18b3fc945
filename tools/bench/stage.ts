// How quick the stage is: hundreds of moving actors, many starts and stops, a list that grows.

import { chromium, type Page } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { heap_size } from '../heap_size.ts';
import { median } from './report.ts';

const RUNS = 50;
/** By then everything has been loaded and compiled. */
const SETTLED_AFTER = 5;

type Figure = { what: string; value: number; bar: number; unit?: string };

async function run(page: Page): Promise<Figure[]> {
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
  return [
    { what: 'script of a frame with 300 moving actors', value: actors_ms, bar: 4 },
    { what: 'the same against 300 bare sprites', value: actors_ms / bare_ms, bar: 2, unit: 'times' },
    { what: 'the same at density 2 over density 1', value: double_ms / single_ms, bar: 1.2, unit: 'times' },
    { what: 'stop and rebuild', value: median(stops), bar: 300 },
    { what: `heap of run ${RUNS} over run ${SETTLED_AFTER}`, value: grown, bar: 20, unit: 'MB' },
    { what: 'a growing list of 100,000 over one of 100', value: long - short, bar: 0.5 },
  ];
}

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1100, height: 960 } });
  await page.goto(`${services.url}/dev/stage/`);
  await page.waitForFunction(() => document.title === 'Stage: ready');
  for (const { what, value, bar, unit = 'ms' } of await run(page)) {
    const is_met = value <= bar;
    console.log(
      `${is_met ? 'ok    ' : 'SLOW  '}${what.padEnd(44)}${value.toFixed(2).padStart(8)} ${unit} (at most ${bar})`,
    );
    if (!is_met) process.exitCode = 1;
  }
} finally {
  await browser.close();
}
