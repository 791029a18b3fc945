import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { build_all } from '../../tools/build.ts';
import { find_headless_chromium } from '../../tools/chromium.ts';

declare module 'vitest' {
  interface ProvidedContext {
    browser: string;
  }
}

/** One Chromium for all browser tests of a run; every page gets a profile of its own. */
export default async function start_browser(project: TestProject) {
  await build_all();
  const browser = await chromium.launchServer({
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
  project.provide('browser', browser.wsEndpoint());
  return () => browser.close();
}
