import { expect, test } from 'vitest';
import { file_response } from './file_response.ts';

test.each([
  [null, 200, '0123456789', null],
  ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
  ['bytes=8-', 206, '89', 'bytes 8-9/10'],
  ['bytes=-3', 206, '789', 'bytes 7-9/10'],
  ['bytes=9-99', 206, '9', 'bytes 9-9/10'],
  ['bytes=10-', 416, '', 'bytes */10'],
])('the range %s', async (range, ...expected) => {
  const response = file_response(Buffer.from('0123456789'), range, {});
  expect([response.status, await response.text(), response.headers.get('content-range')]).toEqual(expected);
});
