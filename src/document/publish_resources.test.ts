import { AxiosError } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { action_set_loader_state } from '#app/store/loader_state.ts';
import { sleep } from '#app/utils/sleep.ts';
import { action_set_project_state } from './project_state.ts';
import { type NewResource, publish_resources } from './publish_resources.ts';

const URL = 'https://cdn.example/cat.png';
const share = (is_coll_work_connected: boolean) =>
  app_store.dispatch(action_set_project_state({ is_coll_work_connected }));
const show_loader = (is_show: boolean) => app_store.dispatch(action_set_loader_state({ is_show, type: '' }));
const no_answer = () => Promise.reject(new Error('All buckets have failed', { cause: new AxiosError('no answer') }));

beforeEach(() => {
  vi.useFakeTimers();
  share(true);
});
afterEach(() => {
  vi.useRealTimers();
  share(false);
  show_loader(false);
});

/** Publishes one image; `outcome` is its URL, or how it failed. */
function publish(upload: () => Promise<string>) {
  const image: NewResource = { url: '', upload };
  const result: { outcome?: string } = {};
  const end = (outcome: string) => void Object.assign(result, { outcome });
  publish_resources([image]).then(
    () => end(image.url),
    (error) => end(error.message),
  );
  return result;
}

test.each<[string, () => Promise<string>, string]>([
  ['that is never answered fails within a minute', no_answer, 'All buckets have failed'],
  ['that the store refuses fails at once', () => Promise.reject(new Error('too large')), 'too large'],
  ['of a user who has signed out fails', async () => '', 'Nobody is signed in.'],
])('an upload %s', async (_, upload, outcome) => {
  const result = publish(upload);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(result).toEqual({ outcome });
});

test('an upload outlasts a stalled line, and gives way to the offline edits when the line is lost', async () => {
  let is_back = false;
  const upload = () => (is_back ? Promise.resolve(URL) : no_answer());
  const [stalled, lost] = [publish(upload), publish(() => new Promise(() => {}))];
  await vi.advanceTimersByTimeAsync(20_000);
  is_back = true;
  await vi.advanceTimersByTimeAsync(3000);
  share(false);
  await vi.advanceTimersByTimeAsync(10);
  expect([stalled, lost]).toEqual([{ outcome: URL }, { outcome: '' }]);
});

test('an upload goes on after the sign-in when the session has ended', async () => {
  vi.stubGlobal('navigator', { userAgent: '' });
  const refusal = Object.assign(new AxiosError('Unauthorized'), { response: { status: 401 } });
  const upload = vi.fn(async () => URL).mockRejectedValueOnce(refusal);
  const result = publish(upload);
  await vi.advanceTimersByTimeAsync(10);
  expect(app_store.get_state().dialog_state.display.sign_in).toBe(true);
  app_events.emit('sign_in_success');
  app_store.dispatch(close_dialog({ dialog_type: 'sign_in' }));
  await vi.advanceTimersByTimeAsync(10);
  expect(result).toEqual({ outcome: URL });
});

test('the costumes of a sprite go up together on a slow line, under one notice', async () => {
  const upload = () => sleep(5000).then(() => URL);
  const costumes: NewResource[] = Array.from({ length: 6 }, () => ({ url: '', upload }));
  const published = publish_resources(costumes);
  await vi.advanceTimersByTimeAsync(4000);
  expect(app_store.get_state().toast_state.toasts).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1000);
  expect(costumes.map(({ url }) => url)).toEqual(Array(6).fill(URL));
  await published;
});

test('what was made offline waits while the work is joined again, and then has a URL', async () => {
  share(false);
  show_loader(true);
  const upload = vi.fn(async () => URL);
  const result = publish(upload);
  await vi.advanceTimersByTimeAsync(0);
  share(true);
  expect([result.outcome, upload.mock.calls]).toEqual([undefined, []]);
  show_loader(false);
  await vi.advanceTimersByTimeAsync(10);
  expect(result).toEqual({ outcome: URL });
});
