// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { RootState } from '#app/store/app_store.ts';
import { lab_devices, lab_extensions } from '#blocks/toolbox/lab_cards.ts';
import { can_toggle, get_cards, LabTab } from './lab_choice.ts';

test('extensions are listed as the configuration offers them, if their feature is there; added ones last', () => {
  lab_extensions.add({ advanced: {}, video: {}, physics2: {}, camera: {} });
  const extension_item = { physics2: true, fenn: true, video: true, camera: false, advanced: true };
  const toolbox_state = { physics2: true, fenn: false, video: false, camera: false, advanced: false };
  const state = { common_state: { ui_cfg: { extension_item } }, toolbox_state, project_state: {} } as RootState;
  expect(get_cards(LabTab.EXTENSION, state).map(({ key }) => key)).toEqual(['video', 'advanced', 'physics2']);
});

const [UNO, MICROBIT] = ['hardware_arduino_uno', 'hardware_microbit'];
let in_project = '';
for (const key of [UNO, MICROBIT]) lab_devices.add({ [key]: { add() {}, is_added: () => in_project === key } });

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
