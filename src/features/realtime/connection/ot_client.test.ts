import { type Doc, type JSONOpList, moveOp } from 'ot-json1';
import { expect, test } from 'vitest';
import { AckCode, apply_ops, rebase } from '#coll';
import { OtClient } from './ot_client.ts';

const CAT = ['theatre', 'actors', 'cat'];
const add_block = (id: string): JSONOpList => [...CAT, 'block_data_json', 'blocks', id, { i: {} }];
const with_blocks = (blocks: Doc) => ({ theatre: { actors: { cat: { block_data_json: { blocks } } } } });
const refusal = (ws_data?: Doc) => ({
  code: AckCode.WorkspaceReplaced,
  length: 0,
  current_data: { type: 'ws', data: { ws_data } },
});

/** An open document that follows at once. */
function start(doc: Doc = with_blocks({})) {
  const client = new OtClient(doc as object, 0, true);
  const editor = {
    doc,
    client,
    follow() {
      for (let change = client.next_change(false); change; change = client.next_change(false))
        editor.doc = apply_ops(editor.doc, change.ops);
    },
    edit(op: JSONOpList, lock?: string) {
      editor.doc = apply_ops(editor.doc, [op]);
      client.applyClient({ ops: [op], lock });
      return client.next_message();
    },
    relay(...ops: JSONOpList[]) {
      client.applyServer({ op: [ops], user_id: 2 });
      editor.follow();
    },
    answer(ack: Parameters<OtClient['serverAck']>[0]) {
      client.serverAck(ack);
      editor.follow();
      return client.next_message();
    },
    rejoin(shared: Doc, last_answer?: { id: string; code: number } | null, locks: string[] = []) {
      const held = locks.map((id) => ({ type: 'ws', id, user_id: 7 }));
      const has_conflict = client.rejoin({ revision: 0, doc: shared as object, last_answer }, held);
      editor.follow();
      expect(client.document).toEqual(editor.doc);
      return has_conflict;
    },
  };
  return editor;
}

test('a refused workspace takes the holder’s scripts; what was buffered for it goes, the rest is sent', () => {
  const editor = start();
  editor.edit(add_block('sent'), 'cat');
  editor.edit(add_block('buffered'), 'cat');
  editor.edit(['name', { i: 'Ours' }]);
  editor.relay(add_block('theirs'));
  const next = editor.answer(refusal({ blocks: { theirs: {} } }));
  expect(editor.doc).toEqual({ ...with_blocks({ theirs: {} }), name: 'Ours' });
  expect(next).toMatchObject({ revision: 1, ops: [['name', { i: 'Ours' }]] });
});

test('relays wait for the answer about a lock: they must not meet an edit that the server has dropped', () => {
  const editor = start();
  const delete_old = [...CAT, 'block_data_json', 'blocks', 'old', { r: true }];
  editor.relay(add_block('old'));
  editor.edit(delete_old, 'cat');
  editor.edit(add_block('buffered'), 'cat');
  editor.relay(delete_old, add_block('theirs'));
  expect(editor.doc).toEqual(with_blocks({ buffered: {} }));
  expect(editor.answer(refusal({ blocks: { theirs: {} } }))).toBeUndefined();
  expect(editor.doc).toEqual(with_blocks({ theirs: {} }));
});

test('a refused workspace may have been edited and deleted meanwhile', () => {
  const editor = start();
  editor.edit(add_block('sent'), 'cat');
  editor.relay(add_block('theirs'));
  editor.relay(...rebase([[...CAT, { r: true }]], add_block('theirs')).own);
  editor.answer(refusal());
  expect(editor.doc).toEqual({ theatre: { actors: {} } });
});

const base = {
  theatre: {
    actors: { cat: { x: 1, block_data_json: {} }, dog: { x: 1, block_data_json: {} } },
    scenes_order: ['a', 'b'],
  },
};
const set = (path: string, i: Doc): JSONOpList => ['theatre', ...path.split('/'), { r: true, i }];
const add_script = (actor: string): JSONOpList => ['theatre', 'actors', actor, 'block_data_json', 'new', { i: {} }];
const add_scene = (id: string, at = 0): JSONOpList => ['theatre', 'scenes_order', at, { i: id }];
const remove_cat: JSONOpList = ['theatre', 'actors', 'cat', { r: true }];
const move_scene = moveOp(['theatre', 'scenes_order', 0], ['theatre', 'scenes_order', 1]) as JSONOpList;
const after = (...ops: JSONOpList[]) => apply_ops(base, ops);
const with_scenes = (...scenes_order: string[]) => ({ theatre: { ...base.theatre, scenes_order } });

test.each<[string, JSONOpList, Doc, Doc, boolean]>([
  [
    'other actors',
    set('actors/cat/x', 2),
    after(set('actors/dog/x', 9)),
    after(set('actors/dog/x', 9), set('actors/cat/x', 2)),
    false,
  ],
  [
    'an actor and its scripts',
    add_script('cat'),
    after(set('actors/cat/x', 3)),
    after(set('actors/cat/x', 3), add_script('cat')),
    false,
  ],
  ['one list', add_scene('mine', 1), with_scenes('b', 'theirs'), with_scenes('mine', 'b', 'theirs'), false],
  ['the same, alike', remove_cat, after(remove_cat), after(remove_cat), false],
  ['one value', set('actors/cat/x', 2), after(set('actors/cat/x', 3)), after(set('actors/cat/x', 3)), true],
  ['an actor that is gone', set('actors/cat/x', 2), after(remove_cat), after(remove_cat), true],
  [
    'the scripts of one actor',
    add_script('cat'),
    after(set('actors/cat/block_data_json', { theirs: {} })),
    after(set('actors/cat/block_data_json', { theirs: {} })),
    true,
  ],
])('without a connection, two people have changed %s', (_, mine, shared, merged, has_conflict) => {
  const editor = start(base);
  editor.edit(mine);
  expect(editor.rejoin(shared, null)).toBe(has_conflict);
  expect(editor.doc).toEqual(merged);
});

test('scripts that a co-editor holds by now take no offline edits, and all else does', () => {
  for (const [holds, has_conflict] of [
    ['dog', false],
    ['cat', true],
  ] as const) {
    const editor = start(base);
    editor.edit(add_script('cat'), 'cat');
    editor.edit(set('actors/cat/x', 2));
    expect(editor.rejoin(base, null, [holds])).toBe(has_conflict);
    expect(editor.doc).toEqual(after(set('actors/cat/x', 2), ...(has_conflict ? [] : [add_script('cat')])));
    expect(editor.client.next_message()?.lock).toBe(has_conflict ? undefined : 'cat');
  }
});

const OK = AckCode.Ok;
const REFUSED = AckCode.WorkspaceReplaced;

test.each<[string, JSONOpList[], number | null | undefined, Doc, Doc, boolean]>([
  ['has arrived', [add_scene('new')], OK, with_scenes('new', 'a', 'b'), with_scenes('new', 'a', 'b'), false],
  ['is lost', [add_scene('new')], null, base, with_scenes('new', 'a', 'b'), false],
  [
    'has arrived, and others went on',
    [set('actors/cat/x', 2)],
    OK,
    after(set('actors/cat/x', 3)),
    after(set('actors/cat/x', 3)),
    false,
  ],
  [
    'has arrived without the scripts that a co-editor held',
    [add_scene('new'), add_script('cat')],
    REFUSED,
    with_scenes('new', 'a', 'b'),
    with_scenes('new', 'a', 'b'),
    true,
  ],
  [
    'has arrived, which no one tells',
    [add_scene('new')],
    undefined,
    with_scenes('new', 'a', 'b'),
    with_scenes('new', 'a', 'b'),
    false,
  ],
  ['may be lost', [add_scene('new')], undefined, base, base, true],
  [
    'may have moved what others move',
    [move_scene],
    undefined,
    with_scenes('b', 'c', 'a'),
    with_scenes('b', 'c', 'a'),
    true,
  ],
])('the message under way %s', (_, ops, code, shared, merged, has_conflict) => {
  const editor = start(base);
  const [first = [], ...others] = ops;
  editor.doc = apply_ops(editor.doc, ops);
  editor.client.applyClient({ ops: [first, ...others], lock: 'cat' });
  const { id = '' } = editor.client.next_message() ?? {};
  editor.edit(set('actors/dog/x', 5));
  expect(editor.rejoin(shared, typeof code === 'number' ? { id, code } : code)).toBe(has_conflict);
  expect(editor.doc).toEqual(apply_ops(merged, [set('actors/dog/x', 5)]));
});
