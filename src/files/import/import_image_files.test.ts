import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { load_image_files } from '#app/utils/images.ts';
import { compress_image } from '#assets/images/compress_image.ts';
import { show_compress_progress } from '#assets/images/compression_toasts.ts';
import { open_document } from '#document/open_document.ts';
import { close_project } from '#document/project_info.ts';
import { open_project, SCENE } from '#document/testing/open_project.ts';
import { image, images_can_load } from '#document/testing/page_images.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { import_image_files } from './import_image_files.ts';

vi.mock('#assets/images/compress_image.ts');
vi.mock('#assets/images/compression_toasts.ts', () => {
  const progress = { count() {}, close: vi.fn() };
  return { show_compress_progress: vi.fn(() => progress) };
});
vi.mock('#app/utils/images.ts', async (original) => ({
  ...(await original<object>()),
  load_image_files: vi.fn(async (files: File[]) => ({ files, broken: [], refused: [], unsupported: [], oversize: [] })),
}));
vi.mock('#app/utils/read_files.ts', async (original) => ({
  ...(await original<object>()),
  read_as_data_url: async () => image('apple'),
}));

function open_another_project() {
  close_project();
  open_project();
  app_store.dispatch(action_set_current_theatre_entity_state({ current_scene: SCENE, current_entity: SCENE }));
}

test.each([
  ['becomes an actor', () => {}, ['Velmora', 'apple']],
  ['stays out of a project that was opened while it was compressed', open_another_project, ['Velmora']],
])('an imported image %s', async (_, meanwhile, names) => {
  images_can_load();
  open_another_project();
  vi.mocked(compress_image).mockImplementation(async (image) => {
    meanwhile();
    return { image, is_resize: false };
  });
  await import_image_files([new File([''], 'apple.png', { type: 'image/png' })]);
  expect(Object.values(open_document().theatre.actors).map(({ name }) => name)).toEqual(names);
});

test('an import says that it is at work while its files are still read', async () => {
  vi.mocked(show_compress_progress).mockClear();
  let was_shown = false;
  vi.mocked(load_image_files).mockImplementationOnce(async () => {
    was_shown = vi.mocked(show_compress_progress).mock.calls.length === 1;
    return { files: [], broken: [], refused: [], unsupported: [], oversize: [] };
  });
  await import_image_files([new File([''], 'apple.svg', { type: 'image/svg+xml' })]);
  expect(was_shown).toBe(true);
  expect(show_compress_progress().close).toHaveBeenLastCalledWith(false);
});
