import { once } from 'node:events';
import { Agent, get, type RequestOptions, request } from 'node:http';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { PassThrough } from 'node:stream';
import { io } from 'socket.io-client';
import { expect, onTestFinished, test } from 'vitest';
import { close_server, listen } from './port.ts';
import { start_test_services } from './testing.ts';

/** Whoever comes from another address than the server's is on another computer. A Mac has only the first. */
const localAddress = '127.0.0.2';
const guest_test = test.skipIf(process.platform === 'darwin');

/** Gives the status of the answer. */
async function post(url: string, body: string | Buffer, headers = {}): Promise<number> {
  const type = { 'content-type': 'application/json' };
  const sent = request(url, { method: 'POST', localAddress, headers: { ...type, ...headers } }).end(body);
  return (await once(sent, 'response'))[0].resume().statusCode;
}

guest_test('a guest reaches no board, no phone and no voice of the host', async () => {
  await using services = await start_test_services([]);
  const reaches = (page: string, path: string, agent?: Agent) => {
    const options = { path, transports: ['websocket'], forceNew: true, agent: agent as never };
    const socket = io(services.url + page, options);
    onTestFinished(() => void socket.close());
    return new Promise((done) => socket.on('connect', () => done(true)).on('connect_error', () => done(false)));
  };
  for (const [page, path] of [
    ['/sp', '/socket.io'],
    ['', '/link'],
  ] as const)
    expect([await reaches(page, path), await reaches(page, path, new Agent({ localAddress }))]).toEqual([true, false]);
  expect(await post(`${services.url}/public-api/baidu-openapi/text2audio`, '{ "tex": "hello" }')).toBe(403);
});

guest_test('a class behind one router gets in, and nobody there by trying codes and passwords', async () => {
  await using services = await start_test_services([]);
  const [owner, friend] = [services.add_user(), services.add_user()];
  const id = await owner.save_work({});
  await owner.request('POST', `/coll/tavlon/${id}`);
  const { data } = await (await owner.request('GET', `/coll/tavlon/collaborator/code/${id}`)).json();

  async function try_often(times: number, path: string, body: object, headers = {}) {
    const tries = Array.from({ length: times }, () => post(services.url + path, JSON.stringify(body), headers));
    return (await Promise.all(tries)).sort();
  }
  const join = (times: number, invite_code: string, headers = friend.headers) =>
    try_often(times, '/coll/tavlon/collaborator/code/add-collaborator', { invite_code }, headers);
  const refused = (status: number, times: number) => [...Array(times).fill(status), ...Array(10).fill(429)];

  expect(await join(110, data.invite_code, { cookie: '' })).toEqual(Array(110).fill(403));
  // In each of two lessons everybody mistypes the code once.
  for (const _lesson of [1, 2]) {
    expect(await join(30, 'WRONG1')).toEqual(Array(30).fill(422));
    expect(await join(30, data.invite_code)).toEqual(Array(30).fill(200));
  }
  expect(await join(50, 'WRONG1')).toEqual(refused(422, 40));
  const guess = { identity: owner.phone_number, password: '123456' };
  expect(await try_often(110, '/tarsk/v3/web/accounts/login', guess)).toEqual(refused(403, 100));
});

guest_test('guests get compressed what is worth it, and whoever is at this computer gets it as it is', async () => {
  await using services = await start_test_services(['resources']);
  const encoding_of = async (path: string, options: RequestOptions) =>
    (await once(get(services.url + path, options), 'response'))[0].resume().headers['content-encoding'];
  const headers = { 'accept-encoding': 'gzip' };
  const cases: [path: string, options: RequestOptions, encoding?: string][] = [
    ['/tavlon.sw', { localAddress, headers }, 'gzip'],
    ['/tavlon.sw', { headers }],
    ['/tavlon.sw', { localAddress }],
    ['/tavlon.sw', { localAddress, headers: { ...headers, range: 'bytes=0-2000' } }],
    ['/favicon_tv4.png', { localAddress, headers }],
  ];
  for (const [path, options, encoding] of cases)
    expect([path, options, await encoding_of(path, options)]).toEqual([path, options, encoding]);
});

guest_test('who is not signed in fills no memory', async () => {
  await using services = await start_test_services([]);
  const { headers } = services.add_user();
  const [url, file] = [`${services.url}/upload`, Buffer.alloc(1e6)];
  // The second is read, and holds no file.
  expect([await post(url, file), await post(url, file, headers)]).toEqual([413, 422]);

  const { hostname: host, port } = new URL(services.url);
  const before = process.memoryUsage().arrayBuffers;
  const connection = connect({ host, port: Number(port), localAddress }).pause();
  onTestFinished(() => void connection.destroy());
  const image = '/application/detect/detect_new.jpg';
  connection.write(`GET ${image} HTTP/1.1\r\nHost: ${host}:${port}\r\n\r\n`.repeat(1000));
  await expect.poll(() => services.received.some(({ path }) => path === image)).toBe(true);
  await fetch(services.url + image);
  expect(process.memoryUsage().arrayBuffers - before).toBeLessThan(30e6);
});

test('who only takes up room loses the oldest connection', async () => {
  const server = await listen(0, tmpdir());
  onTestFinished(() => close_server(server));
  // Real ones would take more files than some systems allow.
  const guests = Array.from({ length: 501 }, () => Object.assign(new PassThrough(), { remoteAddress: '10.0.0.2' }));
  for (const guest of guests) server.emit('connection', guest);
  expect(guests.findIndex(({ destroyed }) => !destroyed)).toBe(1);
});
