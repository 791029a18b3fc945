import { io } from 'socket.io-client';
import { expect, test } from 'vitest';
import { start_test_services } from '../testing.ts';

test.each([
  [['firmware-flash', 'arduino', { port: 'COM3' }], 'firmware-done', [expect.stringContaining('neither flash')]],
  [['arduino-builder-compile', '', {}], 'arduino-builder-compile-reply', [expect.stringContaining('nor compile')]],
  [['port-open', '/etc/passwd', { baudRate: 9600 }], 'port-error', ['/etc/passwd', 'No such port.']],
  [['port-write', 'COM3', { not: 'bytes' }], 'port-error', ['COM3', expect.any(String)]],
] as const)('%j is refused', async ([event, ...args], answer, expected) => {
  await using services = await start_test_services([]);
  const socket = io(`${services.url}/sp`, { transports: ['websocket'], forceNew: true });
  socket.emit(event, ...args);
  const received = await new Promise((resolve) => socket.once(answer, (...values) => resolve(values)));
  socket.close();
  expect(received).toEqual(expected);
});
