/*
 * Runs the uploader against a fake token service and fake stores, to check batching, the shared
 * limit, the change to another bucket, cancelling and the signed-out case. Token requests, upload
 * addresses and reports are collected in arrays that the tests read. A test decides the fate of an
 * upload by replacing take_upload, which beforeEach puts back to plain success.
 */
import axios, { type AxiosProgressEvent, type AxiosRequestConfig, CanceledError } from 'axios';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { capture_exception } from '#app/reports/error_tracker.ts';
import { app_store } from '#app/store/app_store.ts';
import { sleep } from '#app/utils/sleep.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { CdnUploader, type CdnUploadOptions } from './cdn_uploader.ts';
import { clear_pending_resources, get_pending_resources } from './pending_resources.ts';

// The order of the list is the order of trying: an upload begins at the Qiniu bucket and moves to
// the Aliyun one when that fails.
vi.mock('#app/config/client_config.ts', () => ({
  get_client_config: () => ({
    open_service_api: 'https://tokens',
    cdn_buckets: {
      static: [
        { name: 'static', provider: 'qiniu', region: 'hd' },
        { name: 'static-velmora', provider: 'aliyun', region: '' },
      ],
    },
  }),
}));

const token_requests: string[] = [];
const uploads: string[] = [];
/**
 * Hoisted, because vi.mock factories are moved above ordinary declarations.
 */
const reported = vi.hoisted((): unknown[] => []);
/** Answers an upload; throws to refuse it. */
let take_upload = (_url: string, _config?: AxiosRequestConfig): unknown => undefined;

vi.spyOn(axios, 'get').mockImplementation(async (url, config) => {
  token_requests.push(url);
  // The number of files comes from the request's params, or else from how often "filePaths="
  // stands in the address.
  const count = (config?.params as { count?: number } | undefined)?.count ?? url.split('filePaths=').length - 1;
  const files = Array.from({ length: count }, (_, index) => `file${index}`);
  // The uploader uses just the origin of the Qiniu base, so its path "x" is missing from the
  // expected URLs.
  return url.includes('/ali/')
    ? { data: { access_key: 'k', bucket_url: 'https://ali', data: files.map((filename) => ({ filename })) } }
    : { data: { bucket_url: 'https://qiniu/x', tokens: files.map((file_path) => ({ token: 't', file_path })) } };
});
vi.spyOn(axios, 'post').mockImplementation(async (url, _, config) => {
  // Noted before take_upload runs, so refused attempts count too.
  uploads.push(url);
  await take_upload(url, config);
  return {};
});
vi.mock('#app/reports/error_tracker.ts', () => ({ capture_exception: vi.fn() }));
vi.mock('#app/reports/analytics.ts', () => ({
  report_cdn_uploads: (log: unknown[]) => void reported.push(...log.splice(0)),
}));

/**
 * Each call makes its own uploader, so calls share neither a log nor the map of items being
 * stored.
 */
const store = (data: string[], options?: Partial<CdnUploadOptions>) =>
  new CdnUploader().save_to_cdn(data, { bucket: 'static', is_base64: true, ...options });

beforeEach(() => {
  // Emptied in place, since the mocks hold on to these same arrays.
  token_requests.length = uploads.length = reported.length = 0;
  take_upload = () => undefined;
  clear_pending_resources();
  app_store.dispatch(action_set_user_info_state({ is_login: true, user_id: '7' }));
  app_store.dispatch(action_set_project_state({ work_id: undefined }));
});

test('a long list goes in batches of 40, the last one first, and keeps its order', async () => {
  const stored: number[] = [];
  const urls = await store(
    Array.from({ length: 100 }, (_, index) => btoa(`${index}`)),
    { on_uploaded: (index) => stored.push(index) },
  );
  // For 100 items the last batch starts at floor(99 / 40) * 40 = 80, so the batches start at 80,
  // 40 and 0 and hold 20, 40 and 40.
  expect(token_requests.map((url) => url.split('filePaths=').length - 1)).toEqual([20, 40, 40]);
  expect(stored).toHaveLength(100);
  expect(Math.min(...stored.slice(0, 20))).toBe(80);
  expect(urls.slice(0, 2)).toEqual(['https://qiniu/file0', 'https://qiniu/file1']);
});

test('at most six uploads run at once', async () => {
  let running = 0;
  let most = 0;
  take_upload = async () => {
    most = Math.max(most, ++running);
    await sleep();
    running -= 1;
  };
  // Two uploaders with ten items each show that the limit is common to them; a limit per uploader
  // would let twelve run.
  await Promise.all([store(Array(10).fill('AA==')), store(Array(10).fill('AA=='))]);
  expect(most).toBe(6);
});

test('an upload that fails is stored in the bucket that stands in, and bound to the work later', async () => {
  take_upload = (url) => {
    if (url.includes('upload-hd')) throw Object.assign(new Error('refused'), { config: { headers: 'UpToken t' } });
  };
  // A list of one resolves to a plain URL, not to a list.
  expect(await store(['AA=='])).toBe('https://static-backup.tavlon.example/file0');
  // The provider of the first slot decides whether a URL becomes pending, so this one does
  // although Aliyun stored the file.
  expect(get_pending_resources()).toEqual(['https://static-backup.tavlon.example/file0']);
  // The error also carries request headers, but the report is expected to hold just these three
  // fields.
  expect(capture_exception).toHaveBeenCalledWith({
    key: 'UPLOAD_TO_QINIU_FAIL',
    message: 'refused',
    status: undefined,
  });
  expect(reported).toMatchObject([
    { cdn: 'qiniu', bucket: 'static', status: 0, source: '' },
    { cdn: 'aliyun', bucket: 'static-velmora', status: 1, source: 'https://ali/file0' },
  ]);
});

test('when every bucket fails, so does the upload', async () => {
  take_upload = () => {
    throw new Error('refused');
  };
  // After both buckets have refused, index 2 finds no bucket, and that error reaches the caller.
  await expect(store(['AA=='])).rejects.toThrow('All CDN buckets have failed uploading.');
});

test('a store that falls silent is given up like one that refuses, and a slow one is not', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let progress = 0;
  // The first store reports no progress and loops until its signal is aborted. The second reports
  // every 15 s, then is silent for 60 s after progress 1 and must still succeed.
  take_upload = async (url, config) => {
    while (progress < 10) {
      await sleep(15_000);
      if (config?.signal?.aborted) throw new CanceledError();
      if (url !== 'https://ali') continue;
      config?.onUploadProgress?.({} as AxiosProgressEvent);
      progress += 1;
    }
    config?.onUploadProgress?.({ progress: 1 } as AxiosProgressEvent);
    // The store takes its time to keep what it has.
    await sleep(60_000);
    if (config?.signal?.aborted) throw new CanceledError();
  };
  const stored = store(['AA==']);
  // The second store needs 10 * 15 + 60 = 210 s, which leaves 50 s for giving up the first.
  await vi.advanceTimersByTimeAsync(260_000);
  expect(await stored).toBe('https://static-backup.tavlon.example/file0');
});

test('a cancelled upload is not tried again', async () => {
  const cancel = new AbortController();
  take_upload = (_, config) => {
    cancel.abort();
    if (config?.signal?.aborted) throw new CanceledError();
  };
  // The caller's own signal is aborted, so the CanceledError is replaced by the common cancel
  // message. A single upload shows that the second bucket was left alone.
  await expect(store(['AA=='], { signal: cancel.signal })).rejects.toThrow(/^cancel request$/);
  expect(uploads).toHaveLength(1);
});

test('nothing is uploaded while nobody is signed in', async () => {
  app_store.dispatch(action_set_user_info_state({ is_login: false }));
  // Signed out, the shape of the answer follows the input: a list gives an empty list, a single
  // item an empty text.
  expect(await store(['AA=='])).toEqual([]);
  expect(await new CdnUploader().save_to_cdn('AA==', { bucket: 'static' })).toBe('');
  expect(token_requests).toEqual([]);
});
