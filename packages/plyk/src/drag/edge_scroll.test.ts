import { afterEach, expect, test, vi } from 'vitest';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { EdgeScroll } from './edge_scroll.ts';

const FRAME = 20;

afterEach(() => vi.unstubAllGlobals());

/** How far a workspace of 1000 px scrolls while the pointer is at these places, one a frame. */
function scroll_during(places: number[]) {
  let frame: FrameRequestCallback | undefined;
  vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => {
    frame = callback;
    return 1;
  });
  vi.stubGlobal('cancelAnimationFrame', () => {
    frame = undefined;
  });
  const scroll_xy = { x: 0, y: 0 };
  const workspace = {
    svg_root: { getBoundingClientRect: () => ({ left: 0, top: 0, right: 1000, bottom: 1000 }) },
    scroll_xy,
    scroll_within_content: (x: number, y: number) => Object.assign(scroll_xy, { x, y }),
  };
  const edge_scroll = new EdgeScroll(workspace as unknown as WorkspaceSvg);
  for (const [index, x] of places.entries()) {
    edge_scroll.point_at(x, 500);
    frame?.(1000 + index * FRAME);
  }
  return scroll_xy.x;
}

const way = (from: number, step: number, count: number) => Array.from({ length: count }, (_, i) => from + i * step);

test('the workspace scrolls for a hand that rests at its edge, not for one on its way to the toolbox', () => {
  expect(scroll_during(way(50, -1, 60))).toBe(0);
  expect(scroll_during(way(20, 0, 60))).toBeGreaterThan(50);
  // Once it scrolls, the hand may move along.
  expect(scroll_during([...way(20, 0, 30), ...way(20, -0.5, 30)])).toBeGreaterThan(50);
});
