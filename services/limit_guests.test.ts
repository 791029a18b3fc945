import type { Socket } from 'node:net';
import { PassThrough } from 'node:stream';
import { expect, test } from 'vitest';
import { limit_guests } from './limit_guests.ts';

test('whoever takes up all the room loses their oldest connections, and nobody else does', () => {
  const connect = (remoteAddress: string) => Object.assign(new PassThrough(), { remoteAddress }) as unknown as Socket;
  const [playing, phone, late] = [connect('10.0.0.9'), connect('10.0.0.2'), connect('10.0.0.3')];
  const idle = Array.from({ length: 20 }, () => connect('10.0.0.9'));
  const take = limit_guests(10, (guest) => guest === playing);
  for (const guest of [phone, playing, ...idle, late]) take(guest);
  expect([playing, phone, late].map(({ destroyed }) => destroyed)).toEqual([false, false, false]);
  expect(idle.map(({ destroyed }) => destroyed)).toEqual(idle.map((_, index) => index < 13));
});
