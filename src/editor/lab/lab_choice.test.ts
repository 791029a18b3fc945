// @vitest-environment page
import { expect, test } from 'vitest';
import { app_store, type RootState } from '#app/store/app_store.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { set_hidden_categories } from '#blocks/toolbox/hidden_toolbox_lists.ts';
import { lab_extension_items, lab_hardware_items } from '#blocks/toolbox/lab_cards.ts';
import { open_project } from '#document/testing/open_project.ts';
import { advanced_category } from '#features/advanced/advanced_category.ts';
import { camera_categories } from '#features/camera/camera_categories.ts';
import { physics_categories } from '#features/physics/physics_categories.ts';
import { action_switch_mode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { video_category } from '#features/video/video_category.ts';
import { can_toggle, get_cards, LabTab } from './lab_choice.ts';

test('extensions are listed as the configuration offers them, if their feature is there; added ones last', () => {
  categories.add({ ...advanced_category, ...camera_categories, ...physics_categories, ...video_category });
  for (const key of ['advanced', 'video', 'physics2', 'camera']) lab_extension_items.add({ [key]: { image: '' } });
  const extension_item = { physics2: true, fenn: true, video: true, camera: false, advanced: true };
  const toolbox_state = { physics2: true, fenn: false, video: false, camera: false, advanced: false };
  const state = { common_state: { ui_cfg: { extension_item } }, toolbox_state, project_state: {} } as RootState;
  const listed = () => get_cards(LabTab.EXTENSION, state).map(({ key }) => key);
  expect(listed()).toEqual(['video', 'advanced', 'physics2']);

  // A teacher has hidden some from the class.
  open_project();
  set_hidden_categories(['video', 'physics2']);
  expect(listed()).toEqual(['video', 'advanced', 'physics2']);
  app_store.dispatch(action_switch_mode({ current_mode: 'student' }));
  expect(listed()).toEqual(['advanced']);
});

const [UNO, MICROBIT] = ['hardware_arduino_uno', 'hardware_microbit'];
let in_project = '';
for (const key of [UNO, MICROBIT])
  lab_hardware_items.add({ [key]: { image: '', help_url: '', add() {}, is_added: () => in_project === key } });

test.each([
  ['nothing chosen', '', [], [UNO, MICROBIT]],
  ['one chosen', '', [MICROBIT], [MICROBIT]],
  ['one in the project', UNO, [], []],
])('a project takes one device: %s', (_, added, selected, free) => {
  in_project = added;
  const cards = get_cards(LabTab.HARDWARE, {} as RootState);
  expect(cards.filter((card) => can_toggle(card, LabTab.HARDWARE, cards, selected)).map(({ key }) => key)).toEqual(
    free,
  );
});
