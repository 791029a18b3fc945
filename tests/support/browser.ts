import { type BrowserContextOptions, chromium, type Locator, type Page } from 'playwright-core';
import { inject } from 'vitest';
import { any_port, start_test_services } from '../../services/testing.ts';
import { WAIT_LIMIT } from './limits.ts';
import { take_profile } from './profile.ts';

export type Services = Awaited<ReturnType<typeof start_test_services>>;
type Options = BrowserContextOptions & {
  /** Runs before the page is loaded: to set faults of the services, storage or routes. */
  prepare?: (page: Page, services: Services) => unknown;
};

/** Each worker has one. */
export const connect_browser = () => chromium.connect(inject('browsers')[Number(process.env.VITEST_POOL_ID) - 1] ?? '');

/** The browser keeps the compiled code of an address. */
const port = any_port();

/**
 * Opens a built page in a headless Chromium that tests share, with a profile and local services of its own:
 * `await using opened = await open_page('packages/plyk/dev/')`. Without a path it is the editor.
 */
export async function open_page(path = '', { prepare, ...options }: Options = {}) {
  const services = await start_test_services(undefined, undefined, port);
  const browser = await connect_browser();
  const { context, page, leave } = await take_profile(browser, {
    locale: 'en-US',
    viewport: { width: 1280, height: 800 },
    // It begins some seconds after the editor, and would answer requests that a test answers itself.
    serviceWorkers: 'block',
    ...options,
  });
  context.setDefaultTimeout(WAIT_LIMIT);
  await context.addInitScript(keep_notices);
  report_requests(page);
  /** What the page has thrown or written as an error. */
  const problems: string[] = [];
  page.on('pageerror', (error) => problems.push(error.stack || String(error)));
  page.on('console', (message) => message.type() === 'error' && problems.push(message.text()));
  await prepare?.(page, services);
  await page.goto(new URL(path, `${services.url}/`).href);
  return {
    page,
    services,
    problems,
    async [Symbol.asyncDispose]() {
      await leave();
      await browser.close();
      await services[Symbol.asyncDispose]();
    },
  };
}

/** As an earlier visit has left it. To be called before the page is loaded. The frame that draws images has no storage. */
export const remember = (page: Pick<Page, 'addInitScript'>, stored: Record<string, string>) =>
  page.addInitScript((entries) => void (origin !== 'null' && Object.assign(localStorage, entries)), stored);

/** Whatever the system speaks. */
export const speak_english = (page: Pick<Page, 'addInitScript'>) => remember(page, { language: 'en' });

declare const notices: string[];

/**
 * The browser reports requests and answers only once it has heard that somebody waits for them. That is too late for an
 * answer which a test has held back and lets go at the same moment.
 */
export function report_requests(page: Page) {
  page.on('request', () => {});
  page.on('response', () => {});
}

/** Notices go by themselves, on a busy machine before a test has looked: the page keeps what they said. */
export function keep_notices() {
  const said: string[] = [];
  Object.assign(window, { notices: said });
  const selector = '[role=alert], [role=status]';
  const find = ({ target, addedNodes }: MutationRecord) => {
    const changed = (target instanceof Element ? target : target.parentElement)?.closest(selector);
    if (changed) return [changed];
    const added = [...addedNodes].filter((node) => node instanceof Element);
    return added.flatMap((node) => [...(node.matches(selector) ? [node] : []), ...node.querySelectorAll(selector)]);
  };
  new MutationObserver((changes) => {
    said.push(...changes.flatMap(find).map(({ textContent }) => textContent ?? ''));
  }).observe(document, { childList: true, characterData: true, subtree: true });
}

/** Waits until a notice with this text has been shown. */
export const notice = (page: Page, text: string) =>
  page.waitForFunction((wanted) => notices.some((said) => said.includes(wanted)), text);

/** Until `page.clock.resume()` the page's clock stands still: what a test does now comes at once, however busy the machine is. */
export async function stop_clock(page: Page) {
  // It can stop only at a time that the page has not reached when it hears of it.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 10_000);
}

/** Moves the mouse without a rest on its way. */
export async function move_at_a_stretch(page: Page, x: number, y: number, steps: number) {
  await stop_clock(page);
  await page.mouse.move(x, y, { steps });
  await page.clock.resume();
}

/** A hand that presses so long (ms) after its beginning, however late the busy page hears of it. */
export async function begin_presses(page: Page) {
  const session = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  let clickCount = 0;
  let last_x = NaN;
  return async (x: number, y: number, time: number) => {
    // Chromium counts quick presses anew after three, and when the mouse has moved a little.
    clickCount = Math.abs(x - last_x) <= 2 ? (clickCount % 3) + 1 : 1;
    last_x = x;
    const press = { x, y, button: 'left', clickCount, timestamp: start + time / 1000 } as const;
    for (const type of ['mousePressed', 'mouseReleased'] as const)
      await session.send('Input.dispatchMouseEvent', { type, ...press });
  };
}

/** Many children click twice, and don't wait until the page has answered. */
export async function double_click_at(page: Page, x: number, y: number) {
  await page.mouse.move(x, y);
  const press = await begin_presses(page);
  for (const time of [0, 100]) await press(x, y, time);
}

export async function double_click(target: Locator) {
  await target.hover();
  const { x, y, width, height } = (await target.boundingBox()) as DOMRect;
  await double_click_at(target.page(), x + width / 2, y + height / 2);
}

/** Waits until the page has answered its last change of size, its texts have their fonts, and nothing glides any more. */
export const at_rest = (page: Page) =>
  // Unlike an evaluation, this has a time limit, and says so.
  page.waitForFunction(async () => {
    const be_drawn = async () => {
      for (const _ of [1, 2]) await new Promise(requestAnimationFrame);
    };
    await be_drawn();
    while (document.fonts.status === 'loading') {
      await document.fonts.ready;
      await be_drawn();
    }
    // What follows the scrolling of a list never ends by itself.
    const timed = document.getAnimations().filter((one) => one.timeline === document.timeline);
    const moving = timed.filter((one) => one.effect?.getComputedTiming().endTime !== Infinity);
    await Promise.allSettled(moving.map((one) => one.finished));
    return true;
  });
