/** The built editor in a headless Chromium, for the tools that build and film works. */
import { chromium, type Page } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';

export type Studio = Awaited<ReturnType<typeof start_studio>>;

export async function start_studio() {
  await build_all();
  const services = await start_test_services();
  const browser = await chromium.launch({ executablePath: find_chromium() });
  return {
    /** Opens the editor with a project, in a window of 1440 × 900. */
    async open(project: object, language: string, prepare?: (page: Page) => Promise<unknown>) {
      const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, serviceWorkers: 'block' });
      page.setDefaultTimeout(120_000);
      // tsx wraps the functions that are sent to the page in `__name`.
      await page.addInitScript(`globalThis.__name = (f) => f; localStorage.language = '${language}'`);
      await page.route('**/work.tpx4', (route) => route.fulfill({ json: project }));
      await prepare?.(page);
      await page.goto(`${services.url}/?tpx_url=work.tpx4`);
      await page.waitForFunction(() => 'ot_adapter' in window);
      await page.locator('#mask').waitFor({ state: 'detached' });
      return page;
    },
    blank_page: () => browser.newPage(),
    async [Symbol.asyncDispose]() {
      await browser.close();
      await services[Symbol.asyncDispose]();
    },
  };
}
