import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { open_document } from '#document/open_document.ts';
import { close_project } from '#document/project_info.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { image, images_can_load } from '#document/testing/page_images.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { add_materials_to_project } from './add_materials.ts';
import type { MaterialItem } from './material_library.ts';

vi.mock('#features/sounds/add_sounds.ts', () => ({}));

const apple: MaterialItem = {
  id: 'apple',
  name: 'apple',
  file_type: 'NORMAL_IMAGE',
  resource_urls: image('apple'),
  resource_names: '',
  subtitle: '{}',
  source: 'DEFAULT',
};

const select = (current_entity: string) =>
  app_store.dispatch(action_set_current_theatre_entity_state({ current_scene: SCENE, current_entity }));

function open_another_project() {
  close_project();
  open_project();
}

test.each([
  ['go to the actor that was selected', () => select(SCENE), [2, 0]],
  ['stay out of a project that is opened meanwhile', open_another_project, [0, 0]],
])('materials chosen as costumes %s', async (_, meanwhile, added) => {
  images_can_load();
  open_project();
  select(MASCOT);
  const style_counts = () => {
    const { actors, scenes } = open_document().theatre;
    return [actors[MASCOT], scenes[SCENE]].map((owner) => owner?.styles.length ?? 0);
  };
  const before = style_counts();
  const adding = add_materials_to_project([apple, apple], true);
  meanwhile();
  await adding;
  expect(style_counts().map((count, i) => count - (before[i] ?? 0))).toEqual(added);
});
