import { randomUUID } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import type { Database } from '../database.ts';
import { start_test_services, type TestServices } from '../testing.ts';
import { TEST_VARIABLES, test_player } from './test_player.ts';

async function work_with_variables(services: TestServices) {
  const [author, guest] = [services.add_user(), services.add_user()];
  const id = await author.save_work({});
  await author.request('POST', `/tavlon/cv/tv4/sync/${id}`, TEST_VARIABLES);
  return {
    author,
    guest,
    id,
    join: (user: { headers: Record<string, string> }) => test_player(services.url, user, id),
  };
}

test('a stranger may play a work only while it is published, and only when signed in', async () => {
  await using services = await start_test_services([]);
  const { author, guest, id, join } = await work_with_variables(services);
  using early = await join(guest);
  expect(early.answer).toEqual({ connect_state: 0 });

  await author.publish_work(id);
  using signed_out = await join({ headers: {} });
  using player = await join(guest);
  expect([signed_out.answer, player.answer]).toEqual(['auth_error', { connect_state: 1 }]);

  await author.request('PUT', `/web/works/r2/unpublish/${id}`);
  await player.ask('update_vars', [{ cvid: 'total', action: 'set', value: 9 }], 'disconnect');
  using own = await join(author);
  expect(await own.values()).toEqual({ total: 0, best: 0, names: [] });
});

test('a co-editor plays a work that is not published, but does not manage its cloud data', async () => {
  await using services = await start_test_services([]);
  const { author, guest, id, join } = await work_with_variables(services);
  await author.request('POST', `/coll/tavlon/${id}`);
  const { data: invite } = await (await author.request('GET', `/coll/tavlon/collaborator/code/${id}`)).json();
  await guest.request('POST', '/coll/tavlon/collaborator/code/add-collaborator', invite);
  using player = await join(guest);
  expect(player.answer).toEqual({ connect_state: 1 });
  expect((await guest.request('POST', `/tavlon/cv/tv4/sync/${id}`, [])).status).toBe(403);
});

test('players share public values and lists, keep their private ones, and lose none at a restart', async () => {
  await using services = await start_test_services([]);
  const { author, guest, id, join } = await work_with_variables(services);
  await author.publish_work(id);
  using first = await join(author);
  using second = await join(guest);
  const heard = Promise.all([first.next('update_vars_done'), first.next('update_lists_done')]);
  const append = { names: [{ action: 'append', value: 'Bo' }] };
  // A private variable is no public one.
  await second.ask('update_vars', [
    { cvid: 'total', action: 'inc', value: 3 },
    { cvid: 'best', action: 'set', value: 99 },
  ]);
  await second.ask('update_lists', append);
  expect(await heard).toEqual([[{ cvid: 'total', value: 3 }], append]);
  await first.ask('update_private_vars', [{ cvid: 'best', value: 5 }]);
  await second.ask('update_private_vars', [{ cvid: 'best', value: 12 }]);

  await services.restart();
  using again = await join(author);
  expect(await again.values()).toEqual({ total: 3, best: 5, names: ['Bo'] });
  expect(JSON.parse(await again.ask('list_ranking', { cvid: 'best', limit: 31 })).items).toMatchObject([
    { identifier: String(guest.id), nickname: 'Child 2', value: 12 },
    { identifier: String(author.id), value: 5 },
  ]);
});

test('an update that comes again after a cut connection counts once, and 0.1 three times is 0.3', async () => {
  await using services = await start_test_services([]);
  const { author, join } = await work_with_variables(services);
  const run_id = randomUUID();
  for (const number of [1, 2, 1, 2, 3]) {
    using player = await join(author);
    await player.update('update_vars', [{ cvid: 'total', action: 'inc', value: 0.1 }], { run_id, number });
  }
  using player = await join(author);
  expect(await player.values()).toMatchObject({ total: 0.3 });
});

test('an update is confirmed before its player hears the new value', async () => {
  await using services = await start_test_services([]);
  const { author, join } = await work_with_variables(services);
  using player = await join(author);
  const heard: string[] = [];
  const told = player.next('update_vars_done').then(() => heard.push('told'));
  const update = [{ cvid: 'total', action: 'inc', value: 5 }];
  await player.update('update_vars', update, { run_id: randomUUID(), number: 1 }).then(() => heard.push('confirmed'));
  await told;
  expect(heard).toEqual(['confirmed', 'told']);
});

test('an update that cannot be stored is confirmed, too', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  let database: Database | undefined;
  await using services = await start_test_services([], ({ db }) => {
    database = db;
  });
  const { author, join } = await work_with_variables(services);
  using player = await join(author);
  database?.run("create trigger full before update on cloud_variables begin select raise(abort, 'full'); end");
  await player.update('update_vars', [{ cvid: 'total', action: 'set', value: 5 }], { run_id: randomUUID(), number: 1 });
  expect(error).toHaveBeenCalledOnce();
  expect(await player.values()).toMatchObject({ total: 0 });
});

test('what players have reached outlasts an older version of the work, and a deletion that is taken back', async () => {
  await using services = await start_test_services([]);
  const { author, id, join } = await work_with_variables(services);
  const synchronize = (variables: object[]) => author.request('POST', `/tavlon/cv/tv4/sync/${id}`, variables);
  {
    using player = await join(author);
    await player.ask('update_vars', [{ cvid: 'total', action: 'set', value: 9 }]);
    await player.ask('update_private_vars', [{ cvid: 'best', value: 5 }]);
    await player.ask('update_lists', { names: [{ action: 'append', value: 'Bo' }] });
  }
  await synchronize([]);
  await synchronize(TEST_VARIABLES);
  using again = await join(author);
  expect(await again.values()).toEqual({ total: 9, best: 5, names: ['Bo'] });

  for (const { cvid } of TEST_VARIABLES)
    await author.request('POST', '/tavlon/cv/tv4/variables/delete', { work_id: id, cvid });
  expect(await again.values()).toEqual({});
  await synchronize(TEST_VARIABLES);
  expect(await again.values()).toEqual({ total: 9, best: 5, names: ['Bo'] });
});

test('a full list takes no more items, and every player hears only of those it has taken', async () => {
  await using services = await start_test_services([]);
  const { author, join } = await work_with_variables(services);
  using player = await join(author);
  const add = (count: number) =>
    player.ask('update_lists', { names: Array(count).fill({ action: 'append', value: 1 }) });
  for (let added = 0; added < 1980; added += 60) await add(60);
  const last = { action: 'append', value: 1 };
  const replace = (nth: number) => ({ action: 'replace', value: 2, nth });
  expect(await add(60)).toEqual({ names: Array(20).fill(last) });
  expect(await player.ask('update_lists', { names: [replace(2001), replace(2000)] })).toEqual({
    names: [replace(2000)],
  });
  expect((await player.values()).names).toHaveLength(2000);
});

test('a work has a limited number of each type, however they are added', async () => {
  await using services = await start_test_services([]);
  const { author, id } = await work_with_variables(services);
  const post = async (path: string, body: object) =>
    (await author.request('POST', `/tavlon/cv/tv4/${path}`, body)).json();
  const list = { work_id: id, name: 'more', type: 2 };
  expect(await post('variables', list)).toEqual({ cvid: expect.any(String) });
  expect(await post('variables', list)).toEqual({ error_code: '40103004' });
  const three_lists = ['a', 'b', 'c'].map((cvid) => ({ ...list, cvid }));
  expect(await post(`sync/${id}`, three_lists)).toEqual({ error_code: 'CV_6' });
});
