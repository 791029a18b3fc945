import { expect } from 'vitest';
import { MASCOT, SCENE } from '#document/testing/open_project.ts';
import { join_both, test_every_cut } from './cuts.ts';
import {
  add_actor,
  add_block,
  blocks,
  delete_actor,
  delete_scene,
  mark,
  marks,
  project,
  two_scenes,
  with_actor,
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
