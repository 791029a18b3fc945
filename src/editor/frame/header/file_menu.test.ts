// @vitest-environment page
import { expect, test } from 'vitest';
import { type UiConfig, ui_config_variants } from '#app/config/ui_config_variants.ts';
import { app_store } from '#app/store/app_store.ts';
import { CollRole } from '#coll';
import { action_set_project_state } from '#document/project_state.ts';
import { file_menu } from './file_menu.ts';

/** Lines as "-"; what cannot be chosen in brackets. */
const read_menu = (variant: string) =>
  file_menu(ui_config_variants[variant] as UiConfig).map((entry) => {
    if (typeof entry !== 'object') return '-';
    const name = String(entry.text).replace('header/', '');
    return entry.disable ? `(${name})` : name;
  });

test('the file menu offers what works in a browser, and without a network', () => {
  expect(read_menu('tavlon4')).toEqual([
    'new',
    'open',
    'save_as',
    '-',
    'restore_project_history',
    '-',
    'open_local_project',
    'import_scratch',
    'save_to_local',
  ]);
  const offline = ['new', 'open_local_project', 'import_scratch', 'save_to_local', 'save_to_local_as'];
  expect(read_menu('tavlon4_desktop_offline')).toEqual(offline);
});

test.each([
  [
    CollRole.Author,
    [
      'new',
      'open',
      '(save_as)',
      '-',
      'restore_project_history',
      '-',
      'open_local_project',
      'import_scratch',
      'save_to_local',
    ],
  ],
  [
    CollRole.Collaborator,
    [
      'new',
      'open',
      '(save_as)',
      '-',
      'restore_project_history',
      '-',
      'open_local_project',
      'import_scratch',
      '(save_to_local)',
    ],
  ],
])('in a shared work, role %i can choose %j', (role, menu) => {
  app_store.dispatch(action_set_project_state({ is_coll_work: true, role }));
  expect(read_menu('tavlon4')).toEqual(menu);
});
