import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Conversion, ConvertStatus } from './conversion.ts';
import type { PackStatus } from './packaging_api.ts';

const api = vi.hoisted(() => ({
  request_pack: vi.fn(),
  fetch_pack_status: vi.fn(),
  stop_pack: vi.fn(),
  track_pack_queue: vi.fn(),
}));
vi.mock('./packaging_api.ts', () => api);

const { WAIT, CONVERTING, SUCCESS, FAIL } = ConvertStatus;
const REQUEST = { tpxc_url: '', work_id: '1', icon_url: '', name: 'Game' };
const download_url = 'https://exe.example/game.exe';

beforeEach(() => {
  vi.resetAllMocks();
  vi.useFakeTimers();
  api.request_pack.mockResolvedValue('task');
});
afterEach(() => void vi.useRealTimers());

const convert = () => new Conversion(async () => REQUEST, vi.fn());

/** The state once the service has been answering so for a while. */
async function after(conversion: Conversion, answer: PackStatus | undefined) {
  api.fetch_pack_status.mockResolvedValue(answer);
  await vi.advanceTimersByTimeAsync(20_000);
  return conversion.state;
}

test('the bar follows the queue and the progress, and holds at 99 until the service says that it is done', async () => {
  const conversion = convert();
  expect(await after(conversion, { status: WAIT, queue_len: 5 })).toMatchObject({ queue: 5, progress: 19 });
  expect(await after(conversion, undefined)).toMatchObject({ status: CONVERTING, queue: 5 });
  expect(await after(conversion, { status: CONVERTING, progress: 50 })).toMatchObject({ queue: 0, progress: 81 });
  for (const progress of [99, 100])
    expect(await after(conversion, { status: CONVERTING, progress })).toMatchObject({
      status: CONVERTING,
      progress: 99,
    });
  expect(await after(conversion, { status: SUCCESS, download_url })).toMatchObject({ status: SUCCESS, download_url });
  expect(vi.getTimerCount()).toBe(0);
});

test('a queue of more than 200 is reported as -1, with the time of 201', async () => {
  expect(await after(convert(), { status: WAIT, queue_len: -1 })).toMatchObject({ queue: 201 });
  expect(api.track_pack_queue.mock.calls).toEqual([
    ['queue_len', -1],
    ['queue_time', 6120],
  ]);
});

test.each([
  undefined,
  { status: FAIL, download_url },
  { status: SUCCESS },
  { status: SUCCESS, download_url: 'javascript:alert(1)' },
])('a first answer of %j is a failure', async (answer) => {
  expect(await after(convert(), answer)).toMatchObject({ status: FAIL });
});

test('a task that is granted after the user has given up is stopped, and not followed', async () => {
  api.request_pack.mockReturnValue(new Promise((grant) => setTimeout(grant, 30_000, 'late')));
  const conversion = convert();
  await after(conversion, { status: WAIT });
  conversion.stop();
  await after(conversion, { status: WAIT });
  expect(api.stop_pack.mock.calls).toEqual([['late']]);
  expect(api.fetch_pack_status).not.toHaveBeenCalled();
});
