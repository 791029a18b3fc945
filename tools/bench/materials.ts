// How soon the material library shows its first tiles, and whether scrolling through all sprites stalls.
import { chromium } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { tell } from './report.ts';

await build_all();
await using services = await start_test_services();
await using browser = await chromium.launch({ executablePath: find_chromium() });
const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
await page.addInitScript("localStorage.setItem('language', 'en')");
await page.goto(services.url);
await page.getByRole('button', { name: 'Add sprites' }).click();
const entry = page.getByRole('button', { name: 'Material', exact: true });
await entry.hover();
// The editor's own start is not what is measured.
await page.waitForTimeout(2000);

const first_tiles = await entry.evaluate(async (button: HTMLElement) => {
  const start = performance.now();
  button.click();
  while (!document.querySelector<HTMLImageElement>('.material-tile img')?.naturalWidth)
    await new Promise(requestAnimationFrame);
  return performance.now() - start;
});
tell('materials', 'first tiles, at the first opening', first_tiles);

const longest_task = await page.locator('.material-scroller').evaluate(async (list) => {
  const durations = [0];
  new PerformanceObserver((tasks) => durations.push(...tasks.getEntries().map((task) => task.duration))).observe({
    type: 'longtask',
  });
  for (let frame = 0; frame < 240; frame++) {
    list.scrollBy(0, 40);
    await new Promise(requestAnimationFrame);
  }
  return Math.max(...durations);
});
const tiles = await page.locator('.material-tile').count();
tell('materials', 'longest stall while all tiles pass', longest_task, `${tiles}`);
