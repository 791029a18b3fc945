import { expect, test } from 'vitest';
import { frame_size, lay_out_sheets } from './frame_sheets.ts';

test.each([
  [1920, 1080, 200, ['120 on 3840 × 4050', '80 on 3840 × 2700']],
  [1080, 1080, 200, ['120 on 4050 × 3840', '80 on 4050 × 2880']],
  [640, 480, 96, ['48 on 3840 × 3840', '48 on 3840 × 3840']],
  [320, 320, 30, ['30 on 3840 × 960']],
])('a clip of %i × %i with %i frames', (width, height, frame_count, sheets) => {
  const layouts = lay_out_sheets(frame_size({ width, height }), frame_count);
  expect(layouts.map((sheet) => `${sheet.count} on ${sheet.width} × ${sheet.height}`)).toEqual(sheets);
});

test('a frame that is wider than a sheet cannot be packed', () => {
  expect(() => lay_out_sheets(frame_size({ width: 5000, height: 400 }), 10)).toThrow('larger than a sheet');
});
