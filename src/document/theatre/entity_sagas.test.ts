import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { connect_editor_parts, type EditorParts } from '../editor_parts.ts';
import type { ActorRecord, SceneRecord } from '../project_document.ts';
import { idle_parts } from '../testing/idle_parts.ts';
import {
  action_add_tpx_entity,
  action_reset_entities,
  action_select_entity,
  action_select_error_entity,
} from './entity_actions.ts';
import { entity_sagas } from './entity_sagas.ts';
import { action_set_full_screen, set_theatre_state } from './theatre_actions.ts';

const theatre = () => app_store.get_state().theatre_state;
const scripts = { blocks: {}, connections: {}, comments: {} };
const scene = (id: string, group_order: string[]) =>
  ({ id, group_order, styles: ['s'], workspace_offset: { x: 1, y: 2 } }) as unknown as SceneRecord;
const actor = (id: string) => ({ id, styles: ['s'], block_data_json: scripts }) as unknown as ActorRecord;

let calls: unknown[][] = [];
const note =
  (name: string, answer?: (...args: never[]) => unknown) =>
  (...args: never[]) => {
    calls.push([name, ...args]);
    return answer?.(...args);
  };

beforeAll(entity_sagas);

beforeEach(() => {
  connect_editor_parts({
    workspace_panel: {
      add_workspace: note('add_workspace', ({ id }: { id: string }) => expect(theatre().scenes[id]).toBeUndefined()),
      select_workspace_by_id: note('select_workspace'),
      clear: note('clear'),
    },
    procedures: { load_from_json: note('load_procedures') },
    block_errors: {
      unhighlight_error_block: note('unhighlight'),
      highlight_error_block: note('highlight', (id: string) => id !== 'gone'),
      show_block_error_notice: note('notice'),
    },
  } as unknown as Partial<EditorParts>);
  app_store.dispatch(action_reset_entities());
  app_store.dispatch(set_theatre_state({ scenes: {} }));
  calls = [];
  app_store.dispatch(
    action_add_tpx_entity({
      scenes: { sea: scene('sea', []), sky: scene('sky', ['g']) },
      actors: { bird: actor('bird') },
      groups: {
        g: { id: 'g', name: '', is_fold: false, is_group: false, actors: ['bird'], scene: 'sky', visible: true },
      },
      ...{
        styles: {},
        videos: {},
        scenes_order: ['sea', 'sky'],
        current_scene: 'sea',
        current_entity: 'sea',
        timer: {},
      },
    }),
  );
});

afterEach(() => {
  app_store.dispatch(action_set_full_screen({ full_screen: false }));
  connect_editor_parts(idle_parts);
});

test('a loaded theatre has its workspaces and procedures before the panels see it, and no scripts in the store', () => {
  expect(calls).toEqual([
    ['add_workspace', { id: 'sea', scope: 'scene', workspace_offset: { x: 1, y: 2 } }],
    ['add_workspace', { id: 'sky', scope: 'scene', workspace_offset: { x: 1, y: 2 } }],
    ['add_workspace', { id: 'bird', scope: 'sprite', workspace_offset: undefined }],
    ['load_procedures', scripts, false],
  ]);
  expect(theatre().actors.bird).toMatchObject({ current_style_id: 's', editable_in_tuition_mode: true });
  expect(theatre().actors.bird).not.toHaveProperty('block_data_json');
});

test.each([
  [false, [['select_workspace', 'bird', { with_loading: true }]]],
  [true, []],
])('selecting an actor keeps the scene and shows its scripts, but not in full screen (%s)', (full_screen, expected) => {
  app_store.dispatch(action_set_full_screen({ full_screen }));
  calls = [];
  app_store.dispatch(action_select_entity({ current_entity: 'bird' }));
  expect(theatre()).toMatchObject({ current_entity: 'bird', current_scene: 'sea' });
  expect(calls).toEqual(expected);
});

test('an error of an actor that is hidden from the class ends full screen, and shows the scripts of who is selected', () => {
  connect_editor_parts({ tuition: { ...idle_parts.tuition, can_edit_actor_in_tuition_mode: () => false } });
  app_store.dispatch(action_set_full_screen({ full_screen: true }));
  app_store.dispatch(action_select_entity({ current_entity: 'sky' }));
  calls = [];
  app_store.dispatch(action_select_error_entity({ error_entity: 'bird', block_id: 'b1' }));
  expect(theatre()).toMatchObject({ current_entity: 'sky', full_screen: false });
  expect(calls).toEqual([
    ['select_workspace', 'sky', { with_loading: true }],
    ['notice', '', undefined, undefined],
  ]);
});

test.each([
  ['b1', ['unhighlight', 'highlight', 'notice']],
  ['gone', ['unhighlight', 'highlight']],
])('an error at block %s takes the user to its actor', (block_id, expected) => {
  const warning = vi.spyOn(console, 'warn').mockImplementation(() => {});
  app_store.dispatch(action_set_full_screen({ full_screen: true }));
  calls = [];
  app_store.dispatch(action_select_error_entity({ error_entity: 'bird', block_id }));
  expect(theatre()).toMatchObject({ current_entity: 'bird', current_scene: 'sky', full_screen: false });
  const shown = calls.findLastIndex(([name]) => name === 'select_workspace');
  expect(calls[shown]).toEqual(['select_workspace', 'bird']);
  expect(calls.slice(shown + 1).map(([name]) => name)).toEqual(expected);
  expect(warning).toHaveBeenCalledTimes(block_id === 'gone' ? 1 : 0);
  warning.mockRestore();
});
