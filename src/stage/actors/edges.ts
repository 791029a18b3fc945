import type { Size } from '#document/project_document.ts';
import type { Bounds } from './placement.ts';

/** The sides of the view, as bits. */
export const EdgeFlag = { RIGHT: 1, LEFT: 2, TOP: 4, BOTTOM: 8 } as const;
const ALL_EDGES = 15;

/** "collision" reaches or crosses an edge, "overstep" lies wholly beyond it. */
export type EdgeMode = 'collision' | 'overstep';

/** The edges of the view to which the bounds (y down) stand so. */
export function edges_of({ min_x, min_y, max_x, max_y }: Bounds, { width, height }: Size, mode: EdgeMode): number {
  const [right, bottom] = [width / 2, height / 2];
  const is_at =
    mode === 'collision'
      ? { RIGHT: max_x >= right, LEFT: min_x <= -right, TOP: min_y <= -bottom, BOTTOM: max_y >= bottom }
      : { RIGHT: min_x >= right, LEFT: max_x <= -right, TOP: max_y <= -bottom, BOTTOM: min_y >= bottom };
  return (
    (is_at.RIGHT ? EdgeFlag.RIGHT : 0) |
    (is_at.LEFT ? EdgeFlag.LEFT : 0) |
    (is_at.TOP ? EdgeFlag.TOP : 0) |
    (is_at.BOTTOM ? EdgeFlag.BOTTOM : 0)
  );
}

/** No edges asked for means any. */
export const has_edge = (found: number, asked?: number) => (found & (asked || ALL_EDGES)) !== 0;
