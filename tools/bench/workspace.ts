// How long a child waits for the scripts of another actor, by the number of their blocks.
import { chromium } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await page.goto(`${services.url}/dev/editor/`);
  await page.locator('.blocklySvg').getByText('forever').waitFor();
  for (const [count, bar] of [
    [999, 300],
    [5000, 1500],
  ] as const) {
    const time = await page.evaluate((blocks) => window.measure_switch(blocks), count);
    const is_met = time <= bar;
    console.log(`${is_met ? 'ok    ' : 'SLOW  '}${count} blocks: ${time.toFixed(0)} ms (at most ${bar})`);
    if (!is_met) process.exitCode = 1;
  }
} finally {
  await browser.close();
}
