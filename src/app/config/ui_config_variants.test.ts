/*
 * Pins down which features some of the variants switch on, and the order in which they list
 * extensions.
 */
import { expect, test } from 'vitest';
import { ui_config_variants } from './ui_config_variants.ts';

test('offline the file menu keeps what works without servers', () => {
  const offline = ui_config_variants.tavlon4_desktop_offline;
  const file_menu = [
    'new_file',
    'open_file',
    'project_history',
    'save_as',
    'open_local_project',
    'save_to_local',
    'save_to_local_as',
  ] as const;
  // The filter keeps the order of file_menu, so this also shows that open_file, project_history
  // and save_as are off.
  expect(file_menu.filter((entry) => offline?.[entry])).toEqual([
    'new_file',
    'open_local_project',
    'save_to_local',
    'save_to_local_as',
  ]);
});

test.each([
  ['tavlon4', 'mobile_control', 'fenn'],
  ['tavlon4_int', 'mobile_control', 'physics2'],
])('in %s the extensions are listed from %s to %s', (name, first, last) => {
  const extensions = Object.keys(ui_config_variants[name]?.extension_item ?? {});
  // String keys keep their insertion order, so first, last and count catch a moved or lost entry.
  expect([extensions[0], extensions.at(-1), extensions.length]).toEqual([first, last, 12]);
});
