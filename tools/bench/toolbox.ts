// How quick the toolbox is: giving all blocks to the engine, opening a category, and following a change of extensions.
import { chromium } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { median, tell } from './report.ts';

const ROUNDS = 9;

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const install_times: number[] = [];
  const open_times: Record<string, number[]> = {};
  for (let round = 0; round < ROUNDS; round += 1) {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    await page.goto(`${services.url}/dev/blocks/?language=en`);
    await page.waitForFunction(() => window.toolbox_bench !== undefined);
    install_times.push(await page.evaluate(() => window.toolbox_bench.install_time));
    const times = await page.evaluate(() => window.toolbox_bench.open_categories());
    for (const [name, time] of Object.entries(times)) open_times[name] = [...(open_times[name] ?? []), time];
    if (round === 0) {
      const refreshes = await page.evaluate(() => window.toolbox_bench.refreshes_for_three_switches());
      tell('toolbox', 'three extensions switched on at once', refreshes);
    }
    await page.close();
  }
  tell('toolbox', 'all blocks given to the engine', median(install_times));
  const slowest = Object.entries(open_times).sort(([, a], [, b]) => median(b) - median(a))[0] ?? ['', []];
  tell('toolbox', 'slowest category opened', median(slowest[1]), slowest[0]);
} finally {
  await browser.close();
}
