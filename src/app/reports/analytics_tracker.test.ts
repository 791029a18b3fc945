// @vitest-environment page
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AnalyticsTracker } from './analytics_tracker.ts';

type Batch = { m: { p: string }; e: Record<string, unknown>; b: { e: string; d: Record<string, unknown> }[] };
let sent: Batch[];
let time = Date.parse('2026-01-01');
let tracker: AnalyticsTracker;
let answer: () => Promise<{ ok: boolean }>;
const read = (body: string) => JSON.parse(body).data as Batch;
const events = () => sent.map((batch) => batch.b.map((event) => event.e));

beforeEach(() => {
  time += 3_600_000;
  vi.useFakeTimers({ now: time });
  localStorage.clear();
  sent = [];
  answer = async () => ({ ok: true });
  vi.stubGlobal('fetch', (url: string, { method, body, keepalive }: RequestInit & { body: string }) => {
    if (method === 'HEAD') return Promise.reject(new Error('no clock'));
    if (keepalive && body.length > 65_536) return Promise.reject(new TypeError('Failed to fetch')); // as browsers do
    expect(url).toBe('https://data.example/tavlon');
    sent.push(read(body));
    return answer();
  });
});
afterEach(() => {
  tracker.destory();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function start() {
  tracker = new AnalyticsTracker();
  const settings = { product_code: 'tavlon', url: 'https://data.example/tavlon', cookie_domain: 'example' };
  tracker.init({ ...settings, features: ['event', 'app', 'device'] });
  tracker.clean();
  await vi.advanceTimersByTimeAsync(0);
}

test('events are sent in batches of ten, with short keys at every depth', async () => {
  await start();
  tracker.ext({ env: 'tavlon4' });
  for (let i = 0; i < 11; i++) tracker.add_event({ key: `e${i}`, segmentation: { id: i, nested: [{ body: 1 }] } });
  await vi.advanceTimersByTimeAsync(500);
  expect(events()).toEqual([['e0', 'e1', 'e2', 'e3', 'e4', 'e5', 'e6', 'e7', 'e8', 'e9']]);
  await vi.advanceTimersByTimeAsync(500);
  expect(events()[1]).toEqual(['e10']);
  expect(sent[1]).toMatchObject({
    m: { d: 1, p: 'tavlon', tst: false },
    e: { env: 'tavlon4', la: navigator.language },
  });
  expect(sent[1]?.b[0]?.d).toEqual({ i: 10, nested: [{ b: 1 }] });
});

test.each([
  ['an error of the server', async () => ({ ok: false })],
  ['no network', () => Promise.reject(new TypeError('Failed to fetch'))],
])('after %s a batch is kept, and sent again after a minute', async (_name, failure) => {
  await start();
  answer = failure;
  tracker.add_event('first');
  await vi.advanceTimersByTimeAsync(500);
  answer = async () => ({ ok: true });
  tracker.add_event('second');
  await vi.advanceTimersByTimeAsync(59_000);
  expect(events()).toEqual([['first']]);
  expect(localStorage.getItem('tavlon_queue')).toContain('first');
  await vi.advanceTimersByTimeAsync(3000);
  expect(events()).toEqual([['first'], ['first'], ['second']]);
});

test('a long report arrives, and does not hold up those after it', async () => {
  await start();
  for (const key of ['long', 'next']) {
    tracker.add_event({ key, segmentation: { text: key === 'long' ? 'x'.repeat(70_000) : '' } });
    await vi.advanceTimersByTimeAsync(500);
  }
  expect(events()).toEqual([['long'], ['next']]);
});

test('on a line that stalls, one request is enough', async () => {
  await start();
  answer = () => new Promise(() => {});
  for (const event of ['first', 'second', 'third']) {
    tracker.add_event(event);
    await vi.advanceTimersByTimeAsync(500);
  }
  expect(events()).toEqual([['first']]);
});

test('when the page goes away, all that waits goes with a beacon', async () => {
  await start();
  const beacons: Batch[] = [];
  vi.stubGlobal('navigator', {
    ...navigator,
    userAgent: 'x',
    sendBeacon: (_url: string, body: string) => beacons.push(read(body)),
  });
  for (let i = 0; i < 25; i++) tracker.add_event(`e${i}`);
  window.dispatchEvent(new Event('pagehide'));
  window.dispatchEvent(new Event('pagehide'));
  expect(beacons.map((batch) => batch.b.length)).toEqual([26]);
  expect(beacons[0]?.b.at(-1)?.e).toBe('EVENT_EXIT');
});

test('a measured time leaves out its pauses, and the next page sends what this one could not', async () => {
  await start();
  tracker.start_event('pop');
  vi.setSystemTime(Date.now() + 3000);
  tracker.pause_event('pop');
  vi.setSystemTime(Date.now() + 10_000);
  tracker.start_event('pop');
  vi.setSystemTime(Date.now() + 2500);
  tracker.end_event({ key: 'pop' });
  tracker.destory();
  tracker = new AnalyticsTracker();
  tracker.init({ product_code: 'tavlon', url: 'https://data.example/tavlon', cookie_domain: 'example' });
  await vi.advanceTimersByTimeAsync(500);
  expect(sent[0]?.b[0]).toMatchObject({ e: 'pop', d: { _dur: 5 } });
});
