/*
 * Gives test_every_cut stories in which two friends add to one thing at the same moment, or one
 * adds to what the other deletes. The acts start with join_both, so both hold the same document
 * before the edits collide. Since a line may break after any event, each check states only what
 * must hold wherever the cut falls.
 */
import { expect } from 'vitest';
import { MASCOT, SCENE } from '#document/testing/open_project.ts';
import { join_both, test_every_cut } from './cuts.ts';
import {
  add_actor,
  add_piece,
  add_to_group,
  compose,
  delete_actor,
  delete_scene,
  two_scenes,
  with_actor,
  with_list,
  with_piece,
  write_list,
} from './edits.ts';

test_every_cut({
  'one adds an actor to a group that the other deletes': {
    doc: with_actor('old'),
    acts: [
      ...join_both,
      (a) => a.edit(...add_actor('new').slice(0, 2), add_to_group('old', 'new')),
      (_, b) => b.edit(...delete_actor(b, 'old')),
    ],
    // The group is gone, yet its new actor must be listed exactly once. Reading through
    // group_order finds an actor left in no group as well as one listed twice.
    check({ theatre: { actors, groups, scenes } }) {
      expect(Object.keys(actors).sort()).toEqual([MASCOT, 'new'].sort());
      const listed = scenes[SCENE]?.group_order.flatMap((id) => groups[id]?.actors ?? []);
      expect(listed?.sort()).toEqual([MASCOT, 'new'].sort());
    },
  },
  'one adds an actor to a scene that the other deletes': {
    doc: two_scenes,
    acts: [
      ...join_both,
      (a) => a.edit(...add_actor('new', 'empty')),
      (_, b) => b.edit(...delete_scene(b, 'empty')),
      (a) => a.edit(...add_actor('newer', 'empty').slice(0, 2), add_to_group('new', 'newer')),
    ],
    check({ theatre: { actors, groups, scenes } }) {
      // The scene may be there again, or come back just after the service has put them into the first one.
      const { scene = '' } = actors.new ?? {};
      expect(actors.newer?.scene).toBe(scene);
      const listed = scenes[scene]?.group_order.flatMap((id) => groups[id]?.actors ?? []);
      // Not sorted, since the order counts here: the rescued actors stand before the mascot if
      // they ended up in the first scene.
      expect(listed).toEqual(['newer', 'new', ...(scene === SCENE ? [MASCOT] : [])]);
    },
  },
  'both write into one list at the same moment': {
    doc: with_list,
    acts: [
      ...join_both,
      (a, b) => {
        // No event runs between the two writes, so neither friend has seen the other's. Both lists
        // contain 'old', which must still appear once.
        b.edit(write_list('b', 'old'));
        a.edit(write_list('old', 'a'));
      },
    ],
    check({ variables }, heard) {
      expect(heard).toEqual([]);
      expect(variables.list?.value).toEqual(['b', 'old', 'a']);
    },
  },
  'both compose on a piece of music, and add one of the same name': {
    doc: with_piece,
    acts: [
      ...join_both,
      (a) => a.edit(compose('a')),
      (_, b) => b.edit(compose('b')),
      (a) => a.edit(...add_piece('new', 'a new')),
      (_, b) => b.edit(...add_piece('new', 'b new')),
    ],
    check({ midimusic, midi_order }, heard) {
      expect(heard).toEqual([]);
      const names = midimusic.map(([, { name }]) => name);
      // Both versions of the composed piece survive, one as 'old-1'. Sorting leaves open whose
      // piece gets the suffix.
      expect(names.toSorted()).toEqual(['new', 'new-1', 'old', 'old-1']);
      expect(midimusic.map(([, { data }]) => data.inst).toSorted()).toEqual(['a', 'a new', 'b', 'b new']);
      expect(midi_order.toSorted()).toEqual(midimusic.map(([id]) => id).toSorted());
    },
  },
});
