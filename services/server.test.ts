import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { get, type IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { io } from 'socket.io-client';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { SOCKET_PATH } from '#coll';
import { find_user_id } from './accounts/sessions.ts';
import { migrate } from './database.ts';
import { open_database } from './open_database.ts';
import { remove_folder } from './remove_folder.ts';
import { start_test_services } from './testing.ts';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'data-'));
});
afterEach(() => remove_folder(folder));

test('only the editor’s own pages are served, and only its own files', async () => {
  await using services = await start_test_services(['resources']);
  const status = async (path: string, headers = {}) =>
    (await once(get(services.url, { path, headers }), 'response'))[0].resume().statusCode;
  const cases: [path: string, headers: object, status: number][] = [
    ['/tarsk/online/check', {}, 204],
    ['/tarsk/online/check', { origin: 'app://editor' }, 204],
    ['/tarsk/online/check', { origin: 'https://stranger.example' }, 403],
    ['/tarsk/online/check', { origin: 'http://127.0.0.1:1' }, 403],
    ['/tarsk/online/check', { origin: 'null' }, 403],
    ['/tarsk/online/check', { host: 'rebound.example' }, 403],
    ['/', { host: services.url.replace('http://127.0.0.1', 'localhost') }, 302],
    ['/favicon_tv4.png', {}, 200],
    ['/../package.json', {}, 404],
    ['/..%2fpackage.json', {}, 404],
  ];
  for (const [path, headers, expected] of cases)
    expect([path, headers, await status(path, headers)]).toEqual([path, headers, expected]);
});

test('a socket knows who is signed in, and refuses a foreign page', async () => {
  await using services = await start_test_services([], ({ open_socket }) => {
    for (const path of ['/one', '/two']) open_socket(path).on('connection', (s) => s.emit('user', s.data.user_id));
  });
  const user = services.add_user();
  const connect = (extraHeaders: Record<string, string>) => {
    const socket = io(services.url, { path: '/two', transports: ['websocket'], forceNew: true, extraHeaders });
    const outcome = new Promise((done) => socket.on('user', done).on('connect_error', () => done('refused')));
    return outcome.finally(() => socket.close());
  };
  expect(await connect(user.headers)).toBe(user.id);
  expect(await connect({})).toBe(null);
  expect(await connect({ ...user.headers, origin: 'https://stranger.example' })).toBe('refused');
});

test('whatever a client’s coming, messages and going bring about, only that client is cut off', async () => {
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const fail = () => {
    throw new Error('A fault of a service.');
  };
  let left = 0;
  await using services = await start_test_services([], ({ open_socket }) => {
    const io = open_socket('/faulty');
    for (const namespace of [io, io.of('/inner')])
      namespace.on('connection', (socket) => {
        socket.on('disconnect', () => {
          left += 1;
          fail();
        });
        socket.on('now', fail).on('later', async () => fail());
        socket.on('hello', (answer) => answer());
        if (socket.handshake.auth.is_bad) fail();
      });
  });
  const connect = (namespace: string, auth = {}) => {
    const options = { path: '/faulty', transports: ['websocket'], forceNew: true, reconnection: false, auth };
    const socket = io(services.url + namespace, options);
    onTestFinished(() => void socket.close());
    return socket;
  };
  const other = connect('/');
  for (const namespace of ['/', '/inner']) {
    for (const event of ['now', 'later']) await once(connect(namespace).emit(event) as never, 'disconnect');
    await once(connect(namespace, { is_bad: true }) as never, 'disconnect');
  }
  await expect.poll(() => left).toBe(6);
  await other.timeout(5000).emitWithAck('hello');
});

test.each(['/small', '/large'])(
  'whoever connects to %s while sessions can’t be read is cut off, and comes back',
  async (path) => {
    using log = vi.spyOn(console, 'error').mockImplementation(() => {});
    let rename = (_from: string, _to: string) => {};
    await using services = await start_test_services([], ({ db, open_socket }) => {
      rename = (from, to) => db.exec(`alter table ${from} rename to ${to}`);
      const is_signed_in = ({ headers }: IncomingMessage) => find_user_id(db, headers.cookie) !== undefined;
      const io = open_socket(path, path === '/large' ? is_signed_in : undefined);
      io.on('connection', (socket) => socket.emit('user', socket.data.user_id));
    });
    const { id, headers } = services.add_user();
    rename('sessions', 'damaged');
    const socket = io(services.url, { path, transports: ['websocket'], extraHeaders: headers, reconnectionDelay: 10 });
    onTestFinished(() => void socket.close());
    const user = new Promise((told) => socket.on('user', told));
    await expect.poll(() => log.mock.calls.length).toBeGreaterThan(0);
    rename('damaged', 'sessions');
    expect(await user).toBe(id);
  },
);

test('a request is read only as far as its kind may be long', async () => {
  await using services = await start_test_services([]);
  const user = services.add_user();
  const content = 'x'.repeat(5e6);
  expect((await user.request('POST', '/tavlon/r2/work', { name: content })).status).toBe(413);
  expect(await (await fetch(await user.upload(content))).text()).toHaveLength(content.length);
});

test('only members of a work may send messages as large as a project', async () => {
  await using services = await start_test_services([]);
  const [member, other] = [services.add_user(), services.add_user()];
  const work_id = await member.save_work({});
  await member.request('POST', `/coll/tavlon/${work_id}`);
  const send = async ({ headers }: { headers?: Record<string, string> }) => {
    const options = { path: SOCKET_PATH, query: { work_id }, transports: ['websocket'], forceNew: true };
    const socket = io(services.url, { ...options, reconnection: false, extraHeaders: headers });
    onTestFinished(() => void socket.close());
    // What has been read is no work's id, and is answered.
    const outcome = new Promise((done) => {
      socket.on('join_ack', () => done('read')).on('disconnect', () => done('cut off'));
    });
    socket.emit('join', 'x'.repeat(5e6));
    return outcome;
  };
  expect([await send(member), await send(other), await send({})]).toEqual(['read', 'cut off', 'cut off']);
});

test('every link to a site outside the program opens the page that says so', async () => {
  await using services = await start_test_services(['resources']);
  const read = async (url: string) => (await fetch(url)).json();
  const config = await read(`${services.url}/client_config.json`);
  const { update_url } = await read(`${config.cdn_path}/tavlon4/application/tavlon4_update_info.json`);
  const links = [config.community, config.feedback, config.help_book.en, `${config.bundler.cdn_path}setup.exe`];
  for (const link of [...links, update_url]) {
    const page = await fetch(link, { headers: { 'accept-language': 'fr-CA,fr;q=0.9' } });
    expect(await page.text(), link).toContain('Ce site ne fait pas partie de Tavlon');
  }
  const page = await fetch(`${config.feedback}?lang=zh`, { headers: { 'accept-language': 'en-US' } });
  expect(await page.text()).toContain('这个网站不在塔芙隆里');
  const community = await fetch(`${config.community}/work/1?prevRouter=publish&published=true`);
  expect(await community.text()).toContain('Your project is published!');
});

test('the default preview is an image that the desktop page may draw as a cover', async () => {
  await using services = await start_test_services(['resources']);
  const { resources } = await (await fetch(`${services.url}/client_config.json`)).json();
  const { headers } = await fetch(resources.default_preview, { headers: { origin: 'app://editor' } });
  expect(headers.get('content-type')).toBe('image/png');
  expect(headers.get('access-control-allow-origin')).toBe('app://editor');
});

test('each schema step runs once, and a failing one leaves nothing behind', () => {
  const steps = ['create table a(x)', 'insert into a values(1)'];
  const { db: first } = open_database(folder);
  migrate(first, 'test', steps.slice(0, 1));
  expect(() => migrate(first, 'test', [...steps, 'nonsense'])).toThrow();
  first.close();
  const { db } = open_database(folder);
  for (const _ of [1, 2]) migrate(db, 'test', steps);
  expect(db.all('select x from a')).toEqual([{ x: 1 }]);
  db.close();
});
