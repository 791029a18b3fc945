// @vitest-environment page
import { beforeEach, describe, expect, test } from 'vitest';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { open_document } from '#document/open_document.ts';
import type { CloudVariableRecord, ProjectDocument, VariableRecord } from '#document/project_document.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { en_US } from '#locales/en_US.ts';
import type { DropdownOption } from '#plyk';
import { project_lists } from './project_lists.ts';

// Also runs before tests that open a project of their own, so no test sees the variables of the
// one before.
beforeEach(() => open({}));

function open(changes: Partial<ProjectDocument>, current_entity = MASCOT) {
  open_project();
  // The changes replace whole parts of the new project, as the spread is shallow: passing
  // `variables` leaves none of the template's.
  open_project({ ...get_new_project_tpx(), ...changes });
  // The test of missing variables compares English words, so the language must be set before a
  // list is read.
  set_intl(create_editor_intl({ intl_lang_name: 'en', tavlon_language: en_US.tavlon, blockly_language: {} }));
  // Local variables and styles are listed for this entity, so it decides what the menus below
  // contain.
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity, current_scene: SCENE }));
}

/** A menu as one reads it: values, "-" for a line; what has an image is marked with "*". */
const read = (options: DropdownOption[]) =>
  options.map((option) => {
    // Options come in two forms, an array with the value in second place or an object with a type.
    // Other types read as an empty text, so an unexpected one makes a comparison fail instead of
    // vanishing.
    if (Array.isArray(option)) return option[1];
    return option.type === 'basic' ? `${option.value}${option.icon ? '*' : ''}` : option.type === 'line' ? '-' : '';
  });

/**
 * An owner makes the variable local; without one it is global. The id serves as the name too.
 */
const variable = (id: string, type: string, owner?: string) =>
  ({ id, name: id, type, is_global: !owner, current_entity: owner }) as VariableRecord;

describe('variables', () => {
  // The order of the keys matters: the cases with an empty variable_order expect a before b.
  const variables = {
    a: variable('a', 'any'),
    own: variable('own', 'any', MASCOT),
    other: variable('other', 'any', 'another actor'),
    diary: variable('diary', 'list'),
    b: variable('b', 'any'),
  };

  test.each([
    ['any', ['b', 'own', 'a', 'other', 'diary'], ['__add_variable', '-', 'b', 'a', '-', 'own*']],
    ['any', [], ['__add_variable', '-', 'a', 'b', '-', 'own*']],
    ['list', [], ['__add_list', '-', 'diary']],
  ] as const)('of kind %s in the order %o', (kind, variable_order, menu) => {
    // In the first case b and a are global and keep the order given, own follows after a line,
    // other belongs to another actor, and diary is a list. The order is copied because the table
    // of cases is readonly.
    open({ variables, variable_order: [...variable_order] });
    expect(read(project_lists.get_variables_dropdown(kind))).toEqual(menu);
  });

  test('of an actor are found by its id', () => {
    open({ variables, variable_order: [] });
    // `__self` means the current entity, here the mascot. Global variables have no owner and are
    // not found this way, and an unknown id gives an empty list without a placeholder.
    const of = (id: string) => read(project_lists.get_entity_variables_dropdown('any', id, '#fff'));
    expect([of('__self'), of('another actor'), of('nobody')]).toEqual([['own*'], ['other*'], []]);
  });

  test('that are missing are called by their kind', () => {
    // The project opened before each test has no variables. A list is called by its word without
    // being asked; a variable only with the second argument.
    const texts = [
      project_lists.get_variables_dropdown('any'),
      project_lists.get_variables_dropdown('any', true),
      project_lists.get_variables_dropdown('list'),
    ].map((menu) => menu.map((option) => 'text' in option && [option.text, option.value]));
    expect(texts).toEqual([
      [
        ['', '__add_variable'],
        ['?', '?'],
      ],
      [
        ['', '__add_variable'],
        ['Variable', '?'],
      ],
      [
        ['', '__add_list'],
        ['List', '?'],
      ],
    ]);
  });
});

test('cloud variables stand by kind, the newest first', () => {
  // Entered from oldest to newest: p1 comes before p2 here and after it in the menu. The public
  // list is there to show that a kind not asked for is left out.
  const records = [
    ['p1', 'private'],
    ['open', 'public'],
    ['p2', 'private'],
    ['list', 'public_list'],
  ].map(([id, type]) => [id, { id, name: `cloud ${id}`, type }]);
  // With nothing to choose there is no line, just the entry for adding and the placeholder.
  expect(read(project_lists.get_cv_dropdown(['public']))).toEqual(['__add_cloud_var_public', '?']);
  open({ cloud_variables: Object.fromEntries(records) as Record<string, CloudVariableRecord> });
  expect(read(project_lists.get_cv_dropdown(['public', 'private']))).toEqual([
    '__add_cloud_var_public',
    '-',
    'open',
    '-',
    'p2*',
    'p1*',
  ]);
  expect(project_lists.get_variables_name_by_id('p1')).toBe('cloud p1');
  expect(project_lists.get_variables_name_by_id('gone', '[]')).toBe('[]');
});

test('the new project has its scene, its actor, their styles and "Hi"', () => {
  expect(project_lists.get_scenes()).toMatchObject({ scene_name_to_id: [{ value: SCENE }], selected_index: 0 });
  // The placeholder leads this list even though there is an actor.
  expect(read(project_lists.get_actors_current_scene())).toEqual(['?', MASCOT]);
  const { style_name_to_id, selected_index } = project_lists.get_styles_current_entity();
  const current = open_document().theatre.actors[MASCOT]?.current_style_id;
  // Compares ids, so it proves that the index belongs to the list returned with it.
  expect(style_name_to_id[selected_index]?.value).toBe(current);
  // The star only shows that an icon is set; reading the menu this way does not draw it.
  expect(read(project_lists.get_broadcasts())).toEqual(['__add_broadcast', 'Hi*']);
});

// Keys are counted from 9, so place 39 is key 48: 48 / 12 gives octave 4 with remainder 0, which
// is C. The numbered menu shows 40, as it counts from 1, but stores the same 39.
test('the note that blocks call 39 is the middle C', () => {
  expect(project_lists.get_notes_dropdown()[39]).toMatchObject({ text: 'C4', value: '39' });
  expect(project_lists.get_num_notes_dropdown()[39]).toMatchObject({ text: '40', value: '39' });
});
