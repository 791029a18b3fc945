import { decompressFrames, parseGIF } from 'gifuct-js';
import { expect, test } from 'vitest';
import { encodeGif } from './encode_gif.ts';

test('a white area stays white beside hundreds of shades, though a pixel before it is nearly white', () => {
  const side = 64;
  const shades = Array.from({ length: side * (side - 8) }, (_, at) =>
    [1, 7, 3].map((step) => 247 - ((at * step) % 64)),
  );
  const white = Array.from({ length: side * 8 }, () => [255, 255, 255]);
  const rgba = [[248, 252, 248], ...shades.slice(1), ...white].flatMap((color) => [...color, 255]);
  const gif = encodeGif({ frames: [new Uint8ClampedArray(rgba)], width: side, height: side, delay: 100 });
  const [frame] = decompressFrames(parseGIF(gif.buffer), true);
  expect([...(frame?.patch.slice(-4) ?? [])]).toEqual([255, 255, 255, 255]);
});
