/*
 * Puts the editor in a frame of a page on another host and talks to it through `postMessage`. The
 * outer page records each message and sends its request once the editor reports that it is ready,
 * as an earlier one could go unheard. The test then looks for the answer among the records.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open_page, type Services } from '../support/browser.ts';

type Message = { type: string; content: Record<string, unknown> };
/**
 * Exists in the outer page, not here: functions given to `waitForFunction` run there and find it
 * by name.
 */
declare const messages: Message[];

/** Shows the editor in a frame of a page of that host, and sends it a request without a work. */
async function embed(host: string) {
  const frame = (services: Services) => `<script>
      const messages = [];
      addEventListener('message', ({ data, source }) => {
        messages.push(data);
        const request = { type: 'tavlon_load_tpx', content: { info: 7 } };
        if (data.type === 'tavlon_is_ready') source.postMessage(request, '*');
      });
    </script><iframe src="${services.url}/?platform=school"></iframe>`;
  const prepare = async (page: Page, services: Services) => {
    // The outer page has a public address but frames a local server, which Chromium may block
    // without this permission.
    await page.context().grantPermissions(['local-network-access']);
    await page.route(`https://${host}/`, (route) => route.fulfill({ contentType: 'text/html', body: frame(services) }));
  };
  const opened = await open_page(`https://${host}/`, { prepare });
  await opened.page.waitForFunction(() => messages.some(({ type }) => type === 'tavlon_is_ready'));
  return opened;
}

test('a page of the maker can steer the editor in its frame', async () => {
  await using opened = await embed('school.tavlon.example');
  const answer = await opened.page.waitForFunction(() => messages.find(({ type }) => type === 'tavlon_load_tpx_end'));
  // The request names no work, so an error is expected, with `info` 7 handed back and `platform`
  // taken from the frame's address.
  expect((await answer.jsonValue())?.content).toMatchObject({
    status: 'error',
    error_msg: 'No tpx_url or work_id.',
    info: 7,
    extra: { platform: 'school' },
  });
});
