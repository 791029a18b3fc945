import { expect, test } from 'vitest';
import { cutRegions } from './cut_regions.ts';
import { floodFill } from './flood_fill.ts';
import { fitContour, joinPaths, polygon } from './outlines.ts';
import { paper } from './paper_scope.ts';
import { groupOverlappingItems } from './path_operations.ts';
import { cellsBetween, outlineOfCells } from './pixel_cells.ts';
import { SweptDisc } from './swept_disc.ts';

paper.setup(new paper.Size(1, 1));

const square = (x: number, y: number, side = 10) => new paper.Path.Rectangle({ point: [x, y], size: [side, side] });
const areaOf = (path: paper.PathItem | undefined) => Math.abs((path as paper.Path | undefined)?.area ?? 0);

test.each([1, 16, 200])('a brush %i wide that circles three times leaves one ring of that width', (width) => {
  const swept = new SweptDisc(width / 2);
  const at = (degrees: number) => new paper.Point({ angle: degrees, length: 150 });
  for (let degrees = 0; degrees < 1080; degrees += 2) swept.sweep(at(degrees), at(degrees + 2));
  const ring = joinPaths(swept.contours().map((contour) => fitContour(contour, swept.spacing)));
  expect(ring.children).toHaveLength(2);
  expect(areaOf(ring) / (2 * Math.PI * 150 * width)).toBeCloseTo(1, 1);
  expect(ring.bounds.width).toBeCloseTo(300 + width, 0);
});

test('a quick pixel stroke has no gaps, and going back over it adds nothing', () => {
  const [from, to] = [
    { x: 2, y: -1 },
    { x: -3, y: 2 },
  ];
  const cells = [from, ...cellsBetween(from, to)];
  const outline = outlineOfCells([...cells, ...cells], 0);
  expect(outline.map((corners) => polygon(corners).area)).toEqual([9]);
});

test.each([
  ['goes around corners', ['0 9 0', '0 9 0', '0 0 0'], 1, 7],
  ['does not pass a corner', ['0 9', '9 0'], 1, 1],
  ['does not run on into the next row', ['0 0 0', '9 9 0', '0 9 9'], 1, 4],
  ['compares with the first pixel, not the neighbour', ['0 1 2 3'], 2, 3],
  ['stops at transparent pixels', ['0 - 0'], 100, 1],
])('the wand %s', (_, rows, threshold, size) => {
  const values = rows.join(' ').split(' ');
  const data = Uint8ClampedArray.from(values.flatMap((value) => (value === '-' ? [0, 0, 0, 0] : [0, +value, 0, 255])));
  const runs = floodFill({ data, width: values.length / rows.length, height: rows.length }, 0, 0, threshold);
  expect(runs.reduce((sum, [start, end]) => sum + end - start, 0)).toBe(size);
});

test('items that overlap through a third are one set', () => {
  const items = [square(0, 0), square(50, 50), square(16, 0), square(8, 2)];
  expect(groupOverlappingItems(items).map((group) => group.map((item) => items.indexOf(item)))).toEqual([
    [0, 2, 3],
    [1],
  ]);
});

test('two overlapping squares offer their common part and the rest of each', () => {
  const regions = cutRegions([square(0, 0), square(5, 5)]);
  const areas = (list: typeof regions) =>
    list.map(({ area, rest }) => [area, ...rest].map((path) => Math.round(areaOf(path))));
  expect(areas(regions)).toEqual([
    [25, 75, 75],
    [75, 25, 100],
    [75, 100, 25],
  ]);
  expect(areas(cutRegions(regions[0]?.rest ?? []))).toEqual([
    [75, 0, 75],
    [75, 75, 0],
  ]);
});

test('all of an outline belongs to a figure, however it is turned or flipped', () => {
  const outlined = { fillColor: '#00ff00', strokeColor: '#ff0000', strokeWidth: 40 };
  const square = new paper.Shape.Rectangle({ point: [10, 10], size: [100, 100], ...outlined });
  square.rotate(45);
  expect(square.strokeBounds.width).toBeCloseTo(140 * Math.SQRT2);
  const rounded = new paper.Path.Rectangle({ point: [10, 10], size: [100, 100], radius: 20, ...outlined });
  rounded.scale(1, -1);
  expect([rounded.strokeBounds.width, rounded.strokeBounds.height]).toEqual([140, 140]);
});
