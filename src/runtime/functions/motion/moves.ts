import { is_number } from '#app/utils/numbers.ts';
import type { Point } from '#document/project_document.ts';
import type { StageTarget } from '#stage/objects/stage_target.ts';
import type { RuntimeTask } from '#vorn';

type Coordinate = 'x' | 'y';

/** A task without the script that waits for it. */
type Motion = Pick<RuntimeTask, 'lifetime' | 'on_tick' | 'on_end'>;

/** Moves at once without a time, else gives the glide. A coordinate that is no finite number stays as it is. */
export function move_to(target: StageTarget, x: unknown, y: unknown, time: unknown): Motion | undefined {
  if (!is_number(time) || (!Number.isFinite(x) && !Number.isFinite(y))) return undefined;
  const start = target.get_position();
  const end: Point = {
    x: Number.isFinite(x) ? (x as number) : start.x,
    y: Number.isFinite(y) ? (y as number) : start.y,
  };
  const arrive = () => target.set_position(end.x, end.y);
  if (time === 0) {
    arrive();
    return undefined;
  }
  return {
    lifetime: time * 1000,
    on_tick(_, progress) {
      if (progress) {
        target.set_position(start.x + progress * (end.x - start.x), start.y + progress * (end.y - start.y));
      }
    },
    on_end: arrive,
  };
}

/** Changes a coordinate at once without a time, else gives the glide, to which other scripts may add their moves. */
export function move_by(target: StageTarget, coordinate: unknown, by: unknown, time: unknown): Motion | undefined {
  if (!is_number(time) || !by || !Number.isFinite(by) || (coordinate !== 'x' && coordinate !== 'y')) return undefined;
  const change = by as number;
  const start = target.get_position()[coordinate];
  if (time === 0) {
    const is_taken = target.body?.take_move({ x: 0, y: 0, [coordinate]: change });
    if (!is_taken) set_coordinate(target, coordinate, start + change);
    return undefined;
  }
  const lifetime = time * 1000;
  return {
    lifetime,
    on_tick(elapsed) {
      set_coordinate(target, coordinate, target.get_position()[coordinate] + (change * elapsed) / lifetime);
    },
    on_end: () => set_coordinate(target, coordinate, start + change),
  };
}

function set_coordinate(target: StageTarget, coordinate: Coordinate, value: number) {
  if (coordinate === 'x') target.set_position_x(value);
  else target.set_position_y(value);
}

/** One round of a shake. */
const ROUND: [Coordinate, number][] = [
  ['x', 5],
  ['y', 5],
  ['x', -5],
  ['y', -5],
];
/** Milliseconds until the first step, and from each step to the next. */
const FIRST_STEP = 50;
const NEXT_STEP = 40;

/** The target shakes, and ends where it began. */
export function shake(target: StageTarget, time: unknown): Motion | undefined {
  if (!is_number(time) || time <= 0) return undefined;
  const lifetime = time * 1000;
  let steps = 0;
  return {
    lifetime,
    on_tick(_, progress) {
      if (progress * lifetime <= FIRST_STEP + steps * NEXT_STEP) return;
      const [coordinate, by] = ROUND[steps++ % ROUND.length] as (typeof ROUND)[number];
      move_by(target, coordinate, by, 0);
    },
    on_end() {
      for (const [coordinate, by] of ROUND.slice(0, steps % ROUND.length)) move_by(target, coordinate, -by, 0);
    },
  };
}

/** Turns towards a point; one that stands there already keeps its direction. */
export function face_point(target: StageTarget, { x, y }: Point) {
  const position = target.get_position();
  if (!Number.isFinite(x) || !Number.isFinite(y) || (x === position.x && y === position.y)) return;
  target.set_rotation(Math.atan2(y - position.y, x - position.x));
}
