import { availableParallelism } from 'node:os';
import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { build_all } from '../../tools/build.ts';
import { find_headless_chromium } from '../../tools/chromium.ts';

declare module 'vitest' {
  interface ProvidedContext {
    browsers: string[];
  }
}

const launch_browser = (...args: string[]) =>
  chromium.launchServer({
    executablePath: find_headless_chromium(),
    // Without a locale, Chromium gives downloads no Chinese names.
    env: { ...process.env, LC_ALL: 'C.UTF-8' },
    args: [
      // As every other Chromium does.
      '--site-per-process',
      // A new page goes on with the compiled code of the last one.
      '--process-per-site',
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
 * Spare processes, which Chromium starts for the next page of each profile, are seldom needed here. Streamed scripts are
 * compiled while they load, also when the process has compiled them before. Only the last list of features is heeded:
 * this adds to Playwright's.
 */
async function disabled_features() {
  const browser = await launch_browser();
  const features = browser.process().spawnargs.find((arg) => arg.startsWith('--disable-features='));
  await browser.close();
  return `${features},SpareRendererForSitePerProcess,ScriptStreaming`;
}

/** One for each worker. */
export default async function start_browsers(project: TestProject) {
  await build_all();
  const features = await disabled_features();
  const browsers = await Promise.all(
    Array.from({ length: project.vitest.config.maxWorkers || availableParallelism() }, () => launch_browser(features)),
  );
  project.provide(
    'browsers',
    browsers.map((browser) => browser.wsEndpoint()),
  );
  return () => Promise.all(browsers.map((browser) => browser.close()));
}
