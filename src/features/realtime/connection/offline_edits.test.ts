import { type Doc, type JSONOpList, moveOp } from 'ot-json1';
import { expect, test } from 'vitest';
import { apply_ops } from '#coll';
import { OfflineEdits } from './offline_edits.ts';

const base = {
  theatre: {
    actors: { cat: { x: 1, block_data_json: {} }, dog: { x: 1, block_data_json: {} } },
    scenes_order: ['a', 'b'],
  },
};
const set = (path: string, i: Doc): JSONOpList => ['theatre', ...path.split('/'), { r: true, i }];
const add_block = (actor: string): JSONOpList => ['theatre', 'actors', actor, 'block_data_json', 'new', { i: {} }];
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
    add_block('cat'),
    after(set('actors/cat/x', 3)),
    after(set('actors/cat/x', 3), add_block('cat')),
    false,
  ],
  ['one list', add_scene('mine', 1), with_scenes('b', 'theirs'), with_scenes('mine', 'b', 'theirs'), false],
  ['the same, alike', remove_cat, after(remove_cat), after(remove_cat), false],
  ['one value', set('actors/cat/x', 2), after(set('actors/cat/x', 3)), after(set('actors/cat/x', 3)), true],
  ['an actor that is gone', set('actors/cat/x', 2), after(remove_cat), after(remove_cat), true],
  [
    'the scripts of one actor',
    add_block('cat'),
    after(set('actors/cat/block_data_json', { theirs: {} })),
    after(set('actors/cat/block_data_json', { theirs: {} })),
    true,
  ],
])('two people have changed %s', (_, mine, shared, merged, has_conflict) => {
  const offline = new OfflineEdits(base);
  offline.add({ ops: [mine, ['extra', 'current_drag', { r: '', i: 'actor' }]] });
  expect(offline.merge(shared, [])).toMatchObject({ doc: merged, has_conflict });
});

test.each<[string, JSONOpList[], Doc, Partial<ReturnType<OfflineEdits['merge']>>]>([
  ['has arrived', [add_scene('new')], with_scenes('new', 'a', 'b'), { missed: [], has_conflict: false }],
  ['is lost', [add_scene('new')], base, { missed: [], has_conflict: false }],
  ['has arrived, and others have gone on', [add_scene('new')], with_scenes('a', 'new', 'c'), { has_conflict: false }],
  ['has been overwritten, or is lost', [set('actors/cat/x', 2)], after(set('actors/cat/x', 3)), { has_conflict: true }],
  [
    'has arrived without the scripts that a co-editor held',
    [add_scene('new'), add_block('cat')],
    with_scenes('new', 'a', 'b'),
    { has_conflict: true },
  ],
  ['may have moved what others move', [move_scene], with_scenes('b', 'c', 'a'), { has_conflict: true }],
])('a message under way %s', (_, ops, shared, expected) => {
  const offline = new OfflineEdits(base, { ops }, [{ ops: [set('actors/dog/x', 5)] }]);
  const merge = offline.merge(shared, []);
  expect(merge).toMatchObject(expected);
  expect(merge.doc).toMatchObject({ theatre: { actors: { dog: { x: 5 } } } });
  const { scenes_order } = merge.doc.theatre;
  expect(new Set(scenes_order).size).toBe(scenes_order.length);
});

test('scripts that a co-editor holds by now take no offline edits, and all else does', () => {
  const offline = new OfflineEdits(base);
  offline.add({ ops: [add_block('cat'), set('actors/cat/x', 2)], lock: 'cat' });
  const held = (id: string) => [{ type: 'ws', id, user_id: 7 }];
  expect(offline.merge(base, held('dog'))).toMatchObject({ has_conflict: false, edits: [{ lock: 'cat' }] });
  const merge = offline.merge(base, held('cat'));
  expect(merge).toMatchObject({ has_conflict: true, edits: [{ lock: undefined }] });
  expect(merge.doc).toEqual(after(set('actors/cat/x', 2)));
});

test.each([
  ['has arrived', with_scenes('second', 'first', 'a', 'b')],
  ['is lost', base],
])('when the connection breaks again, what was sent again %s as a whole', (_, shared) => {
  const offline = new OfflineEdits(base, { ops: [add_scene('first')] }, [{ ops: [add_scene('second')] }]).as_sent();
  expect(offline.merge(shared, [])).toMatchObject({
    doc: with_scenes('second', 'first', 'a', 'b'),
    has_conflict: false,
  });
});
