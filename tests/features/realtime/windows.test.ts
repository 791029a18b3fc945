import { expect, test } from 'vitest';
import { project } from './every_cut/edits.ts';
import { Friend, OneProcess } from './one_process.ts';

test.each([
  [
    'connects while the newer one is cut off, too,',
    async (work: OneProcess, older: Friend, newer: Friend) => {
      newer.go_offline();
      older.go_online();
      await work.calm_down();
      newer.go_online();
    },
  ],
  ['is edited offline and tries again by itself', async (_: OneProcess, older: Friend) => older.join()],
])('an older window that %s leaves the work to the newer one', async (_, come_back) => {
  const work = new OneProcess(project);
  const older = new Friend(work);
  older.join();
  await work.calm_down();
  older.go_offline();
  const newer = new Friend(work, undefined, older.user_id);
  newer.join();
  await work.calm_down();
  await come_back(work, older, newer);
  // After that, the user goes on with the older one.
  const gave_way = () => [older, newer].filter(({ heard }) => heard.includes('other window'));
  while (gave_way().length === 0) await work.next();
  expect(gave_way().map(({ name }) => name)).toEqual([older.name]);
});
