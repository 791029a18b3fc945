import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Server, type Socket } from 'socket.io';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { Vorn } from '#vorn';
import {
  close_mobile_control_client,
  init_mobile_control_client,
  read_coordinate,
  type ServerDataListener,
} from './controller_client.ts';

/** Gives the server's end of the editor's socket. */
async function connect(on_data: ServerDataListener = () => {}) {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const io = new Server(server);
  onTestFinished(async () => {
    vi.useRealTimers();
    close_mobile_control_client();
    await io.close();
  });
  init_mobile_control_client({} as Vorn, `ws://127.0.0.1:${(server.address() as AddressInfo).port}`, on_data);
  return new Promise<Socket>((resolve) => io.on('connection', resolve));
}

const read_x = () => read_coordinate('rocker', 'mobile_1', 'x');

test('a phone that does not stream is asked each time', async () => {
  const relay = await connect();
  const answers = [{ value: { x: 40 } }, { value: { x: 'far' } }, {}];
  relay.on('get_rocker', () => relay.emit('mobile1_rocker', answers.shift()));
  expect([await read_x(), await read_x(), await read_x()]).toEqual([40, 0, 0]);
});

test('a streamed joystick is read without waiting, until its phone falls silent', async () => {
  const relay = await connect();
  relay.once('get_rocker', () => relay.emit('mobile1_rocker', { value: { x: 70 }, is_streamed: true }));
  expect(await read_x()).toBe(70);
  expect(read_x()).toBe(70);

  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  await vi.advanceTimersByTimeAsync(1001);
  expect(read_x()).toBe(70);
  await vi.advanceTimersByTimeAsync(2000);
  const unanswered = read_x();
  await vi.advanceTimersByTimeAsync(2000);
  await expect(unanswered).resolves.toBe(0);
});

test('a connection that breaks is made again', async () => {
  const relay = await connect();
  const again = once(relay.nsp, 'connection');
  relay.conn.close();
  const [second] = await again;
  second.on('get_rocker', () => second.emit('mobile1_rocker', { value: { x: 40 } }));
  expect(await read_x()).toBe(40);
});

test('an editor whose phones another one has reads nothing from them until it has them back', async () => {
  const on_data = vi.fn();
  const relay = await connect(on_data);
  relay.on('get_rocker', () => relay.emit('mobile1_rocker', { value: { x: 40 } }));
  relay.emit('force_disconnect');
  await expect.poll(() => on_data.mock.lastCall?.[1]).toBe(true);
  expect(await read_x()).toBe(0);
  relay.emit('mobile_list', { mobile_list: { mobile_1: 'phone' } });
  await expect.poll(() => on_data.mock.lastCall).toEqual([{ mobile_list: { mobile_1: 'phone' } }, false]);
  expect(await read_x()).toBe(40);
});
