import { type Doc, insertOp, type JSONOpList } from 'ot-json1';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { apply_ops, rebase } from '#coll';
import type { BlockRecord } from '#plyk';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { open_document } from '../open_document.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { MASCOT, open_project, SCENE } from '../testing/open_project.ts';
import { action_set_current_theatre_entity_state } from '../theatre/theatre_actions.ts';
import { BroadcastManager } from './broadcast_manager.ts';
import { check_broadcast_name } from './broadcast_names.ts';

const NEW_SCENE = '00000000-0000-4000-8000-000000000000';
const show_scene = (id: string) =>
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: id, current_scene: id }));

let manager: BroadcastManager;

project_doc_adapter.registerEffects(
  {
    pick: { 'broadcasts/:id/:d': ({ path }) => manager.remove_broadcast_effect(String(path[1])) },
    drop: {
      'broadcasts/:id/:d': ({ op, path }) =>
        manager.add_broadcast_effect(String(path[1]), String(op.i), Number(path[2])),
      'broadcasts/:id': ({ op, path }) => manager.update_broadcast_effect(String(path[1]), op.i as string[]),
    },
    edit: {},
  },
  'test',
);

beforeEach(() => {
  manager = new BroadcastManager();
  manager.load_broadcasts_from_tpx(open_project());
  show_scene(SCENE);
});

/** Adds blocks to the mascot that send these names. */
function send(...names: string[]) {
  const [example] = Object.values(open_document().theatre.actors[MASCOT]?.block_data_json.blocks ?? {});
  project_doc_ops.block.mutation_update_action(MASCOT, {
    insert: names.map((name) => ({
      path: ['blocks', name],
      value: { ...example, type: 'broadcast_input', id: name, fields: { MESSAGE: name } } as BlockRecord,
    })),
  });
}

describe('the names of a scene', () => {
  test('are "Hi" until it has its own, and reading them adds none', () => {
    show_scene(NEW_SCENE);
    expect(manager.get()).toEqual(['Hi']);
    expect(Object.keys(manager.get_save_data())).toEqual([SCENE, 'toJSON']);
  });

  test('take in a new one, and whoever asked for it is told', () => {
    const asked = vi.fn();
    manager.add_broadcast('go', asked);
    expect(asked).toHaveBeenCalledExactlyOnceWith('go');
    expect(open_document().broadcasts[SCENE]).toEqual(['Hi', 'go']);
    expect(manager.get()).toEqual(['go', 'Hi']);
  });

  test('tell also when it is the first of its scene', () => {
    show_scene(NEW_SCENE);
    const asked = vi.fn();
    manager.add_broadcast('go', asked);
    expect(asked).toHaveBeenCalledExactlyOnceWith('go');
    expect(manager.get()).toEqual(['go']);
  });

  test('take in a new one once, however many scripts bring it before the lists follow the document', () => {
    const behind = new BroadcastManager();
    behind.load_broadcasts_from_tpx(open_document());
    for (const name of ['go', 'go']) behind.add_broadcast(name);
    expect(open_document().broadcasts[SCENE]).toEqual(['Hi', 'go']);
  });

  test('have "Hi" last, and lose it only when no script uses it, also after a run that found none in use', () => {
    manager.add_broadcast('old');
    manager.remove_unused_broadcasts();
    for (const name of ['go', 'new']) manager.add_broadcast(name);
    expect(manager.get()).toEqual(['new', 'go', 'Hi']);
    send('go', 'Hi');
    manager.remove_unused_broadcasts();
    expect(manager.get()).toEqual(['go', 'Hi']);
  });

  test('keep only those that scripts use when a run starts, and what a co-editor adds at that moment', () => {
    send('go', 'not in the list');
    for (const name of ['go', 'old']) manager.add_broadcast(name);
    const theirs = insertOp(['broadcasts', SCENE, 3], 'new') as JSONOpList;
    const with_theirs = apply_ops(open_document() as unknown as Doc, [theirs]);
    const ops: JSONOpList[] = [];
    onTestFinished(
      project_doc_adapter.observe({ edited: (list) => ops.push(...(list as JSONOpList[])), replaced() {} }),
    );
    manager.remove_unused_broadcasts();
    expect(open_document().broadcasts[SCENE]).toEqual(['go']);
    expect(manager.get()).toEqual(['go']);
    const moved = rebase(ops, theirs).own;
    expect(apply_ops(with_theirs, moved)).toMatchObject({ broadcasts: { [SCENE]: ['go', 'new'] } });
  });
});

test.each([
  ['go', 'existed'],
  ['  ', 'characters_cannnot_be_all_space'],
  ['a#b', 'invalid'],
  [' new ', undefined],
])('a new name %j is checked', (typed, error) => {
  expect(check_broadcast_name(typed, ['go'])).toBe(error && `dialogs/new_broadcast_dialog/name_error/${error}`);
});
