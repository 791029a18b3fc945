import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { build_all } from '../../tools/build.ts';
import { find_headless_chromium } from '../../tools/chromium.ts';

declare module 'vitest' {
  interface ProvidedContext {
    browsers: string[];
  }
}

/** Each draws all its pages in one thread: with a single Chromium, all workers would wait for that. */
const BROWSERS = 4;

const launch_browser = (...args: string[]) =>
  chromium.launchServer({
    executablePath: find_headless_chromium(),
    args: [
      // As every other Chromium does.
      '--site-per-process',
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      ...args,
    ],
  });

/**
 * With each page, Chromium starts a spare process for the next one of its profile, and most profiles here have one page.
 * It heeds only the last list of features: this adds to Playwright's.
 */
async function no_spare_processes() {
  const browser = await launch_browser();
  const features = browser.process().spawnargs.find((arg) => arg.startsWith('--disable-features='));
  await browser.close();
  return `${features},SpareRendererForSitePerProcess`;
}

/** The workers share these browsers; every page gets a profile of its own. */
export default async function start_browsers(project: TestProject) {
  await build_all();
  const features = await no_spare_processes();
  const browsers = await Promise.all(Array.from({ length: BROWSERS }, () => launch_browser(features)));
  project.provide(
    'browsers',
    browsers.map((browser) => browser.wsEndpoint()),
  );
  return () => Promise.all(browsers.map((browser) => browser.close()));
}
