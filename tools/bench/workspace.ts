// How long a child waits for the scripts of another actor, by the number of their blocks.
import { chromium } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { tell } from './report.ts';

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await page.goto(`${services.url}/dev/editor/`);
  await page.locator('.blocklySvg').getByText('forever').waitFor();
  const measure = (count: number) => page.evaluate((blocks) => window.measure_switch(blocks), count);
  tell('workspace', 'scripts of 999 blocks', await measure(999));
  tell('workspace', 'scripts of 5,000 blocks', await measure(5000));
} finally {
  await browser.close();
}
