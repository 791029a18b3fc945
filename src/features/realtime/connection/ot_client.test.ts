import { type Doc, type JSONOpList, moveOp } from 'ot-json1';
import { expect, test, vi } from 'vitest';
import { AckCode, apply_ops, rebase } from '#coll';
import { PROCEDURE_BLOCK_TYPES } from '#plyk';
import { OtClient } from './ot_client.ts';

const { DEF, CALL_NORETURN } = PROCEDURE_BLOCK_TYPES;

const CAT = ['theatre', 'actors', 'cat'];
const add_block = (id: string): JSONOpList => [...CAT, 'block_data_json', 'blocks', id, { i: {} }];
const write = (id: string, i: Doc): JSONOpList => [...CAT, 'block_data_json', 'blocks', id, 'x', { r: 1, i }];
const scripts = (blocks: Doc = {}) => ({ blocks, connections: {}, comments: {} });
const with_blocks = (blocks: Doc) => ({ theatre: { actors: { cat: { block_data_json: scripts(blocks) } } } });
const REFUSAL = { code: AckCode.WorkspaceReplaced, length: 0 };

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
    rejoin(shared: Doc, last_answer?: { id: string; code: number } | null) {
      const has_conflict = client.rejoin({ revision: 0, doc: shared as object, last_answer });
      editor.follow();
      expect(client.document).toEqual(editor.doc);
      return has_conflict;
    },
  };
  return editor;
}

test('what a refused message did to scripts goes out again, unless others have changed the same; at last without the lock', () => {
  const editor = start(with_blocks({ old: { x: 1 }, other: { x: 1 } }));
  editor.edit(write('old', 'mine'), 'cat');
  editor.edit(write('other', 'mine'), 'cat');
  editor.edit(['name', { i: 'Ours' }]);
  editor.relay(write('old', 'theirs'), add_block('theirs'));
  expect(editor.doc).toMatchObject(with_blocks({ old: { x: 'mine' } }));
  const second = editor.answer(REFUSAL);
  expect(second).toMatchObject({ revision: 2, ops: [['name', { i: 'Ours' }], write('other', 'mine')], lock: 'cat' });
  expect(editor.answer(REFUSAL)).toMatchObject({ ops: [write('other', 'mine')], lock: undefined });
  expect(editor.doc).toEqual({
    ...with_blocks({ old: { x: 'theirs' }, other: { x: 'mine' }, theirs: {} }),
    name: 'Ours',
  });
});

test.each([
  ['under way', 1, false],
  ['under way', 20, true],
  ['behind another message', 20, true],
  ['sent after another message', 20, true],
])('scripts %s have to give way after %i s: the user is asked first: %s', (place, seconds, is_asked) => {
  const editor = start(with_blocks({ old: { x: 1 } }));
  if (place !== 'under way') editor.edit(['name', { i: 'Ours' }]);
  editor.edit(write('old', 'mine'), 'cat');
  const now = performance.now();
  using _clock = vi.spyOn(performance, 'now').mockReturnValue(now + seconds * 1000);
  if (place === 'sent after another message') editor.answer({ code: AckCode.Ok, length: 1 });
  editor.client.applyServer({ op: [[write('old', 'theirs')]], user_id: 2 });
  editor.client.serverAck(place === 'behind another message' ? { code: AckCode.Ok, length: 1 } : REFUSAL);
  expect(editor.client.has_missed_ops).toBe(is_asked);
});

test('after a stall, the user is asked about an actor that somebody has deleted under their hands', () => {
  const editor = start();
  editor.edit(add_block('mine'), 'cat');
  const now = performance.now();
  using _clock = vi.spyOn(performance, 'now').mockReturnValue(now + 20_000);
  editor.client.applyServer({ op: [[[...CAT, { r: true }]]], user_id: 2 });
  expect(editor.client.serverAck({ code: AckCode.Ok, length: 0 })).toBe(true);
  expect(editor.client.has_missed_ops).toBe(true);
});

test('scripts of a refused message may have been edited and deleted meanwhile', () => {
  const editor = start();
  editor.edit(add_block('sent'), 'cat');
  editor.relay(add_block('theirs'));
  editor.relay(...rebase([[...CAT, { r: true }]], add_block('theirs')).own);
  editor.answer(REFUSAL);
  expect(editor.doc).toEqual({ theatre: { actors: {} } });
});

const base = {
  theatre: {
    actors: { cat: { x: 1, block_data_json: scripts() }, dog: { x: 1, block_data_json: scripts() } },
    scenes: {},
    scenes_order: ['a', 'b'],
  },
  midimusic: [['old', { vol: 1 }]],
};
const set = (path: string, i: Doc): JSONOpList => ['theatre', ...path.split('/'), { r: true, i }];
const add_script = add_block('new');
const add_scene = (id: string, at = 0): JSONOpList => ['theatre', 'scenes_order', at, { i: id }];
const add_actor = (id: string, name: string): JSONOpList => ['theatre', 'actors', id, { i: { name } }];
const remove_cat: JSONOpList = ['theatre', 'actors', 'cat', { r: true }];
const move_scene = moveOp(['theatre', 'scenes_order', 0], ['theatre', 'scenes_order', 1]) as JSONOpList;
const after = (...ops: JSONOpList[]) => apply_ops(base, ops);
const with_scenes = (...scenes_order: string[]) => ({ ...base, theatre: { ...base.theatre, scenes_order } });
const with_pieces = (...ids: string[]) => ({ ...base, midimusic: ids.map((id) => [id, { vol: 1 }]) });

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
    add_script,
    after(set('actors/cat/x', 3)),
    after(set('actors/cat/x', 3), add_script),
    false,
  ],
  ['one list', add_scene('mine', 1), with_scenes('b', 'theirs'), with_scenes('mine', 'b', 'theirs'), false],
  [
    'the pieces of music',
    ['midimusic', 1, { i: ['mine', { vol: 1 }] }],
    with_pieces('theirs', 'old'),
    with_pieces('theirs', 'old', 'mine'),
    false,
  ],
  [
    'one piece of music and the list',
    ['midimusic', 0, 1, 'vol', { r: 1, i: 2 }],
    with_pieces('theirs', 'old'),
    apply_ops(with_pieces('theirs', 'old'), [['midimusic', 1, 1, 'vol', { r: 1, i: 2 }]]),
    false,
  ],
  [
    'the actors, with one name for two new ones',
    add_actor('mine', 'Bird'),
    after(add_actor('theirs', 'Bird')),
    after(add_actor('theirs', 'Bird'), add_actor('mine', 'Bird(1)')),
    false,
  ],
  ['the same, alike', remove_cat, after(remove_cat), after(remove_cat), false],
  ['one value', set('actors/cat/x', 2), after(set('actors/cat/x', 3)), after(set('actors/cat/x', 3)), true],
  ['an actor that is gone', set('actors/cat/x', 2), after(remove_cat), after(remove_cat), true],
  ['the scripts of one actor', add_script, after(add_block('theirs')), after(add_block('theirs'), add_script), false],
])('without a connection, two people have changed %s', (_, mine, shared, merged, has_conflict) => {
  const editor = start(base);
  editor.edit(mine);
  expect(editor.rejoin(shared, null)).toBe(has_conflict);
  expect(editor.doc).toEqual(merged);
});

const add_backdrop: JSONOpList[] = [
  ['theatre', 'styles', 'new', { i: { url: 'theirs' } }],
  ['theatre', 'scenes', 'b', 'styles', 1, { i: 'new' }],
];

test.each<[string, JSONOpList[]]>([
  ['its place', [set('actors/cat/x', 2)]],
  ['its drawing', [set('styles/cat', { url: 'theirs' })]],
  ['the backdrops of a scene', add_backdrop],
])(
  'a friend has changed %s, which the user has deleted without a connection: all deletions are taken back',
  (_, theirs) => {
    const dog = ['theatre', 'actors', 'dog', 'block_data_json'];
    const hung = {
      blocks: { 1: { fields: { OF: 'cat', TEXT: 'Hi' } }, 2: {}, 3: {}, 4: {} },
      connections: { 1: { 3: {} }, 2: {} },
      comments: {},
    };
    const doc = after(
      [...dog, { r: true, i: hung }],
      ['theatre', 'styles', { i: { cat: { url: '' }, b: { url: '' } } }],
      ['theatre', 'scenes', { r: true, i: { a: { styles: [] }, b: { styles: ['b'] } } }],
      ['theatre', 'actors', 'cat', 'name', { i: 'Cat' }],
      ['broadcasts', { i: { b: ['Hi'] } }],
    );
    const scripts_of_dog: JSONOpList[] = [
      [...dog, 'blocks', '1', 'fields', 'TEXT', { r: true, i: '?' }],
      [...dog, 'connections', '1', '3', { r: true }],
      [...dog, 'connections', '2', '3', { i: {} }],
      [...dog, 'blocks', '4', { r: true }],
    ];
    const editor = start(doc);
    for (const op of scripts_of_dog) editor.edit(op);
    editor.edit([...dog, 'blocks', '1', 'fields', 'OF', { r: true, i: '?' }]);
    for (const path of [
      CAT,
      ['theatre', 'styles', 'cat'],
      ['theatre', 'styles', 'b'],
      ['theatre', 'scenes', 'b'],
      ['theatre', 'scenes_order', 1],
      ['broadcasts', 'b'],
    ])
      editor.edit([...path, { r: true }]);
    editor.edit(add_actor('new cat', 'Cat'));
    expect(editor.rejoin(apply_ops(doc, theirs), null)).toBe(true);
    expect(editor.doc).toEqual(apply_ops(doc, [...theirs, ...scripts_of_dog, add_actor('new cat', 'Cat(1)')]));
  },
);

const add_record = (actor: string, id: string, type: string, NAME = 'jump', disabled?: true): JSONOpList => {
  const mutation = type === CALL_NORETURN ? `<mutation name="${NAME}"/>` : '';
  const record = { id, type, fields: { NAME }, mutation, ...(disabled && { disabled }) };
  return ['theatre', 'actors', actor, 'block_data_json', 'blocks', id, { i: record }];
};

test('without a connection, two people have made functions of one name: each calls their own', () => {
  const editor = start(base);
  const theirs = [add_record('cat', 'their function', DEF), add_record('cat', 'their call', CALL_NORETURN)];
  editor.edit(add_record('cat', 'my function', DEF));
  editor.edit(add_record('dog', 'my call', CALL_NORETURN));
  expect(editor.rejoin(after(...theirs), null)).toBe(false);
  const mine = [add_record('cat', 'my function', DEF, 'jump2'), add_record('dog', 'my call', CALL_NORETURN, 'jump2')];
  expect(editor.doc).toEqual(after(...theirs, ...mine));
});

test('without a connection, somebody calls a function that a co-editor deletes: the call is off', () => {
  const editor = start(after(add_record('cat', 'function', DEF)));
  for (const actor of ['cat', 'dog']) editor.edit(add_record(actor, 'call', CALL_NORETURN));
  expect(editor.rejoin(base, null)).toBe(false);
  expect(editor.doc).toEqual(after(...['cat', 'dog'].map((a) => add_record(a, 'call', CALL_NORETURN, 'jump', true))));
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
    [add_scene('new'), add_script],
    REFUSED,
    with_scenes('new', 'a', 'b'),
    apply_ops(with_scenes('new', 'a', 'b'), [add_script]),
    false,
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

const add_image = (id: string, url: string): JSONOpList => ['theatre', 'styles', id, { i: { url } }];

test('the URLs of offline images, of which one may have an empty id, change nothing else', () => {
  const { client } = start(base);
  client.applyClient({ ops: [add_image('', ''), add_image('new', ''), add_scene('new')] });
  client.add_urls(new Map(['', 'new'].map((id) => [id, { url: `of ${id}`, cdn_url: '' }])));
  const with_url = (id: string) => add_image(id, `of ${id}`);
  expect(client.next_message()?.ops).toMatchObject([with_url(''), with_url('new'), add_scene('new')]);
});

test('an image that was made while a document loaded gets its URL there, too', () => {
  const { client } = start(base);
  const loading = client.open();
  client.applyClient({ ops: [add_image('new', '')] });
  client.has_opened(loading);
  client.add_urls(new Map([['new', { url: 'of new', cdn_url: '' }]]));
  expect(client.next_change(false)?.ops).toMatchObject([add_image('new', 'of new')]);
});
