import { type Doc, insertOp, type JSONOpList, type as json1, moveOp, removeOp, replaceOp } from 'ot-json1';
import { afterEach, expect, test, vi } from 'vitest';
import { apply_ops } from '#coll';
import type { ProjectDocument } from '../project_document.ts';
import type { DocOp, DocOpList } from './doc_op.ts';
import { type EffectTable, ProjectDocAdapter } from './project_doc_adapter.ts';

const ACTOR = '11111111-1111-4111-8111-111111111111';
const SCENE = '22222222-2222-4222-8222-222222222222';

const small_document = () =>
  ({
    project_name: 'Race',
    size: { width: 620, height: 900 },
    theatre: {
      groups: {},
      scenes_order: [SCENE, 'b', 'c'],
      scenes: {},
      actors: { [ACTOR]: { id: ACTOR, name: 'Cat', styles: ['s'], block_data_json: { blocks: { b1: {} } } } },
      styles: { s: { id: 's', url: `data:image/png;base64,${'A'.repeat(200)}`, base64_url: 'data:,x' } },
    },
    variables: { [ACTOR]: { id: ACTOR, value: 0 } },
    audio: { a: { id: 'a', url: 'data:audio/mp3;base64,AA' } },
    audio_order: ['a'],
  }) as unknown as ProjectDocument;

function open_document() {
  const adapter = new ProjectDocAdapter();
  adapter.createDocFromTPX(small_document());
  const calls: string[] = [];
  const record = (name: string) => () => void calls.push(name);
  const listen = (table: Partial<EffectTable>) =>
    adapter.registerEffects({ pick: {}, drop: {}, edit: {}, ...table }, 'test');
  return { adapter, calls, record, listen };
}

afterEach(() => vi.restoreAllMocks());

test('a document is held without image and sound data', () => {
  const { adapter } = open_document();
  expect(adapter.getDoc()?.theatre.styles.s).toEqual({ id: 's', url: '', base64_url: '' });
  expect(adapter.getDoc()?.audio.a?.url).toBe('data:audio/mp3;base64,AA');
  expect(adapter.getDoc()?.extra).toEqual({ current_drag: '', current_toolbox: '', user_state: {} });
});

const name_path = ['theatre', 'actors', ACTOR, 'name'];
test('a document is held without entries that no record stands behind, unless co-editors hold it too', () => {
  const actors = { cat: { id: 'cat', styles: ['gone', 'a'] } };
  const groups = {
    alone: { is_group: false, actors: ['gone'] },
    empty: { is_group: true, actors: ['gone'] },
    cat: { is_group: false, actors: ['gone', 'cat'] },
  };
  const scenes = { sea: { styles: ['a'], group_order: ['gone', 'alone', 'cat', 'empty'] } };
  const broken = {
    theatre: { actors, groups, scenes, scenes_order: ['sea'], styles: { a: { id: 'a', url: '' } } },
    audio: { song: { id: 'song', url: '' } },
    audio_order: ['gone', 'song'],
  } as unknown as ProjectDocument;
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { adapter } = open_document();
  adapter.createDocFromTPX(broken);
  expect(adapter.getDoc()).toMatchObject({
    theatre: {
      actors: { cat: { styles: ['a'] } },
      groups: { cat: { actors: ['cat'] }, empty: { actors: [] } },
      scenes: { sea: { group_order: ['cat', 'empty'] } },
    },
    audio_order: ['song'],
  });
  expect(log).toHaveBeenCalled();
  adapter.createDocFromTPX(broken, true);
  expect(adapter.getDoc()).toMatchObject({ theatre: { groups, scenes }, audio_order: ['gone', 'song'] });
});

test.each<[string, DocOp, string[]]>([
  ['a renamed actor', replaceOp(name_path, true, 'Dog'), ['name in']],
  ['a replaced actor', replaceOp(name_path.slice(0, 3), true, {}), ['actor out replaced', 'actor in']],
  ['a removed actor', removeOp(name_path.slice(0, 3)), ['actor out']],
  ['a moved scene', moveOp(['theatre', 'scenes_order', 0], ['theatre', 'scenes_order', 2]), ['order out', 'order in']],
  ['a place no effect names', insertOp(['theatre', 'actors', ACTOR, 'draggable'], true), []],
  [
    'several changes in one operation, removals first',
    json1.compose(replaceOp(name_path, true, 'Dog') as never, removeOp(['theatre', 'scenes_order', 0]) as never),
    ['order out', 'name in'],
  ],
])('effects of %s', (_, op, expected) => {
  const { adapter, calls, record, listen } = open_document();
  listen({
    pick: {
      'theatre/actors/:id': ({ op }) => calls.push(op.is_pure_remove ? 'actor out' : 'actor out replaced'),
      'theatre/scenes_order/:d': record('order out'),
    },
    drop: {
      'theatre/actors/:id': record('actor in'),
      'theatre/actors/:id/name': record('name in'),
      'theatre/scenes_order/:d': record('order in'),
    },
  });
  adapter.applyOpFromIDE([op]);
  expect(calls).toEqual(expected);
});

test.each(['s', '7', 'name'])('a record with the id "%s" has its effects like any other', (id) => {
  const { adapter, calls, record, listen } = open_document();
  listen({ pick: { 'variables/:id': record('out') }, drop: { 'variables/:id/name': record('renamed') } });
  adapter.applyOpFromIDE([insertOp(['variables', id], { id }), insertOp(['variables', id, 'name'], 'score')]);
  adapter.applyOpFromIDE([removeOp(['variables', id])]);
  expect(calls).toEqual(['renamed', 'out']);
});

test('effects see the document after the whole list, and unset operations are skipped', () => {
  const { adapter, listen } = open_document();
  const seen: unknown[] = [];
  listen({ drop: { project_name: () => seen.push(adapter.getDoc()?.size) } });
  adapter.applyOpFromIDE([
    replaceOp(['project_name'], true, 'Maze'),
    undefined,
    null,
    replaceOp(['size', 'width'], true, 1),
  ]);
  expect(seen).toEqual([{ width: 1, height: 900 }]);
});

test('a list that cannot be applied as a whole changes nothing, runs no effect and is logged', () => {
  const { adapter, calls, record, listen } = open_document();
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  listen({ drop: { project_name: record('renamed') } });
  const before = adapter.getDoc();
  const ops: DocOpList = [replaceOp(['project_name'], true, 'Maze'), removeOp(['variables', SCENE])];
  adapter.applyOpFromIDE(ops);
  expect(adapter.getDoc()).toBe(before);
  expect(calls).toEqual([]);
  expect(log).toHaveBeenCalledWith('applyOpFromIDE error', expect.any(Error), ops);
});

test('an effect that fails keeps no other from following the document', () => {
  const { adapter, calls, record, listen } = open_document();
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const fail = () => {
    throw new Error('no such actor');
  };
  listen({ drop: { project_name: fail, 'theatre/actors/:id/name': record('renamed') } });
  adapter.applyOpFromIDE([replaceOp(['project_name'], true, 'Maze'), replaceOp(name_path, true, 'Dog')]);
  expect(calls).toEqual(['renamed']);
  expect(log).toHaveBeenCalledTimes(1);
});

test('only the branches that change are copied', () => {
  const { adapter } = open_document();
  const before = adapter.getDoc();
  adapter.applyOpFromIDE([replaceOp(name_path, true, 'Dog')]);
  const after = adapter.getDoc();
  expect(before?.theatre.actors[ACTOR]?.name).toBe('Cat');
  expect(after?.theatre.styles).toBe(before?.theatre.styles);
  expect(after?.theatre.actors[ACTOR]?.block_data_json).toBe(before?.theatre.actors[ACTOR]?.block_data_json);
});

test.each(['applyOpFromIDE', 'applyOpFromServer'] as const)('an effect of %s sees the document before', (apply) => {
  const { adapter, listen } = open_document();
  const removed: unknown[] = [];
  listen({ pick: { 'variables/:id': ({ before }) => removed.push(before.variables[ACTOR]) } });
  adapter[apply]([insertOp(['variables', 'b'], {}), removeOp(['variables', ACTOR])]);
  expect(removed).toEqual([{ id: ACTOR, value: 0 }]);
  expect(adapter.getDoc()?.variables).toEqual({ b: {} });
});

test('the editor cannot follow an actor that comes before its scene', () => {
  const { adapter, listen } = open_document();
  listen({ drop: { 'theatre/actors/:id': () => {}, 'theatre/scenes/:id': () => {} } });
  const ops = [insertOp(['theatre', 'scenes', 'sea'], {}), insertOp(['theatre', 'actors', 'fish'], { scene: 'sea' })];
  expect(adapter.can_follow(ops as JSONOpList[])).toBe(true);
  expect(adapter.can_follow(ops.toReversed() as JSONOpList[])).toBe(false);
});

test('two tables cannot claim the same place', () => {
  const { adapter, record } = open_document();
  const table = { pick: {}, drop: { 'audio/:id': record('') }, edit: {} };
  adapter.registerEffects(table, 'audio');
  expect(() => adapter.registerEffects(table, 'sounds')).toThrow(
    /sounds is trying .* drop - audio\/:id, .* by audio\./,
  );
});

test('a list of operations does what json1 does with one after the other, and leaves the document before as it was', () => {
  const doc: Doc = { a: { b: { c: 1 }, list: [1] }, d: {} };
  const before = structuredClone(doc);
  const ops = [
    insertOp(['a', 'new'], { x: 1 }),
    replaceOp(['a', 'new', 'x'], 1, 2),
    json1.compose(removeOp(['a', 'b', 'c']), insertOp(['d', 'e'], {})),
    insertOp(['a', 'list', 0], 0),
    moveOp(['a', 'b'], ['d', 'b']),
    removeOp(['a', 'new']),
  ];
  expect(apply_ops(doc, ops)).toEqual(ops.reduce((changed: Doc, op) => json1.apply(changed, op) as Doc, before));
  expect(doc).toEqual(before);
  expect(() => apply_ops(doc, [insertOp(['a'], 1)])).toThrow();
});
