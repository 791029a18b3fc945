import { expect, test } from 'vitest';
import sample from '../../../services/jumping_velmora.json';
import { start_test_services } from '../../../services/testing.ts';
import { connect_browser } from '../../support/browser.ts';
import { button, move_actor } from '../../support/editor.ts';
import { join_bare } from './bare_socket.ts';
import { open_as, sees_people } from './editors.ts';
import { make_team, type User } from './team.ts';

test('records of which a member has sent only a part keep nobody from running or opening the work', async () => {
  await using services = await start_test_services();
  const browser = await connect_browser();
  const { work_id, author, friends } = await make_team(services, sample, 2);
  const a = await open_as(browser, author, `#${work_id}`);
  await sees_people(a, 1);
  const { socket, joined, send } = await join_bare(services.url, work_id, friends[0]?.headers);
  const op = [
    [
      ['variables', 'names', { i: { id: 'names', name: 'Names', type: 'list' } }],
      ['variable_order', 0, { i: 'names' }],
      ['audio', 'purr', { i: { id: 'purr', name: 'purr' } }],
      ['audio_order', 0, { i: 'purr' }],
    ],
  ];
  expect(await send('operation', { revision: joined.data?.revision, op, lock: [] })).toMatchObject({ code: 1 });
  socket.close();
  // Whoever was there goes on, also after a run.
  for (const name of ['Start', 'Stop']) await button(a, name).click();
  await button(a, 'Start').waitFor();
  const b = await open_as(browser, friends[1] as User, `#${work_id}`);
  await sees_people(b, 2);
  await move_actor(a, 44);
  await expect.poll(() => b.evaluate(() => Object.values(ot_adapter.getDoc()?.theatre.actors ?? {})[0]?.x)).toBe(44);
  await browser.close();
});
