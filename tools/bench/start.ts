import { chromium } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';

const ROUNDS = 7;
const median = (values: number[]) => Math.round(values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0);

// How long the editor takes from local files: to the boot page's first picture, and until it can be used.
await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
const [paints, starts]: [number[], number[]] = [[], []];
for (let round = 0; round < ROUNDS; round++) {
  const page = await (await browser.newContext()).newPage();
  await page.goto(services.url);
  await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
  starts.push(await page.evaluate(() => performance.now()));
  paints.push(await page.evaluate(() => performance.getEntriesByName('first-paint')[0]?.startTime ?? Infinity));
  await page.context().close();
}
await browser.close();
console.log(`first picture: ${median(paints)} ms (at most 300), usable: ${median(starts)} ms (at most 3000)`);
