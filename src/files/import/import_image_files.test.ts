import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { compress_image } from '#assets/images/compress_image.ts';
import { open_document } from '#document/open_document.ts';
import { close_project } from '#document/project_info.ts';
import { open_project, SCENE } from '#document/testing/open_project.ts';
import { image, images_can_load } from '#document/testing/page_images.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { import_image_files } from './import_image_files.ts';

vi.mock('#assets/images/compress_image.ts');
vi.mock('#assets/images/compression_toasts.ts', () => ({ show_compress_progress: () => ({ count() {}, close() {} }) }));
vi.mock('#app/utils/images.ts', async (original) => ({
  ...(await original<object>()),
  load_image_files: async (files: File[]) => ({ files, broken: [], refused: [] }),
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
