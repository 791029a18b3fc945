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
