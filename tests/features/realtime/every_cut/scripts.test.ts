import { expect } from 'vitest';
import { MASCOT } from '#document/testing/open_project.ts';
import { join_both, test_every_cut } from './cuts.ts';
import {
  add_block,
  blocks,
  hang,
  in_scripts,
  mark,
  marks,
  move_to,
  number_on,
  project,
  with_scripts,
  write_number,
} from './edits.ts';

test_every_cut({
  'both place the same actor, one of them offline, where the user sees what has come of it': {
    doc: project,
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(move_to(1)),
      (a) => a.edit(mark('a')),
      (_, b) => b.edit(move_to(2)),
      'calm',
      (a) => a.go_online(),
      (_, b) => b.edit(mark('b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(doc.theatre.actors[MASCOT]?.x).toBe(2);
      expect(marks(doc)).toEqual(['a', 'b']);
    },
  },
  'both change scripts of the same actor, one of them offline': {
    doc: with_scripts('1', '2', '3', '4'),
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(write_number('1', 'a')),
      (a) => a.edit(add_block('actors', MASCOT, 'a')),
      (a) => a.edit(...hang('3 end', '3', '1 end')),
      (_, b) => b.edit(write_number('2', 'b')),
      (_, b) => b.edit(add_block('actors', MASCOT, 'b')),
      (_, b) => b.edit(write_number('4', 'b')),
      (_, b) => b.edit([...in_scripts('blocks', '1', 'location'), { r: true, i: [7, 7] }]),
      'calm',
      (a) => a.go_online(),
      (_, b) => b.edit(write_number('2 end', 'b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(blocks(doc, 'actors', MASCOT)).toEqual(expect.arrayContaining(['a', 'b']));
      expect(['1', '2', '4', '2 end'].map((id) => number_on(doc, id))).toEqual(['a', 'b', 'b', 'b']);
      const { blocks: merged, connections } = doc.theatre.actors[MASCOT]?.block_data_json ?? {};
      expect(merged?.['1']?.location).toEqual([7, 7]);
      expect(connections).toMatchObject({ 3: {}, '1 end': { '3 end': { type: 'next' } } });
    },
  },
  'both change the same script, one of them offline, who is asked about that alone': {
    doc: with_scripts('1', '2', '3'),
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(write_number('1', 'a')),
      (a) => a.edit(write_number('2', 'a')),
      (a) => a.edit(...hang('3 end', '3', '2 end')),
      (a) => a.edit(add_block('actors', MASCOT, 'a')),
      (_, b) => b.edit(write_number('3', 'b')),
      'calm',
      (a) => a.go_online(),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['keep a copy?']);
      expect(blocks(doc, 'actors', MASCOT)).toContain('a');
      expect(['1', '2', '3'].map((id) => number_on(doc, id))).toEqual(['a', undefined, 'b']);
      expect(doc.theatre.actors[MASCOT]?.block_data_json.connections).toMatchObject({
        3: { '3 end': { type: 'next' } },
        '2 end': {},
      });
    },
  },
  'both change scripts of the same actor at the same moment': {
    doc: with_scripts('1', '2'),
    acts: [
      ...join_both,
      (a) => a.edit(write_number('1', 'a')),
      (_, b) => b.edit(write_number('2', 'b')),
      (a) => a.edit(write_number('1 end', 'a')),
      (_, b) => b.edit(write_number('2 end', 'b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(['1', '1 end', '2', '2 end'].map((id) => number_on(doc, id))).toEqual(['a', 'a', 'b', 'b']);
    },
  },
});
