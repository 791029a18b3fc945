import { beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { add_style_url, get_style_url, remove_style_urls } from '#assets/resources/style_url_registry.ts';
import { connect_editor_parts, type EditorParts } from '../editor_parts.ts';
import type { StyleRecord } from '../project_document.ts';
import { open_project } from '../testing/open_project.ts';
import { image, images_can_load } from '../testing/page_images.ts';
import { cancel_style_loading, load_styles_into_stage } from './load_styles.ts';
import { collect_style_uploads, note_uploaded_style } from './style_uploads.ts';

// Node has no frames that could draw a large image smaller.
vi.mock('#app/images/svg_sandbox.ts', () => ({ has_sandbox: async () => false }));

const add_style = vi.fn((_: { style_id: string; style_url: string }) => Promise.resolve());

beforeEach(() => {
  images_can_load();
  remove_style_urls();
  add_style.mockReset().mockResolvedValue();
  connect_editor_parts({ stage: { add_style } as unknown as EditorParts['stage'] });
});

const style = (id: string, url: string, cdn_url = '') =>
  ({ id, name: id, url, cdn_url, rotate_center: { x: 0, y: 0 } }) as StyleRecord;

test('the images of a project reach the stage, the registry and the panels', async () => {
  const { styles } = open_project().theatre;
  await load_styles_into_stage(styles);
  expect(add_style).toHaveBeenCalledTimes(6);
  expect(Object.keys(app_store.get_state().theatre_state.styles)).toEqual(expect.arrayContaining(Object.keys(styles)));
  expect(collect_style_uploads(styles)).toHaveLength(6);
});

test('an image that cannot be had keeps its URL for the next time', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
  const cat = style('cat', '', 'https://cdn.example/a cat%20.png');
  await load_styles_into_stage({ cat });
  expect(add_style.mock.lastCall?.[0]).toMatchObject({ style_id: 'cat', style_url: fallback_style_image });
  expect(get_style_url('cat')).toMatchObject({ base64_url: '', cdn_url: 'https://cdn.example/a%20cat%20.png' });
  expect(collect_style_uploads({ cat })).toEqual([]);
});

test('an image that is left out is named, also where its URL cannot be reached', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
  images_can_load(20_000, 20_000);
  await load_styles_into_stage({ cat: style('cat', image('cat'), 'https://cdn.example/cat.png') });
  expect(JSON.stringify(app_store.get_state().snackbar_state)).toContain('cat · ');
});

test('a cancelled load says so and starts no further image', async () => {
  add_style.mockImplementation(() => new Promise(() => {}));
  const styles = Object.fromEntries(Array.from({ length: 120 }, (_, i) => [`${i}`, style(`${i}`, image(`${i}`))]));
  const loading = load_styles_into_stage(styles);
  await vi.waitFor(() => expect(add_style).toHaveBeenCalledTimes(100));
  cancel_style_loading();
  await expect(loading).rejects.toThrow('LE_C_1');
});

test('images of the library on this computer are uploaded too', () => {
  add_style_url('online', image('a'), 'https://cdn.example/a.png');
  add_style_url('offline', image('b'), 'offline/offline_material/b.png');
  const styles = { online: style('online', ''), offline: style('offline', '') };
  expect(collect_style_uploads(styles)).toEqual([{ id: 'offline', base64: image('b'), type: 'style' }]);
});

test('an upload that ends after the style was painted again does not bring the old image back', () => {
  add_style_url('cat', image('old'));
  const [upload] = collect_style_uploads({ cat: style('cat', '') });
  add_style_url('cat', image('new'));
  if (upload) note_uploaded_style(upload, 'https://cdn.example/old.png');
  expect(get_style_url('cat')?.cdn_url).toBeUndefined();
});
