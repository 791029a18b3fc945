import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { default_video_name, probe_video } from './video_file.ts';

const clip = (name: string) => readFileSync(`tests/features/video/clips/${name}.mp4`);
const h264 = clip('green_then_red');

/** Fills the file up with a "free" box. */
function padded(size: number) {
  const box = Buffer.alloc(size - h264.length);
  box.writeUInt32BE(box.length);
  box.write('free', 4);
  return Buffer.concat([h264, box]);
}

test.each([
  ['H.264 under the brand "mp41"', h264, 'video/mp4', { width: 320, height: 240, duration: expect.closeTo(5) }],
  ['20 MB', padded(20971520), 'video/mp4', expect.objectContaining({ width: 320 })],
  ['a byte more', padded(20971521), 'video/mp4', 'upload_file_size_limit'],
  ['another codec', clip('vp9'), 'video/mp4', 'coding_error'],
  ['no video', Buffer.from('only a text, and a name that ends in .mp4'), 'video/mp4', 'file_origin_type_error'],
  ['another type', h264, 'video/quicktime', 'file_format_error'],
])('a file with %s', async (_case, bytes, type, expected) => {
  expect(await probe_video(new Blob([new Uint8Array(bytes)], { type }))).toEqual(expected);
});

test.each([
  ['1 clip.mp4', 'Video1 clip'],
  ['.mp4', 'Video'],
  ['假期(2).mp4', '假期2'],
  ['e\u0301te\u0301.mp4', 'été'],
])('the file %s gives the clip %s', (file_name, name) => {
  expect(default_video_name(file_name, 'Video')).toBe(name);
});
