// @vitest-environment page
import { expect, test } from 'vitest';
import { paper } from '../geometry/paper_scope.ts';
import { exportFrameSvg } from './export_svg.ts';

paper.setup(new paper.Size(1, 1));

test('closed curves end exactly where they start, so that a thick stroke has no spike there', async () => {
  const blots = Array.from({ length: 30 }, (_, at) => {
    const blot = new paper.Path.RegularPolygon({ center: [0, 0], sides: 7, radius: 10 + at, fillColor: '#ff0000' });
    blot.smooth();
    return blot;
  });
  const { file } = await exportFrameSvg(blots, 1);
  const paths = [...(await file.text()).matchAll(/ d="(.*?)"/g)].map(([, data = '']) => paper.PathItem.create(data));
  expect(paths.map((path) => (path as paper.Path).segments.length)).toEqual(blots.map(() => 7));
});

test('a bitmap keeps its pixels when something is drawn beside it', async () => {
  const ratio = 8 / 9;
  const image = Object.assign(document.createElement('img'), { src: 'data:image/png;base64,', width: 48, height: 32 });
  const bitmap = new paper.Raster(image);
  bitmap.scale(ratio);
  const dot = new paper.Path.Circle({ center: [-40, -30], radius: 3.3, fillColor: '#ff0000' });
  const svg = await (await exportFrameSvg([bitmap, dot], ratio)).file.text();
  const [, left, top] = /translate\((.*?),(.*?)\)/.exec(svg) ?? [];
  const [, scale] = /<use [^>]*scale\((.*?),/.exec(svg) ?? [];
  // Its corner, in pixels of the whole image.
  const corner = [Number(left) / ratio - 24, Number(top) / ratio - 16];
  expect(corner).toEqual(corner.map((length) => expect.closeTo(Math.round(length), 6)));
  expect(Number(scale) / ratio).toBeCloseTo(1, 9);
});
