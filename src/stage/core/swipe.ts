import type { Point } from '#document/project_document.ts';
import type { SwipeDirection } from './stage_events.ts';

const MIN_LENGTH = 10;
/** In page pixels per millisecond. */
const MIN_SPEED = 0.3;

/** Where a press went that was long and quick enough for a swipe. Points are in page pixels. */
export function swipe_direction(from: Point, to: Point, duration: number): SwipeDirection | undefined {
  const x = to.x - from.x;
  const y = to.y - from.y;
  const length = Math.max(Math.abs(x), Math.abs(y));
  if (length < MIN_LENGTH || length / Math.max(duration, 1) < MIN_SPEED) return undefined;
  if (Math.abs(x) >= Math.abs(y)) return x > 0 ? 'right' : 'left';
  return y > 0 ? 'down' : 'up';
}
