// How quick the block engine is: loading and drawing scripts, undrawn blocks for searches, frames of drags and scrolls.
import { chromium, type Page } from 'playwright-core';
import { start_services } from '../../services/server.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';

type Figure = { what: string; value: number; bar: number; unit: string };

const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

const measure_load = (page: Page, count: number) => page.evaluate((wanted) => window.plyk_bench.load(wanted), count);

const measure_frames = (page: Page, count: number, what: 'drag' | 'scroll') =>
  page.evaluate(([wanted, kind]) => window.plyk_bench.frames(wanted, kind), [count, what] as const);

async function run(page: Page): Promise<Figure[]> {
  const figures: Figure[] = [];
  const add = (what: string, value: number, bar: number, unit = 'ms') => figures.push({ what, value, bar, unit });
  // The first rounds measure the browser's compiler, not the engine.
  await measure_load(page, 1000);
  const [small, large] = [await measure_load(page, 1000), await measure_load(page, 3000)];
  add('load and draw 1,000 records', small, 200);
  add('load and draw 3,000 records', large, 600);
  add('3,000 records against 1,000', large / small, 3.3, 'times');
  const scratch: number[] = [];
  for (let round = 0; round < 41; round += 1) {
    scratch.push(await page.evaluate(() => window.plyk_bench.scratch(200)));
  }
  add('200 undrawn blocks', median(scratch), 4);
  for (const what of ['drag', 'scroll'] as const) {
    const few = await measure_frames(page, 100, what);
    const many = await measure_frames(page, 5000, what);
    add(`${what}: 95 % of frames, 5,000 blocks`, many, 33.4);
    add(`${what}: 5,000 blocks against 100`, many / few, 1.5, 'times');
  }
  return figures;
}

await build_all();
await using services = await start_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await page.goto(`${services.url}/packages/plyk/dev/`);
  await page.waitForFunction(() => window.plyk_bench !== undefined);
  for (const { what, value, bar, unit } of await run(page)) {
    const is_met = value <= bar;
    console.log(
      `${is_met ? 'ok    ' : 'SLOW  '}${what.padEnd(42)}${value.toFixed(1).padStart(8)} ${unit} (at most ${bar})`,
    );
    if (!is_met) process.exitCode = 1;
  }
} finally {
  await browser.close();
}
