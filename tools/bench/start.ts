// How long the editor takes from local files until it can be used, and how much it loads before that.
import { chromium } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { median, tell } from './report.ts';

const ROUNDS = 7;

/** Resolves in the page when the boot page goes. */
function watch_start() {
  const usable = new Promise<number>((resolve) => {
    let has_loader = false;
    const observer = new MutationObserver(() => {
      const was_there = has_loader;
      has_loader = document.getElementById('tavlon-loader-wrap') !== null;
      if (was_there && !has_loader) resolve(performance.now());
    });
    observer.observe(document, { childList: true, subtree: true });
  });
  Object.assign(window, { usable });
}

declare const usable: Promise<number>;

async function read_start() {
  const time = await usable;
  const before = (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).filter(
    ({ responseEnd }) => responseEnd <= time,
  );
  return {
    time,
    paint: performance.getEntriesByName('first-paint')[0]?.startTime ?? Infinity,
    kb: before.reduce((sum, { decodedBodySize }) => sum + decodedBodySize / 1000, 0),
  };
}

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
const starts: Awaited<ReturnType<typeof read_start>>[] = [];
for (let round = 0; round < ROUNDS; round++) {
  const page = await browser.newPage();
  await page.addInitScript(watch_start);
  await page.goto(services.url);
  starts.push(await page.evaluate(read_start));
  await page.close();
}
await browser.close();
tell('start', 'first image', median(starts.map(({ paint }) => paint)));
tell('start', 'usable', median(starts.map(({ time }) => time)));
tell('start', 'loaded before that', median(starts.map(({ kb }) => kb)));
