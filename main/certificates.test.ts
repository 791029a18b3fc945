import { expect, test } from 'vitest';
import { may_sign_itself } from './certificates.ts';

test.each([
  ['wss://localhost:23321/socket.io/?EIO=4', true],
  ['https://127.0.0.1:23321/', true],
  ['https://127.0.0.1:8964/', true],
  ['https://example.com:8964/', false],
  ['https://localhost:8443/', false],
  ['https://localhost.evil.example:23321/', false],
  ['https://localhost:23321@evil.example/', false],
])('an unknown certificate of %s is accepted: %s', (url, expected) => {
  expect(may_sign_itself(url)).toBe(expected);
});
