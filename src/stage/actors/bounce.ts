import { EdgeFlag, edges_of } from './edges.ts';
import type { StageActor } from './stage_actor.ts';

/** How far inside the edge a bounced actor stands. */
const GAP = 10;

/** An image that is thin all over has no inner points. */
const reach_of = (actor: StageActor) =>
  actor.get_sample_bounds('internal_points') ?? actor.get_sample_bounds('bounds_points');

/** Turns an actor that has reached edges of the view back, and puts it inside them. */
export function bounce_off_edges(actor: StageActor, view: { width: number; height: number }) {
  // The rectangle around the image is quickly had, and most actors are away from the edges.
  if (!edges_of(actor.get_bounds(), view, 'collision')) return;
  const reach = reach_of(actor);
  const edges = reach && edges_of(reach, view, 'collision');
  if (!edges) return;

  const rotation = actor.get_rotation();
  let cos = Math.cos(rotation);
  let sin = Math.sin(rotation);
  if (edges & EdgeFlag.RIGHT) cos = -Math.abs(cos);
  if (edges & EdgeFlag.LEFT) cos = Math.abs(cos);
  if (edges & EdgeFlag.TOP) sin = -Math.abs(sin);
  if (edges & EdgeFlag.BOTTOM) sin = Math.abs(sin);
  // An actor that faces away already is only put inside.
  if (cos !== Math.cos(rotation) || sin !== Math.sin(rotation)) {
    const before = actor.get_graph_center();
    actor.set_rotation(Math.atan2(sin, cos));
    const after = actor.get_graph_center();
    const { x, y } = actor.get_graph_position();
    // The image stays where it is, also when the actor turns around a point beside its centre.
    actor.set_graph_position(x + before.x - after.x, y + before.y - after.y);
  }

  const { min_x, min_y, max_x, max_y } = reach_of(actor) ?? reach;
  const [right, bottom] = [view.width / 2 - GAP, view.height / 2 - GAP];
  let [dx, dy] = [0, 0];
  if (edges & EdgeFlag.RIGHT) dx = right - max_x;
  if (edges & EdgeFlag.LEFT) dx = -right - min_x;
  if (edges & EdgeFlag.TOP) dy = -bottom - min_y;
  if (edges & EdgeFlag.BOTTOM) dy = bottom - max_y;
  const { x, y } = actor.get_graph_position();
  actor.set_graph_position(x + dx, y + dy);
}
