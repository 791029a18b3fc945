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

const launch_browser = () =>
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
    ],
  });

/** The workers share these browsers; every page gets a profile of its own. */
export default async function start_browsers(project: TestProject) {
  await build_all();
  const browsers = await Promise.all(Array.from({ length: BROWSERS }, launch_browser));
  project.provide(
    'browsers',
    browsers.map((browser) => browser.wsEndpoint()),
  );
  return () => Promise.all(browsers.map((browser) => browser.close()));
}
