import { expect, test } from 'vitest';
import { declared_size } from './image_size.ts';

test.each([
  ['a PNG', '89504e470d0a1a0a 0000000d49484452 00000280 000001e0 0802000000 00000000', { width: 640, height: 480 }],
  ['a GIF', '474946383961 8002 e001 0000000000000000000000000000000000000000', { width: 640, height: 480 }],
  [
    'a JPEG with a table before its image',
    'ffd8 ffc4 0006 00000000 ffc0 0011 08 01e0 0280 0300000000000000000000',
    { width: 640, height: 480 },
  ],
  [
    'a lossless WebP',
    '52494646 00000000 57454250 5650384c 00000000 2f 7fc27700 0000000000',
    { width: 640, height: 480 },
  ],
  [
    'a WebP with an extended header',
    '52494646 00000000 57454250 56503858 0a000000 00000000 7f0200 df0100',
    { width: 640, height: 480 },
  ],
  [
    'a BMP from the top',
    '424d 000000000000000000000000 28000000 80020000 20feffff 00000000',
    { width: 640, height: 480 },
  ],
  ['a JPEG that is cut off', 'ffd8 ffe0 ffff 000000000000000000000000000000000000000000000000', undefined],
  ['a text', '3c68746d6c3e3c2f68746d6c3e3c68746d6c3e3c2f68746d6c3e3c2f68746d6c3e', undefined],
])('the size of %s', (_, hex, size) => {
  expect(declared_size(Buffer.from(hex.replaceAll(' ', ''), 'hex'))).toEqual(size);
});
