import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { cancel_image_fetches, fetch_image_data_url, renew_image_fetch_token } from './image_url_fetcher.ts';

vi.mock('#app/utils/read_files.ts', () => ({ read_as_data_url: (blob: Blob) => blob.text() }));

const asked: string[] = [];

beforeEach(() => {
  asked.length = 0;
  renew_image_fetch_token();
  vi.stubGlobal('fetch', async (url: string, { signal }: RequestInit) => {
    asked.push(url);
    signal?.throwIfAborted();
    if (url.includes('//static.tavlon')) throw new TypeError('Failed to fetch');
    return new Response('image', { status: url.includes('missing') ? 404 : 200 });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['https://static.tavlon.example/a.png', 'image', ['//static.', '//static-backup.']],
  ['https://else.example/a.png', 'image', ['//else.']],
  ['https://else.example/missing.png', '', ['//else.']],
])('%s gives "%s"', async (url, image, hosts) => {
  expect(await fetch_image_data_url(url)).toBe(image);
  expect(asked).toEqual(hosts.map((host) => expect.stringContaining(host)));
});

test.each([
  ['arrives slowly', 6_000, 'image'],
  ['stops arriving', 20_000, 'The server does not answer'],
])('an image that %s', async (_, pause, expected) => {
  vi.useFakeTimers();
  const parts = [...'image'].map((letter) => new TextEncoder().encode(letter));
  vi.stubGlobal('fetch', async (_url: string, { signal }: RequestInit) => {
    const body = new ReadableStream({
      start: (controller) => signal?.addEventListener('abort', () => controller.error(signal.reason)),
      async pull(controller) {
        await sleep(pause);
        const part = parts.shift();
        if (part) controller.enqueue(part);
        else controller.close();
      },
    });
    return new Response(body);
  });
  const image = fetch_image_data_url('https://else.example/a.png').catch(({ message }) => message);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await image).toBe(expected);
});

test('a cancel also keeps a fetch from the backup host, and the next ones work', async () => {
  const fetching = fetch_image_data_url('https://static.tavlon.example/a.png');
  cancel_image_fetches();
  renew_image_fetch_token();
  const next = fetch_image_data_url('https://else.example/a.png');
  await expect(fetching).rejects.toThrow();
  expect(await next).toBe('image');
  expect(asked).toEqual([expect.stringContaining('//static.'), expect.stringContaining('//else.')]);
});
