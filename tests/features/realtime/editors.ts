import type { Browser, Page } from 'playwright-core';
import type { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { keep_notices, report_requests, speak_english } from '../../support/browser.ts';
import { editor_is_ready } from '../../support/editor.ts';
import { WAIT_LIMIT } from '../../support/limits.ts';
import type { User } from './team.ts';

declare global {
  /** The page's document store, once its first project has opened. */
  var ot_adapter: ProjectDocAdapter;
}

/** The editor in English in a profile of its own, signed in. */
export async function open_as(browser: Browser, user: User, path: string, prepare?: (page: Page) => Promise<unknown>) {
  const context = await browser.newContext({
    locale: 'en-US',
    viewport: { width: 1440, height: 900 },
    serviceWorkers: 'block',
  });
  context.setDefaultTimeout(WAIT_LIMIT);
  await context.addCookies([user.cookie]);
  await speak_english(context);
  await context.addInitScript(keep_notices);
  const page = await context.newPage();
  report_requests(page);
  await prepare?.(page);
  await page.goto(`${user.cookie.url}/${path}`);
  await editor_is_ready(page);
  return page;
}

/** Waits until the header shows them, and edits reach them: before, no co-editor's place is in the document. */
export const sees_people = (page: Page, count: number) =>
  page.waitForFunction(
    (n) =>
      document.querySelectorAll('#coll_online_users .user-avatar').length === n &&
      Object.keys(globalThis.ot_adapter?.getDoc()?.extra?.user_state ?? {}).length > 0,
    count,
  );
