/*
 * Checks the size in which a picture is kept for its role, and how the frames of a GIF are drawn
 * or refused. The GIFs are encoded here from rows of digits. Decoded frames are turned back into
 * such rows, so input and expectation read alike.
 */
import { GIFEncoder } from 'gifenc';
import { expect, test } from 'vitest';
import { get_gif_frames } from './gif_frames.ts';
import { get_kept_size } from './image_size.ts';

// For an actor of 5000 x 3000 the shorter side is 2048 / (5000 / 3000) = 1228.8, kept as 1229. A
// side that would round to 0 stays 1.
test.each([
  [5000, 3000, 'actor', 2048, 1229],
  [5000, 3000, 'background', 4096, 2458],
  [3000, 5000, 'background', 2458, 4096],
  [3000, 3000, 'actor', 2048, 2048],
  [2048, 100, 'actor', 2048, 100],
  [9000, 1, 'actor', 2048, 1],
  [5000, 3000, 'cover', 5000, 3000],
] as const)('an image of %i x %i as %s is kept in %i x %i', (width, height, role, kept_width, kept_height) => {
  expect(get_kept_size({ width, height }, role)).toEqual({ width: kept_width, height: kept_height });
});

/** One row of four pixels; "." shows what is below. */
function make_gif(frames: [row: string, disposal: number][]) {
  const gif = GIFEncoder();
  // Colour n has red n, so the red that read_row finds is the digit itself.
  const palette = [0, 1, 2, 3].map((red) => [red, 0, 0]);
  for (const [row, dispose] of frames) {
    const pixels = Uint8Array.from(row.replaceAll('.', '0'), Number);
    gif.writeFrame(pixels, 4, 1, { palette, transparent: true, transparentIndex: 0, dispose });
  }
  gif.finish();
  return gif.bytes().buffer;
}

test('a frame of an animation shows what the frames before it have left', () => {
  const [stays, to_background, to_previous] = [1, 2, 3];
  // Row 2 is undone after it is shown, so row 3 lands on "11.."; row 3 then clears all four
  // pixels.
  const gif = make_gif([
    ['11..', stays],
    ['.2..', to_previous],
    ['..3.', to_background],
    ['...1', to_previous],
    ['2...', stays],
  ]);
  const rows = Array.from(get_gif_frames(gif), ({ data }) => read_row(data));
  expect(rows).toEqual(['11..', '12..', '113.', '...1', '2...']);
});

test.each([
  ['too many frames', 1, 5000],
  ['too many pixels', 9000, 40],
])('a small GIF with %s is refused before any is drawn', (_, width, count) => {
  const gif = GIFEncoder();
  const options = { palette: [[0, 0, 0]], dispose: 1 };
  for (let frame = 0; frame < count; frame++) gif.writeFrame(new Uint8Array(1), 1, 1, options);
  gif.finish();
  const file = gif.bytes();
  // The size of the whole stands after the signature.
  new DataView(file.buffer).setUint16(6, width, true);
  // Only the header claims 9000 x 9000; each encoded frame remains one pixel.
  new DataView(file.buffer).setUint16(8, width, true);
  expect(() => get_gif_frames(file.buffer).next()).toThrow('too');
});

const read_row = (data: Uint8ClampedArray) =>
  Array.from({ length: data.length / 4 }, (_, i) => (data[i * 4 + 3] ? data[i * 4] : '.')).join('');
