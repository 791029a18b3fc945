import type { Page } from 'playwright-core';

/** In MB, after the browser has collected what is no longer used. */
export async function heap_size(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return usedSize / 2 ** 20;
}
