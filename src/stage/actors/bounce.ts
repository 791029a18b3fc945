import { EdgeFlag, edges_of } from './edges.ts';
import type { StageActor } from './stage_actor.ts';

/** So little of a bounced actor stays over the edge: who asks only then finds it touching, until it moves on. */
const HAIR = 1e-6;

/** How far a simulated body may reach into a wall, which turns it back by itself. */
const WITHIN_WALL = 10;

/** Turns an actor that has reached edges of the view back, and puts it at them. */
export function bounce_off_edges(actor: StageActor, view: { width: number; height: number }) {
  // The rectangle around the image is quickly had, and most actors are away from the edges.
  if (!edges_of(actor.get_bounds(), view, 'collision')) return;
  const reach = actor.get_outline_bounds();
  const margin = actor.body?.is_driven() ? 2 * WITHIN_WALL : 0;
  const edges = reach && edges_of(reach, { width: view.width + margin, height: view.height + margin }, 'collision');
  if (!edges) return;

  const rotation = actor.get_rotation();
  let cos = Math.cos(rotation);
  let sin = Math.sin(rotation);
  if (edges & EdgeFlag.RIGHT) cos = -Math.abs(cos);
  if (edges & EdgeFlag.LEFT) cos = Math.abs(cos);
  if (edges & EdgeFlag.TOP) sin = -Math.abs(sin);
  if (edges & EdgeFlag.BOTTOM) sin = Math.abs(sin);
  // An actor that faces away already is only put back.
  const is_turned = cos !== Math.cos(rotation) || sin !== Math.sin(rotation);
  if (is_turned) {
    const before = actor.get_graph_center();
    actor.set_rotation(Math.atan2(sin, cos));
    const after = actor.get_graph_center();
    const { x, y } = actor.get_graph_position();
    // The image stays where it is, also when the actor turns around a point beside its centre.
    actor.set_graph_position(x + before.x - after.x, y + before.y - after.y);
  }

  // Where it rests, each further bounce leaves half a hair less over the edge, until it touches no more. Not at once:
  // several scripts may let it bounce before another one asks.
  const [edge_x, edge_y] = [view.width / 2, view.height / 2];
  const over = Math.max(reach.max_x - edge_x, -reach.min_x - edge_x, reach.max_y - edge_y, -reach.min_y - edge_y);
  const rest = is_turned ? HAIR : Math.min(over, HAIR) - HAIR / 2;
  // Who runs along the edge would go on touching it, and is put inside.
  const reach_over = (towards_edge: number) => (Math.abs(towards_edge) > HAIR ? rest : -HAIR);
  const { min_x, min_y, max_x, max_y } = actor.get_outline_bounds() ?? reach;
  const [right, bottom] = [edge_x + reach_over(cos), edge_y + reach_over(sin)];
  let [dx, dy] = [0, 0];
  if (edges & EdgeFlag.RIGHT) dx = right - max_x;
  if (edges & EdgeFlag.LEFT) dx = -right - min_x;
  if (edges & EdgeFlag.TOP) dy = -bottom - min_y;
  if (edges & EdgeFlag.BOTTOM) dy = bottom - max_y;
  const { x, y } = actor.get_graph_position();
  actor.set_graph_position(x + dx, y + dy);
}
