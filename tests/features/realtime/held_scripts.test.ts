import { expect, test } from 'vitest';
import { MASCOT } from '#document/testing/open_project.ts';
import { add_block, hang, number_on, with_scripts, write_number } from './every_cut/edits.ts';
import { Friend, OneProcess } from './one_process.ts';

test('whoever builds on scripts that they hold goes on, though an edit elsewhere changes the same script', async () => {
  const work = new OneProcess(with_scripts('1', '2'));
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.edit(add_block('actors', MASCOT, 'first'));
  await work.calm_down();
  // As the removal of a variable does that the script uses.
  b.is_elsewhere = true;
  b.edit(write_number('1', 'b'));
  a.edit(...hang('2 end', '2', '1 end'));
  await work.calm_down();
  const { connections } = work.document.theatre.actors[MASCOT]?.block_data_json ?? {};
  expect(connections?.['1 end']).toMatchObject({ '2 end': { type: 'next' } });
  expect(number_on(work.document, '1')).toBe('b');
  expect([...a.heard, ...b.heard]).not.toContain('keep a copy?');
});
