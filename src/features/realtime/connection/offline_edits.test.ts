import type { JSONOpList } from 'ot-json1';
import { expect, test } from 'vitest';
import { OfflineEdits } from './offline_edits.ts';

const actor = (x: number, block_data_json = {}) => ({ x, block_data_json });
const base = { theatre: { actors: { cat: actor(1), dog: actor(1) }, scenes_order: ['a', 'b'], styles: {} } };
type Theatre = Partial<(typeof base)['theatre']>;

const move_cat = ['theatre', 'actors', 'cat', 'x', { r: 1, i: 2 }];
const add_block = ['theatre', 'actors', 'cat', 'block_data_json', 'new', { i: {} }];
const add_scene = ['theatre', 'scenes_order', 2, { i: 'c' }];
const add_image = ['theatre', 'styles', 'new', { i: { url: '' } }];

test.each<[string, JSONOpList, Theatre, boolean]>([
  ['a move, with another actor moved', move_cat, { actors: { dog: actor(9), cat: actor(1) } }, true],
  ['a move, with the same actor moved', move_cat, { actors: { cat: actor(3), dog: actor(1) } }, false],
  ['a move, with the actor gone', move_cat, { actors: { dog: actor(1) } as never }, false],
  ['a block, with the actor moved', add_block, { actors: { cat: actor(3), dog: actor(1) } }, true],
  ['a block, with another block there', add_block, { actors: { cat: actor(1, { other: {} }), dog: actor(1) } }, false],
  ['a scene, with the scenes in another order', add_scene, { scenes_order: ['b', 'a'] }, false],
  ['an image without a URL', add_image, {}, false],
])('%s: fits on what the others have now?', (_, op, theirs, fits) => {
  const offline = new OfflineEdits(base);
  offline.add({ ops: [op, ['extra', 'current_drag', { r: '', i: 'actor' }]] });
  expect(offline.on_top_of({ theatre: { ...base.theatre, ...theirs } }, []) !== undefined).toBe(fits);
});

test('scripts that a co-editor holds by now take no offline edits', () => {
  const offline = new OfflineEdits(base);
  offline.add({ ops: [add_block], lock: 'cat' });
  const held = (id: string) => [{ type: 'ws', id, user_id: 7 }];
  expect(offline.on_top_of(base, held('cat'))).toBeUndefined();
  expect(offline.on_top_of(base, held('dog'))).toMatchObject({
    theatre: { actors: { cat: { block_data_json: { new: {} } } } },
  });
});
