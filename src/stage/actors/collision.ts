import type { StageActor } from './stage_actor.ts';

const STEP = 2;
/** With so many opaque samples in common two actors touch. */
const MIN_SAMPLES = 5;

const is_tiny = (actor: StageActor) => actor.get_width() * actor.get_height() < 2 * MIN_SAMPLES;

/** Whether two actors touch with what can be seen of them. */
export function are_touching(a: StageActor, b: StageActor): boolean {
  if (!a.get_visible() || !b.get_visible() || a.parent_scene !== b.parent_scene) return false;
  const [one, other] = [a.get_bounds(), b.get_bounds()];
  const min_x = Math.max(one.min_x, other.min_x);
  const max_x = Math.min(one.max_x, other.max_x);
  const min_y = Math.max(one.min_y, other.min_y);
  const max_y = Math.min(one.max_y, other.max_y);
  if (min_x >= max_x || min_y >= max_y) return false;
  if (a.has_left_stage() || b.has_left_stage()) return false;

  const touches_a = a.point_test();
  const touches_b = b.point_test();
  let missing = is_tiny(a) || is_tiny(b) ? 1 : MIN_SAMPLES;
  for (let x = min_x + 0.5; x < max_x; x += STEP) {
    for (let y = min_y + 0.5; y < max_y; y += STEP) {
      const point = { x, y };
      if (touches_a(point) && touches_b(point) && --missing === 0) return true;
    }
  }
  return false;
}
