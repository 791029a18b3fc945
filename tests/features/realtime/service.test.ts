import { expect, test, vi } from 'vitest';
import { AckCode, CollRemovalReason, DocBusinessType, Force, InviteError, record_defaults } from '#coll';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import type { ServiceContext } from '../../../services/service.ts';
import { start_test_services, type TestServices } from '../../../services/testing.ts';
import { join_bare } from './bare_socket.ts';
import { accept_invite, MEMBERS, make_team, type User } from './team.ts';

const doc = open_project();
const block = { ...record_defaults.block(), type: 'self_go_forward' };
const scripts = ['theatre', 'actors', MASCOT, 'block_data_json'];
const add_block = (id: string) => [...scripts, 'blocks', id, { i: block }];
const scripts_lock = { type: 'ws', id: MASCOT };

/** The author and a friend, both in the work. */
async function open_room(services: TestServices) {
  const team = await make_team(services, doc, 1);
  const friend = team.friends[0] as User;
  const join = (user?: User) => join_bare(services.url, team.work_id, user?.headers);
  const a = await join(team.author);
  await a.send('set_doc', { doc, force: Force.No });
  return { ...team, friend, join, a, b: await join(friend) };
}

type Joined = Awaited<ReturnType<typeof join_bare>>['joined'];
/** What joins at different moments have in common, if nothing has changed. */
const unchanged = ({ code, data }: Joined) => ({ code, data: { ...data, since: expect.any(Number) } });

const invite_error = async (answer: Promise<Response>) => (await (await answer).json()).data.error_code;

test('a stranger and a removed member get nothing, and only the author manages the work', async () => {
  await using services = await start_test_services([]);
  const { work_id, invite_code, author, friend, join, a, b } = await open_room(services);
  const managing = [
    ['POST', `/coll/tavlon/${work_id}`],
    ['GET', `${MEMBERS}/code/${work_id}`],
    ['DELETE', `${MEMBERS}/code/${work_id}`],
    ['DELETE', `${MEMBERS}/${work_id}?coll_user_id=${friend.id}`],
    ['DELETE', `/tavlon/common/work/${work_id}/temporarily`],
  ] as const;
  const reading = [`${MEMBERS}/${work_id}`, `/tavlon/work/ide/load/${work_id}`, `/tavlon/work/archive/${work_id}`];
  for (const [method, path] of managing) expect((await friend.request(method, path)).status, path).toBe(403);
  for (const path of reading) expect((await friend.request('GET', path)).status, path).toBe(200);
  for (const version of [doc.version, doc.version + 1])
    expect(await b.send('set_doc', { doc: { ...doc, version }, force: Force.Yes })).toEqual({ code: AckCode.Reload });

  await author.request('DELETE', `${MEMBERS}/${work_id}?coll_user_id=${friend.id}`);
  await b.closed;
  expect(b.heard.at(-1)).toEqual(['svr_coll_user_eliminated', { eliminated_code: CollRemovalReason.UserDel }]);
  for (const user of [friend, services.add_user()]) {
    for (const path of reading) expect((await user.request('GET', path)).status, path).toBe(403);
    await expect(user.save_work({ work_id })).rejects.toThrow('40204003');
    expect((await join(user)).joined).toEqual({ code: AckCode.Failed });
  }
  const told = (eliminated_code: CollRemovalReason) => ['svr_coll_user_eliminated', { eliminated_code }];
  expect((await join(friend)).heard[0]).toEqual(told(CollRemovalReason.UserDel));
  expect((await join()).joined).toEqual({ code: AckCode.Failed });
  expect(await invite_error(accept_invite(friend, invite_code))).toBe(InviteError.Invalid);
  // For those who have it already, it is still good; who is invited anew gets another.
  expect((await accept_invite(services.add_user(), invite_code)).ok).toBe(true);
  const renewed = (await (await author.request('GET', `${MEMBERS}/code/${work_id}`)).json()).data.invite_code;
  expect((await accept_invite(friend, renewed)).ok).toBe(true);

  await author.request('DELETE', `/tavlon/common/work/${work_id}/temporarily`);
  await a.closed;
  expect(a.heard.at(-1)).toEqual(told(CollRemovalReason.WorkDel));
  expect((await join(author)).heard[0]).toEqual(told(CollRemovalReason.WorkDel));
});

test('an invite admits ten people, for a day after its author last saw it or until it is renewed', async () => {
  await using services = await start_test_services([]);
  const { work_id, invite_code, author, friends } = await make_team(services, doc, 9);
  const [friend, late] = [friends[0] as User, services.add_user()];
  expect(await invite_error(accept_invite(late, invite_code))).toBe(InviteError.Full);
  expect(await (await accept_invite(friend, invite_code)).json()).toEqual({ data: work_id });

  await friend.request('DELETE', `${MEMBERS}/leave-coll-himself/${work_id}`);
  const start = Date.now();
  using clock = vi.spyOn(Date, 'now');
  const at_hour = (hour: number) => clock.mockReturnValue(start + hour * 3600_000);
  at_hour(25);
  expect(await invite_error(accept_invite(late, invite_code))).toBe(InviteError.Invalid);
  at_hour(23);
  await author.request('GET', `${MEMBERS}/code/${work_id}`);
  at_hour(25);
  expect((await accept_invite(late, invite_code)).ok).toBe(true);
  await author.request('DELETE', `${MEMBERS}/code/${work_id}`);
  expect(await invite_error(accept_invite(late, invite_code))).toBe(InviteError.Invalid);
});

test('the author adds people by their ids: all of them, or none', async () => {
  await using services = await start_test_services([]);
  const { work_id, author, friends } = await make_team(services, doc, 7);
  const [one, two, three] = [services.add_user(), services.add_user(), services.add_user()];
  const add = (user: User, ...coll_user_ids: number[]) =>
    user.request('POST', '/api/coll/tavlon/addCollaborators', { work_id: String(work_id), coll_user_ids });
  const is_in = async (user: User) => (await user.request('GET', `${MEMBERS}/${work_id}`)).ok;
  expect((await add(friends[0] as User, one.id)).status).toBe(403);
  expect((await add(author, one.id, 12_345)).status).toBe(422);
  expect(await invite_error(add(author, one.id, two.id, three.id))).toBe(InviteError.Full);
  expect(await is_in(one)).toBe(false);
  expect((await add(author, one.id, two.id)).ok).toBe(true);
  expect(await Promise.all([one, two, three].map(is_in))).toEqual([true, true, false]);
});

test('a held workspace refuses a second editor, but not the rest of their message', async () => {
  await using services = await start_test_services([]);
  const { author, a, b } = await open_room(services);
  await a.send('operation', { revision: 0, op: [[add_block('first')]], lock: [scripts_lock] });
  const rename = ['project_name', { r: true, i: 'Ours' }];
  const answer = await b.send('operation', { revision: 1, op: [[add_block('second'), rename]], lock: [scripts_lock] });
  expect(answer).toMatchObject({
    code: AckCode.WorkspaceReplaced,
    length: 1,
    current_data: { type: 'ws', data: { ws_data: { blocks: { first: block } } } },
    lock: [{ ...scripts_lock, user_id: author.id }],
  });
  // What was edited offline goes in beside the holder, if it fits the scripts as they are.
  const offline = { op: [[add_block('offline')]], lock: [{ ...scripts_lock, is_brief: true }] };
  expect(await b.send('operation', { revision: 0, ...offline })).toMatchObject({ code: AckCode.WorkspaceReplaced });
  expect(await b.send('operation', { revision: 2, ...offline })).toMatchObject({
    code: AckCode.Ok,
    length: 1,
    lock: [{ user_id: author.id }],
  });
  expect(await b.send('unlock', scripts_lock)).toMatchObject({ lock: [{ user_id: author.id }] });
  // As the rewriting of references does.
  expect(await b.send('operation', { revision: 3, op: [[add_block('third')]] })).toMatchObject({ length: 1 });

  a.socket.close();
  await expect.poll(() => b.heard).toContainEqual(['svr_unlock', { lock: [] }]);
});

test('an edited work is saved every five minutes, by one of its editors, who is asked until it is done', async () => {
  await using services = await start_test_services([]);
  const { work_id, author, a, b } = await open_room(services);
  const asked = () => [...a.heard, ...b.heard].filter(([event]) => event === 'svr_save_work').length;
  using timers = vi.spyOn(globalThis, 'setTimeout');
  const due = () => timers.mock.calls.filter(([, delay]) => delay === 300_000).map(([ask]) => ask);
  await a.send('operation', { revision: 0, op: [[['extra', 'current_toolbox', { r: true, i: 'pen' }]]] });
  expect(due()).toEqual([]);
  await a.send('operation', { revision: 1, op: [[add_block('one')]] });
  await a.send('operation', { revision: 2, op: [[add_block('two')]] });
  expect(due()).toHaveLength(1);
  due()[0]?.();
  await expect.poll(asked).toBe(1);
  due()[1]?.();
  await expect.poll(asked).toBe(2);
  await author.save_work({ work_id, work_url: await author.upload(JSON.stringify(doc)) });
  due()[2]?.();
  expect(due()).toHaveLength(3);
});

test('what is unsaved becomes a version when the last editor leaves, the services end or the author replaces it', async () => {
  await using services = await start_test_services([]);
  const { work_id, author, friend, join, a, b } = await open_room(services);
  const versions = async () =>
    (await (await author.request('GET', `/tavlon/work/archive/${work_id}`)).json()) as {
      code: string;
      user_id: number;
    }[];
  const blocks_of = async ({ code }: { code: string }) => {
    const { tpx_url } = await (await author.request('POST', '/tavlon/work/tpx/decode', { code })).json();
    const saved = await (await fetch(tpx_url)).json();
    expect(saved.extra).toBeUndefined();
    return Object.keys(saved.theatre.actors[MASCOT].block_data_json.blocks);
  };
  await a.send('operation', { revision: 0, op: [[add_block('one')]] });
  a.socket.close();
  await a.closed;
  expect(await versions()).toHaveLength(1);
  b.socket.close();
  await expect.poll(versions).toHaveLength(2);
  const [last] = await versions();
  expect(last).toMatchObject({ user_id: friend.id, save_type: 2 });
  expect(await blocks_of(last as { code: string })).toContain('one');

  // Nothing was edited.
  const looks = await join(author);
  looks.socket.close();
  const edits = await join(author);
  await edits.send('operation', { revision: 0, op: [[add_block('two')]] });
  await services.restart();
  const [newest, ...older] = await versions();
  expect(older).toHaveLength(2);
  expect(await blocks_of(newest as { code: string })).toEqual(expect.arrayContaining(['one', 'two']));

  const [restores, builds] = [await join(author), await join(friend)];
  await builds.send('operation', { revision: 0, op: [[add_block('three')]] });
  for (const _ of [1, 2]) await restores.send('set_doc', { doc, force: Force.Yes });
  const [replaced, ...earlier] = await versions();
  expect(earlier).toHaveLength(3);
  expect(await blocks_of(replaced as { code: string })).toContain('three');

  // Whoever saves and leaves last has saved everything.
  const saves = await join(author);
  const meow = { ...record_defaults.sound(), id: 'meow', cdn_url: 'https://cdn.example/meow.mp3' };
  await saves.send('operation', { revision: 0, op: [[add_block('four'), ['audio', meow.id, { i: meow }]]] });
  const looks_again = await join(friend);
  const saved = structuredClone({ ...looks_again.joined.data?.doc, sample_id: '', extra: undefined }) as typeof doc;
  // Editors note how they are scrolled, write URLs twice, and sort the messages anew.
  Object.assign(saved.theatre.actors[MASCOT] ?? {}, { workspace_offset: { x: 1, y: 2 } });
  saved.audio.meow = { ...meow, url: meow.cdn_url };
  saved.broadcasts[SCENE]?.push('new');
  await author.save_work({ work_id, work_url: await author.upload(JSON.stringify(saved)) });
  const before = await versions();
  for (const { socket, closed } of [looks_again, saves, restores, builds]) {
    socket.close();
    await closed;
  }
  await join(author);
  expect(await versions()).toEqual(before);
});

test.each([
  ['reaches for a prototype', ['theatre', '__proto__', 'polluted', { i: true }]],
  ['brings a prototype key', ['theatre', 'timer', { i: JSON.parse('{"__proto__":{}}') }]],
  ['replaces the document', [{ r: true, i: doc }]],
  ['leaves no scene', ['theatre', 'scenes', SCENE, { r: true }]],
  ['puts a scene first that is missing', ['theatre', 'scenes_order', 0, { i: 'gone' }]],
  ['does not fit', ['theatre', 'actors', 'dog', 'x', { i: 1 }]],
  ['leaves a number in place of an actor', ['theatre', 'actors', MASCOT, { r: true, i: 5 }]],
  ['leaves an actor without styles', ['theatre', 'actors', MASCOT, 'styles', { r: true }]],
  ['leaves a name that is no text', ['theatre', 'actors', MASCOT, 'name', { r: true, i: {} }]],
  ['adds a variable without a name', ['variables', 'score', { i: { name: null } }]],
  ['adds a sound whose URL is no text', ['audio', 'meow', { i: { name: 'Meow', url: null } }]],
  ['adds half a block', [...scripts, 'blocks', 'half', { i: { fields: {} } }]],
  ['leaves a stage without a size', ['size', { r: true }]],
  ['changes the format', ['version', { r: true, i: 99 }]],
  ['makes it the project of another editor', ['type', { r: true, i: 3 }]],
  ['writes the presence of another', ['extra', 'user_state', '1', { i: {} }]],
  ['writes a presence that is no text', ['extra', 'user_state', '2', { i: { current_entity: {} } }]],
])('an operation that %s changes nothing', async (_, op) => {
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  await using services = await start_test_services([]);
  const { friend, join, b } = await open_room(services);
  const answer = await b.send('operation', { revision: 0, op: [[add_block('fine'), op]] });
  expect(answer).toMatchObject({ code: AckCode.NotApplied, length: 0 });
  expect((await join(friend)).joined).toMatchObject(unchanged(b.joined));
  await b.closed;
  expect(b.heard.at(-1)?.[0]).toBe('svr_repeat_connect');
});

test('an older version that cannot be stored has not taken the place of the document for anybody', async () => {
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let db: ServiceContext['db'] | undefined;
  await using services = await start_test_services([], (context) => {
    db = context.db;
  });
  const { friend, join, a, b } = await open_room(services);
  db?.exec(`create trigger full before insert on shared_documents begin select raise(abort, 'The disk is full'); end`);
  const older = { doc, force: Force.Yes, business_type: DocBusinessType.RESTORE_HISTORY_VERSION };
  expect(await a.send('set_doc', older)).toMatchObject({ code: AckCode.Failed });
  expect((await join(friend)).joined).toMatchObject(unchanged(b.joined));
});

test('a shared document that is stored damaged opens with all edits that can be kept', async () => {
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let db: ServiceContext['db'] | undefined;
  await using services = await start_test_services([], (context) => {
    db = context.db;
  });
  const { work_id, author, join, a, b } = await open_room(services);
  await a.send('operation', { revision: 0, op: [[add_block('before')]] });
  const broken = [['theatre', 'actors', MASCOT, { r: true, i: 5 }]];
  db?.run('insert into shared_operations(work_id, ops) values(?, ?)', [work_id, JSON.stringify(broken)]);
  await a.send('operation', { revision: 1, op: [[add_block('after')]] });
  for (const { socket, closed } of [a, b]) await Promise.all([closed, socket.close()]);

  const { joined } = await join(author);
  const actors = { [MASCOT]: { block_data_json: { blocks: { before: block, after: block } } } };
  expect(joined.data?.doc).toMatchObject({ theatre: { actors } });
});
