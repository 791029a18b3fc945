import { clamp } from '#app/utils/numbers.ts';
import { project } from '../document/paint_project.ts';
import { MAX_VIEW_ZONE_SIZE } from '../document/selection.ts';
import { paper } from '../geometry/paper_scope.ts';
import type { Gesture, Press } from './tool.ts';

/** How far the view's edges may be from the stage's centre. */
const LIMIT = { x: (MAX_VIEW_ZONE_SIZE + 160) / 2, y: (MAX_VIEW_ZONE_SIZE + 72) / 2 };

/** Moves the drawing in the view, no further than the edge of the working area. */
export function moveViewPosition(offset: paper.Point) {
  const { center, size } = project.view;
  const limited = (axis: 'x' | 'y', length: number) => {
    const room = Math.max(LIMIT[axis] - length / 2, Math.abs(center[axis]));
    return clamp(center[axis] - offset[axis], -room, room);
  };
  project.setViewCenter(new paper.Point(limited('x', size.width), limited('y', size.height)));
}

/** The hand: the point that was pressed stays under the pointer. */
export function grab({ point: held }: Press): Gesture {
  project.setMouseCursor('grabbing');
  return { move: (point) => moveViewPosition(point.subtract(held)) };
}
