import axios, { AxiosError, type AxiosProgressEvent } from 'axios';
import { expect, onTestFinished, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { sleep } from '#app/utils/sleep.ts';
import { add_style_url } from '#assets/resources/style_url_registry.ts';
import { note_uploaded_style, upload_in_background } from '#document/entities/style_uploads.ts';
import type { StyleRecord } from '#document/project_document.ts';
import { action_set_user_info_state } from '../userinfo_state.ts';
import { upload_save_resources } from './cloud_save_steps.ts';

vi.mock('#app/config/client_config.ts', () => ({
  get_client_config: () => ({ cdn_buckets: { static: [{ name: 'static', provider: 'qiniu', region: 'hd' }] } }),
}));
vi.mock('#app/reports/analytics.ts');

test('an image that takes a minute on a slow line is sent once', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const tokens = [{ token: 't', file_path: 'photo' }];
  vi.spyOn(axios, 'get').mockResolvedValue({ data: { bucket_url: 'https://store', tokens } });
  const post = vi.spyOn(axios, 'post').mockImplementation(async (_url, _data, config) => {
    const end = Date.now() + (config?.timeout || Infinity);
    for (let part = 0; part < 6; part++) {
      await sleep(10_000);
      if (Date.now() >= end) throw new AxiosError('Too late', AxiosError.ETIMEDOUT);
      config?.onUploadProgress?.({} as AxiosProgressEvent);
    }
  });
  app_store.dispatch(action_set_user_info_state({ is_login: true }));
  upload_in_background('photo', 'AA==');
  await vi.advanceTimersByTimeAsync(0);
  const photo = { id: 'photo' } as StyleRecord;
  const document = { theatre: { styles: { photo } }, audio: {} };
  const saved = upload_save_resources(document, [{ id: 'photo', base64: 'AA==', type: 'style' }]);
  await Promise.all([saved, vi.advanceTimersByTimeAsync(70_000)]);
  expect([photo.url, post.mock.calls.length]).toEqual(['https://store/photo', 1]);
});

test('an image that has gone up in the background is not uploaded again', async () => {
  const photo = { id: 'photo', base64: 'AA==', type: 'style' } as const;
  add_style_url(photo.id, photo.base64);
  vi.spyOn(axios, 'get').mockImplementation(async () => {
    note_uploaded_style(photo, 'https://store/earlier');
    return { data: { bucket_url: 'https://store', tokens: [{ token: 't', file_path: 'again' }] } };
  });
  const post = vi.spyOn(axios, 'post').mockClear();
  app_store.dispatch(action_set_user_info_state({ is_login: true }));
  const document = { theatre: { styles: { photo: { id: 'photo' } as StyleRecord } }, audio: {} };
  await upload_save_resources(document, [photo]);
  expect([document.theatre.styles.photo.url, post.mock.calls]).toEqual(['https://store/earlier', []]);
});

test.each([1, 6])('nor are %i that are still on their way', async (count) => {
  const photos = Array.from({ length: count }, (_, index) => {
    return { id: `photo${index}`, base64: `${count}${index}==`, type: 'style' } as const;
  });
  const get = vi.spyOn(axios, 'get').mockClear();
  get.mockImplementation(async (url) => {
    const files = url.split('filePaths=').slice(1);
    const tokens = files.map((_, index) => ({ token: 't', file_path: `${get.mock.calls.length}_${index}` }));
    return { data: { bucket_url: 'https://store', tokens } };
  });
  let arrive = () => {};
  const post = vi.spyOn(axios, 'post').mockClear();
  post.mockReturnValue(new Promise<void>((done) => (arrive = done)));
  app_store.dispatch(action_set_user_info_state({ is_login: true }));
  for (const { id, base64 } of photos) {
    add_style_url(id, base64);
    upload_in_background(id, base64);
  }
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(count));
  const styles = Object.fromEntries(photos.map(({ id }) => [id, { id } as StyleRecord]));
  const saved = upload_save_resources({ theatre: { styles }, audio: {} }, photos);
  await vi.waitFor(() => expect(get).toHaveBeenCalledTimes(count + 1));
  await sleep();
  arrive();
  await saved;
  const urls = photos.map((_, index) => `https://store/${index + 1}_0`);
  expect([Object.values(styles).map(({ url }) => url), post.mock.calls.length]).toEqual([urls, count]);
});
