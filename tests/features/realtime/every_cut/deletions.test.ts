import type { JSONOpList } from 'ot-json1';
import { expect, test, vi } from 'vitest';
import { apply_ops, record_defaults } from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import { MASCOT, SCENE } from '#document/testing/open_project.ts';
import { Friend, lasting, OneProcess } from '../one_process.ts';
import { join_both, test_every_cut } from './cuts.ts';
import {
  add_actor,
  add_block,
  blocks,
  compose,
  delete_actor,
  delete_scene,
  mark,
  marks,
  project,
  two_scenes,
  with_actor,
  with_list,
  with_piece,
  write_list,
} from './edits.ts';

test_every_cut({
  'one deletes an actor and a scene offline, in which the other goes on': {
    doc: with_actor('old', two_scenes),
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(...delete_actor(a, 'old')),
      (a) => a.edit(...delete_scene(a, 'empty')),
      (a) => a.edit(mark('a')),
      (_, b) => b.edit(add_block('actors', 'old', 'b')),
      (_, b) => b.edit(add_block('scenes', 'empty', 'b')),
      'calm',
      (a) => a.go_online(),
      (_, b) => b.edit(mark('b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['edits_lost']);
      expect(marks(doc)).toEqual(['a', 'b']);
      const { scenes_order, groups, scenes } = doc.theatre;
      expect(scenes_order).toEqual([SCENE, 'empty']);
      expect(scenes[SCENE]?.group_order.map((id) => groups[id]?.actors)).toEqual([['old'], [MASCOT]]);
      expect([blocks(doc, 'actors', 'old'), blocks(doc, 'scenes', 'empty')]).toMatchObject([
        expect.arrayContaining(['b']),
        expect.arrayContaining(['b']),
      ]);
    },
  },
  'one deletes an actor just as the other goes on with it': {
    doc: with_actor('old'),
    acts: [
      ...join_both,
      (_, b) => b.edit(add_block('actors', 'old', 'b')),
      (a) => a.edit(...delete_actor(a, 'old')),
      (a) => a.edit(mark('a')),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['edits_lost']);
      expect(marks(doc)).toEqual(['a']);
      expect(blocks(doc, 'actors', 'old')).toContain('b');
    },
  },
  'one deletes a scene offline, into which the other puts an actor': {
    doc: two_scenes,
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(...delete_scene(a, 'empty')),
      (_, b) => b.edit(...add_actor('new', 'empty')),
      'calm',
      (a) => a.go_online(),
    ],
    check({ theatre }, heard) {
      expect(heard).toEqual(['edits_lost']);
      expect(theatre.scenes_order).toEqual([SCENE, 'empty']);
      expect([theatre.actors.new?.scene, theatre.scenes.empty?.group_order]).toEqual(['empty', ['new group']]);
    },
  },
  'one deletes a scene just as the other puts an actor into it': {
    doc: two_scenes,
    acts: [
      ...join_both,
      (_, b) => b.edit(...add_actor('new', 'empty')),
      (a) => a.edit(...delete_scene(a, 'empty')),
      (a) => a.edit(mark('a')),
    ],
    check({ theatre }, heard) {
      expect(heard).toEqual(['edits_lost']);
      expect(theatre.scenes_order).toEqual([SCENE, 'empty']);
      expect([theatre.actors.new?.scene, theatre.scenes.empty?.group_order]).toEqual(['empty', ['new group']]);
    },
  },
  'both delete one of the last two scenes': {
    doc: two_scenes,
    acts: [
      ...join_both,
      (a) => a.edit(mark('a1')),
      (a) => a.edit(...delete_scene(a, 'empty')),
      (a) => a.edit(mark('a2')),
      (_, b) => b.edit(mark('b1')),
      (_, b) => b.edit(...delete_scene(b, SCENE)),
      (_, b) => b.edit(mark('b2')),
    ],
    check({ theatre, toolbox_order }, heard) {
      expect(heard).toEqual(['edits_lost']);
      expect([...toolbox_order].sort()).toEqual(['a1', 'a2', 'b1', 'b2']);
      const [left = ''] = theatre.scenes_order;
      const { scenes, actors, groups } =
        left === SCENE ? project.theatre : { ...two_scenes.theatre, actors: {}, groups: {} };
      expect(theatre).toMatchObject({ scenes_order: [left], scenes: { [left]: scenes[left] }, actors, groups });
    },
  },
});

const draw = (i: string): JSONOpList => ['theatre', 'styles', 'old style', 'url', { r: true, i }];
const add_variable: JSONOpList = [
  'variables',
  'new',
  { i: { ...record_defaults.variable(), id: 'new', is_global: false, current_entity: 'old' } },
];
const delete_style: JSONOpList = ['theatre', 'styles', 'old style', { r: true }];

test.each([
  ['the rows of a list', with_list, write_list('old', 'new'), () => [['variables', 'list', { r: true }]]],
  ['a piece of music', with_piece, compose('new'), () => [['midimusic', 0, { r: true }]]],
  ['a drawing', with_actor('old'), draw('new'), (b: Friend) => [...delete_actor(b, 'old'), delete_style]],
  ['a sprite with a new variable', with_actor('old'), add_variable, (b: Friend) => delete_actor(b, 'old')],
])('%s: a friend who deletes it without having seen what is new, and leaves, takes nothing away', async (...story) => {
  const [, doc, go_on, deletion] = story;
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const work = new OneProcess(doc);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.edit(go_on);
  b.edit(...(deletion(b) as JSONOpList[]));
  // Both are on their way.
  await null;
  await work.next('a sends');
  await work.next('b sends');
  b.reload();
  await work.calm_down();
  const { extra: _, ...expected } = lasting(apply_ops(doc, [go_on]));
  expect(work.document).toEqual(expected);
});

const drawings = ({ theatre }: ProjectDocument) =>
  theatre.actors.old?.styles.map((id) => String(theatre.styles[id]?.url));
const instruments = ({ midimusic }: ProjectDocument) => midimusic.map(([, { data }]) => data.inst);

test.each([
  ['a drawing', with_actor('old'), draw, drawings, (c: Friend) => [...delete_actor(c, 'old'), delete_style]],
  [
    'a piece of music',
    with_piece,
    compose,
    instruments,
    () => [
      ['midimusic', 0, { r: true }],
      ['midi_order', 0, { r: true }],
    ],
  ],
])(
  '%s that one friend deletes while two others go on with it: both versions stay',
  async (_, doc, go_on, read, deletion) => {
    using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const work = new OneProcess(doc);
    const [a, b, c] = [new Friend(work), new Friend(work), new Friend(work)];
    for (const friend of [a, b, c]) friend.join();
    await work.calm_down();
    c.edit(...(deletion(c) as JSONOpList[]));
    a.edit(go_on('a'));
    b.edit(go_on('b'));
    await work.calm_down();
    expect(read(work.document)?.toSorted()).toEqual(['a', 'b']);
    for (const { store } of [a, b, c]) expect(lasting(store.getDoc())).toEqual(work.document);
  },
);
