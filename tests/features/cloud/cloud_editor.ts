import type { Page } from 'playwright-core';
import { open_page, type Services, speak_english } from '../../support/browser.ts';
import { button, editor_is_ready } from '../../support/editor.ts';

export type User = ReturnType<Services['add_user']>;

/** The user's details come after the project. */
export async function is_signed_in(page: Page) {
  await editor_is_ready(page);
  await button(page, 'Child 1').waitFor();
}

/** The editor in English, with a user who is signed in. `project` makes the file that it opens. */
export async function open_signed_in(project?: (services: Services) => object) {
  const users: User[] = [];
  const opened = await open_page(project ? '?tpx_url=project.tpx4' : '', {
    viewport: { width: 1440, height: 900 },
    async prepare(page, services) {
      await page.route('**/project.tpx4', (route) => route.fulfill({ json: project?.(services) }));
      users.push(services.add_user());
      // The community agreement, which comes before publishing.
      await users[0]?.request('POST', '/orlin/v3/user/level/signature');
      await page.context().addCookies(users.map(({ cookie }) => cookie));
      await speak_english(page);
      // A browser whose cookie store no longer answers still saves.
      await page.addInitScript(() => {
        CookieStore.prototype.get = () => new Promise(() => {});
      });
    },
  });
  await is_signed_in(opened.page);
  return { ...opened, user: users[0] as User };
}
