import { expect } from 'vitest';
import { MASCOT, SCENE } from '#document/testing/open_project.ts';
import type { Friend } from '../one_process.ts';
import { join_both, test_every_cut } from './cuts.ts';
import { add_actor, add_block, blocks, delete_actor, mark, marks, with_actor } from './edits.ts';

let come_back = () => {};
const LATE_MARKS = ['b2', 'b3', 'b4', 'b5', 'b6'];

test_every_cut({
  'both edit; one goes offline, and loses the actor that it is on; it comes back': {
    doc: with_actor('old'),
    acts: [
      ...join_both,
      (a) => a.select('old'),
      (a) => a.edit(mark('a1')),
      (_, b) => b.edit(mark('b1')),
      (a) => a.edit(add_block('actors', MASCOT, 'a1')),
      (_, b) => b.edit(add_block('scenes', SCENE, 'b1')),
      (a) => a.edit(mark('a2')),
      (a) => a.go_offline(),
      (a) => a.edit(...add_actor('made offline')),
      (_, b) => b.edit(...delete_actor(b, 'old')),
      (_, b) => b.edit(...add_actor('of the friend')),
      (a) => a.edit(add_block('actors', MASCOT, 'a2')),
      'calm',
      (a) => a.go_online(),
      (a) => a.edit(mark('a3')),
      // Also while the first friend's page loads.
      ...LATE_MARKS.map((text) => (_: Friend, b: Friend) => b.edit(mark(text))),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      const actors = [MASCOT, 'made offline', 'of the friend'].sort();
      expect(marks(doc)).toEqual(['a1', 'a2', 'a3', 'b1', ...LATE_MARKS]);
      expect(Object.keys(doc.theatre.actors).sort()).toEqual(actors);
      expect([...(doc.theatre.scenes[SCENE]?.actors ?? [])].sort()).toEqual(actors);
      expect(doc.theatre.styles['made offline style']?.url).toBe('uploaded made offline style');
      expect(blocks(doc, 'actors', MASCOT)).toEqual(expect.arrayContaining(['a1', 'a2']));
      expect(blocks(doc, 'scenes', SCENE)).toContain('b1');
    },
  },
  'one looks for another work while the page loads what has changed': {
    doc: with_actor('old'),
    acts: [
      ...join_both,
      (a) => a.select('old'),
      (a) => a.go_offline(),
      (_, b) => b.edit(...delete_actor(b, 'old')),
      (_, b) => b.edit(mark('b1')),
      'calm',
      (a) => a.go_online(),
      ...LATE_MARKS.map((text) => (_: Friend, b: Friend) => b.edit(mark(text))),
      (a) => {
        come_back = a.try_another_work();
      },
      (_, b) => b.edit(mark('b7')),
      () => come_back(),
    ],
    check(doc) {
      expect(marks(doc)).toEqual(['b1', ...LATE_MARKS, 'b7']);
    },
  },
});
