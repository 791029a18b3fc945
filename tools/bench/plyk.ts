// How quick the block engine is: loading and drawing scripts, undrawn blocks for searches, frames of drags and scrolls.

import { chromium, type Page } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { median, tell } from './report.ts';

const ROUNDS = 5;

const measure_load = (page: Page, count: number) => page.evaluate((wanted) => window.plyk_bench.load(wanted), count);

async function repeat(measure: () => Promise<number>) {
  const values: number[] = [];
  while (values.length < ROUNDS) values.push(await measure());
  return values;
}

/** `time`: what 95 % of the frames keep. `work`: what the page itself does in a frame, in time of the processor. */
async function measure_frames(page: Page, count: number, what: 'drag' | 'scroll') {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const read_work = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN) * 1000;
  };
  await page.evaluate(([wanted, kind]) => window.plyk_bench.begin_frames(wanted, kind), [count, what] as const);
  const before = await read_work();
  const times = await page.evaluate((kind) => window.plyk_bench.frames(kind), what);
  const work = ((await read_work()) - before) / times.length;
  await session.detach();
  return { time: times.toSorted((a, b) => a - b)[Math.floor(times.length * 0.95)] ?? Number.NaN, work };
}

async function run(page: Page) {
  // The first round measures the browser's compiler, not the engine.
  await measure_load(page, 1000);
  const small = median(await repeat(() => measure_load(page, 1000)));
  const large = median(await repeat(() => measure_load(page, 3000)));
  tell('plyk', 'load and draw 1,000 records', small);
  tell('plyk', 'load and draw 3,000 records', large);
  tell('plyk', '3,000 records against 1,000', large / small);
  const scratch: number[] = [];
  for (let round = 0; round < 41; round += 1) {
    scratch.push(await page.evaluate(() => window.plyk_bench.scratch(200)));
  }
  tell('plyk', '200 undrawn blocks', median(scratch));
  for (const what of ['drag', 'scroll'] as const) {
    // In turns, and the best of each: whatever else the machine does makes frames longer, never shorter.
    const few: number[] = [];
    const many: number[] = [];
    const work: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      few.push((await measure_frames(page, 100, what)).time);
      const frames = await measure_frames(page, 5000, what);
      many.push(frames.time);
      work.push(frames.work);
    }
    tell('plyk', '95 % of frames, 5,000 blocks', Math.min(...many), what);
    tell('plyk', '5,000 blocks against 100', Math.min(...many) / Math.min(...few), what);
    tell('plyk', 'work of the page in a frame', median(work), what);
  }
}

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await page.goto(`${services.url}/packages/plyk/dev/`);
  await page.waitForFunction(() => window.plyk_bench !== undefined);
  await run(page);
} finally {
  await browser.close();
}
