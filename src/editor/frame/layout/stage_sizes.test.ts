import { expect, test } from 'vitest';
import { StageType } from '#document/stage_size.ts';
import { dragged_width, full_screen_view_size, stage_view_size, widest_stage_area } from './stage_sizes.ts';

const { Vertical, Landscape_16_9 } = StageType;

test('a dragged column keeps room for the stage, and leaves none beside it', () => {
  const widest = widest_stage_area(652, Vertical);
  expect(widest).toBeCloseTo(469.16, 1);
  expect([100, 400, 900].map((x) => dragged_width(x, widest))).toEqual([370, 400, widest]);
});

test.each([
  ['as wide as the column', 469.16, 652, Vertical, [449.16, 652]],
  ['narrower than the column', 370, 652, Vertical, [350, 508.06]],
  ['of full height in a low window', 350, 352, Vertical, [242.49, 352]],
  ['across', 480, 652, Landscape_16_9, [460, 258.75]],
])('a stage %s keeps its proportion', (_, area_width, theatre_height, type, [width, height]) => {
  const view = stage_view_size(area_width, theatre_height, type);
  expect(view.width).toBeCloseTo(width ?? 0, 1);
  expect(view.height).toBeCloseTo(height ?? 0, 1);
});

test.each([
  [
    { width: 1750, height: 600 },
    { width: 800, height: 450 },
  ],
  [
    { width: 1350, height: 900 },
    { width: 1200, height: 675 },
  ],
])('on a page of %o a stage of 800 x 450 fills the screen at %o', (page, view) => {
  expect(full_screen_view_size(page, { width: 800, height: 450 })).toEqual(view);
});
