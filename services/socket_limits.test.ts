import { once } from 'node:events';
import { get, type IncomingMessage } from 'node:http';
import type { Socket } from 'node:net';
import { expect, test } from 'vitest';
import WebSocket from 'ws';
import { start_test_services } from './testing.ts';

const PATH = '/busy';
const GUEST = '127.0.0.2';

/** A connection that sends whatever it likes, and reads only when it is told to; and the extensions that it got. */
async function connect(url: string, localAddress?: string) {
  const headers = {
    connection: 'upgrade',
    upgrade: 'websocket',
    'sec-websocket-version': '13',
    'sec-websocket-key': 'dGhlIHNhbXBsZSBub25jZQ==',
    'sec-websocket-extensions': 'permessage-deflate',
  };
  const asked = get(`${url}${PATH}/?EIO=4&transport=websocket`, { headers, localAddress });
  const [answer, connection]: [IncomingMessage, Socket] = (await once(asked, 'upgrade')) as never;
  return { connection: connection.pause(), extensions: answer.headers['sec-websocket-extensions'] };
}

/** With a mask of zeros. */
function frame(text: string) {
  const head = Buffer.from([0x81, 0xfe, 0, 0, 0, 0, 0, 0]);
  head.writeUInt16BE(text.length, 2);
  return Buffer.concat([head, Buffer.from(text)]);
}

test('of many messages that come together, others wait for one only', async () => {
  let is_connected = false;
  let handled = 0;
  let before_next_turn = 0;
  await using services = await start_test_services([], ({ open_socket }) => {
    open_socket(PATH).on('connection', (socket) => {
      is_connected = true;
      socket.once('hello', () => setImmediate(() => (before_next_turn = handled)));
      socket.on('hello', () => (handled += 1));
    });
  });
  const { connection } = await connect(services.url);
  connection.write(frame('40'));
  await expect.poll(() => is_connected).toBe(true);
  connection.write(Buffer.concat(Array(100).fill(frame('42["hello"]'))));
  await expect.poll(() => handled).toBe(100);
  connection.destroy();
  expect(before_next_turn).toBeLessThan(10);
});

test('whoever reads no answers is not read either, until they do', async () => {
  let is_waiting = () => false;
  await using services = await start_test_services([], ({ open_socket }) => {
    open_socket(PATH).engine.on('connection', ({ request }) => (is_waiting = () => request.websocket.isPaused));
  });
  const { connection } = await connect(services.url);
  const [length, times] = [60_000, 1000];
  const question = frame(`40/${'x'.repeat(length)},`);
  for (let n = 0; n < times; n++) connection.write(question);
  await expect.poll(() => is_waiting()).toBe(true);
  expect(connection.writableLength).toBeGreaterThan(0);
  connection.resume();
  await expect.poll(() => connection.bytesRead).toBeGreaterThan(length * times);
  connection.destroy();
});

// A Mac has no second address of its own.
const guest_test = test.skipIf(process.platform === 'darwin');

guest_test('only guests get long messages compressed', async () => {
  await using services = await start_test_services([], ({ open_socket }) => void open_socket(PATH));
  const [guest, here] = [await connect(services.url, GUEST), await connect(services.url)];
  for (const { connection } of [guest, here]) connection.destroy();
  expect([guest.extensions, here.extensions]).toEqual([expect.stringContaining('permessage-deflate'), undefined]);
});

guest_test('a guest gets a long message before the short one that then went to everybody', async () => {
  await using services = await start_test_services([], ({ open_socket }) => {
    const io = open_socket(PATH);
    io.on('connection', (socket) => {
      socket.emit('list', 'x'.repeat(5000));
      io.emit('update');
    });
  });
  const url = `${services.url.replace('http', 'ws')}${PATH}/?EIO=4&transport=websocket`;
  const guest = new WebSocket(url, { localAddress: GUEST });
  const events: string[] = [];
  guest.on('open', () => guest.send('40'));
  guest.on('message', (message) => events.push(...(/^42\["(\w+)/.exec(String(message))?.slice(1) ?? [])));
  await expect.poll(() => events).toEqual(['list', 'update']);
  guest.terminate();
});
