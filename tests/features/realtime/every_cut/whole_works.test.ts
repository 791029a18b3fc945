import { expect, test } from 'vitest';
import { MASCOT } from '#document/testing/open_project.ts';
import { Friend, OneProcess } from '../one_process.ts';
import { join_both, run, type Story, test_every_cut } from './cuts.ts';
import { add_block, blocks, mark, marks, project, with_actor } from './edits.ts';

test_every_cut({
  'one runs a program while the other goes on': {
    doc: project,
    acts: [
      ...join_both,
      (a) => a.run(true),
      (_, b) => b.edit(mark('b1')),
      (_, b) => b.edit(add_block('actors', MASCOT, 'b')),
      'calm',
      (a) => a.edit(mark('a1')),
      (a) => a.go_offline(),
      (a) => a.edit(mark('a2')),
      (_, b) => b.edit(mark('b2')),
      (a) => a.go_online(),
      (_, b) => b.edit(mark('b3')),
      (a) => a.edit(mark('a3')),
      'calm',
      (a) => a.run(false),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(marks(doc)).toEqual(['a1', 'a2', 'a3', 'b1', 'b2', 'b3']);
      expect(blocks(doc, 'actors', MASCOT)).toContain('b');
    },
  },
  'one shares a work and goes on': {
    acts: [
      (a) => a.join(),
      (a) => a.edit(mark('a1')),
      (a) => a.edit(mark('a2')),
      'calm',
      (_, b) => b.join(),
      (a) => a.edit(mark('a3')),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(marks(doc)).toEqual(['a1', 'a2', 'a3']);
    },
  },
  'the author goes back to an older version, and goes on': {
    doc: with_actor('new'),
    acts: [
      ...join_both,
      (a) => a.restore(project),
      (a) => a.edit(mark('a1')),
      (a) => a.edit(mark('a2')),
      'calm',
      (_, b) => b.edit(mark('b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['older version']);
      expect(Object.keys(doc.theatre.actors)).toEqual([MASCOT]);
      expect(marks(doc)).toEqual(['a1', 'a2', 'b']);
    },
  },
});

/** The user hears of it, or nothing is lost; nothing is there twice. */
const silent_server: Story = {
  doc: project,
  acts: [
    ...join_both,
    ...['a1', 'a2', 'a3', 'a4'].map((text) => (a: Friend) => a.edit(mark(text))),
    ...['b1', 'b2'].map((text) => (_: Friend, b: Friend) => b.edit(mark(text))),
  ],
  is_silent: true,
  check(doc, heard) {
    expect(new Set(marks(doc)).size).toBe(doc.toolbox_order.length);
    if (heard.length === 0) expect(marks(doc)).toEqual(['a1', 'a2', 'a3', 'a4', 'b1', 'b2']);
    else expect(heard).toEqual(['keep a copy?']);
  },
};

test('a server that does not tell what has arrived: nothing comes twice, and the user hears of what may be lost', async () => {
  const { count } = await run(silent_server, []);
  for (let after = 1; after <= count; after++) await run(silent_server, [{ after, how: 'noticed' }]);
});

test('whoever cannot open the document that has taken the place of theirs hears of it, and connects again', async () => {
  const work = new OneProcess(project);
  const [author, friend] = [new Friend(work), new Friend(work)];
  for (const one of [author, friend]) one.join();
  await work.calm_down();
  friend.is_found = false;
  author.restore(project);
  await work.calm_down();
  expect(friend.heard).toContain('join');
  author.edit(mark('a'));
  await work.calm_down();
  expect(marks(friend.document)).toEqual(['a']);
});
