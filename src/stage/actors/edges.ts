import type { Size } from '#document/project_document.ts';
import type { Bounds } from './placement.ts';

/** The sides of the view, as bits. */
export const EdgeFlag = { RIGHT: 1, LEFT: 2, TOP: 4, BOTTOM: 8 } as const;
const ALL_EDGES = 15;

/** "collision" reaches or crosses an edge, "overstep" lies wholly beyond it. */
export type EdgeMode = 'collision' | 'overstep';

/** The edges of the view to which the bounds (y down) stand so. */
export function edges_of({ min_x, min_y, max_x, max_y }: Bounds, { width, height }: Size, mode: EdgeMode): number {
  const right = width / 2;
  const bottom = height / 2;
  const is_crossing = mode === 'collision';
  return (
    ((is_crossing ? max_x : min_x) >= right ? EdgeFlag.RIGHT : 0) |
    ((is_crossing ? min_x : max_x) <= -right ? EdgeFlag.LEFT : 0) |
    ((is_crossing ? min_y : max_y) <= -bottom ? EdgeFlag.TOP : 0) |
    ((is_crossing ? max_y : min_y) >= bottom ? EdgeFlag.BOTTOM : 0)
  );
}

/** No edges asked for means any. */
export const has_edge = (found: number, asked?: number) => (found & (asked || ALL_EDGES)) !== 0;
