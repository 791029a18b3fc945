import { expect, test } from 'vitest';
import { open_page } from './browser.ts';

test('a new project opens', async () => {
  await using opened = await open_page();
  const { page, problems } = opened;
  await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
  await page.locator('#theater-panel canvas').waitFor();
  expect(problems).toEqual([]);
});
