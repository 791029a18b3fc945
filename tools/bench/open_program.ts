import type { Page } from 'playwright-core';

/** Opens the editor of the services at `url` with a project, and waits until it is there. */
export async function open_program(page: Page, url: string, project: string) {
  await page.route('**/program.tpx4', (route) => route.fulfill({ body: project, contentType: 'application/json' }));
  await page.goto(`${url}/?tpx_url=program.tpx4`);
  await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
}
