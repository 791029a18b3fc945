import type { Browser, BrowserContext, BrowserContextOptions } from 'playwright-core';

/** Playwright's own test runner reuses pages with these; the types leave them out. */
type ReusingBrowser = Browser & {
  /** The last context, with nothing left of what was done there, unless the options need another one. */
  _newContextForReuse(options: BrowserContextOptions): Promise<BrowserContext>;
  _disconnectFromReusedContext(reason: string): Promise<void>;
};

/** Whoever needs more than these has a profile of its own. */
const COMMON = ['locale', 'viewport', 'serviceWorkers', 'reducedMotion'];

/** Ms. A page that needs longer for an answer hangs, and its process with it. */
const PATIENCE = 10_000;

let is_taken = false;

/**
 * A clean profile with an empty page. If it can be the last test's, the page shares that one's process: there the
 * editor's code is compiled, and it opens with half the work.
 */
export async function take_profile(browser: Browser, options: BrowserContextOptions) {
  if (is_taken || Object.keys(options).some((name) => !COMMON.includes(name))) {
    const context = await browser.newContext(options);
    return { context, page: await context.newPage(), leave: () => context.close() };
  }
  is_taken = true;
  const reusing = browser as ReusingBrowser;
  const context = await reusing._newContextForReuse(options);
  // It keeps the process until the new page is there, which knows of no key, button or finger that is still down.
  const [last] = context.pages();
  const page = await context.newPage();
  /** Leaves nothing that still runs. */
  async function leave() {
    const answer = page.waitForFunction(() => true, undefined, { timeout: PATIENCE });
    const can_go_on = await answer.then(Boolean, () => false);
    if (can_go_on) {
      await last?.close();
      await context.clearPermissions();
      await context.setOffline(false);
      await reusing._disconnectFromReusedContext('The test has ended.');
      await reusing._newContextForReuse(options);
    } else await context.close();
    is_taken = false;
  }
  return { context, page, leave };
}
