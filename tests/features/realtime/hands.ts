import type { Page } from 'playwright-core';
import { button } from '../../support/editor.ts';

export const SVG =
  '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90"><circle cx="45" cy="45" r="40"/></svg>';

let images = 0;
/** Each is another: one that was uploaded before is not uploaded again. */
export const new_image = () => Buffer.from(SVG.replace('r="40"', `r="${40 - ++images / 10}"`));

export const card = (page: Page, name: string) => page.locator('.entity').filter({ has: button(page, name) });

export async function choose_file(
  page: Page,
  ask: () => Promise<void>,
  name: string,
  mimeType: string,
  buffer: Buffer,
) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), ask()]);
  await chooser.setFiles({ name, mimeType, buffer });
}

export async function add_actor_file(page: Page, name: string) {
  await button(page, 'Add sprites').click();
  await choose_file(page, () => button(page, 'Upload').click(), `${name}.svg`, 'image/svg+xml', new_image());
}

/** Lets a test hold back what passes on a page's connection, as a bad network does, and then end it. The next one is well. */
export async function hold_network(page: Page) {
  const network = { is_sending: true, is_receiving: true, cut() {} };
  await page.routeWebSocket(/\/collaborate/, (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((message) => network.is_sending && server.send(message));
    server.onMessage((message) => network.is_receiving && socket.send(message));
    const cut = () => {
      void server.close();
      void socket.close();
    };
    Object.assign(network, { is_sending: true, is_receiving: true, cut });
  });
  return network;
}
