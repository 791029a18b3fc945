import { get_group_info } from '#runtime/control/run_lookups.ts';
import { EdgeFlag } from '#stage/actors/edges.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { quick_function } from '#vorn';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';

/** Without an entry any edge counts. */
const edges: Record<string, number> = {
  __edge_left: EdgeFlag.LEFT,
  __edge_top: EdgeFlag.TOP,
  __edge_bottom: EdgeFlag.BOTTOM,
  __edge_right: EdgeFlag.RIGHT,
};
const boundaries: Record<string, number> = {
  1: EdgeFlag.LEFT,
  2: EdgeFlag.TOP,
  3: EdgeFlag.BOTTOM,
  4: EdgeFlag.RIGHT,
};

const touches_edge = (actor: StageActor, edge?: number) =>
  actor.body?.touches_edge(edge) || actor.check_relation_with_edge('collision', edge);

/** Whether actors touch one another, the pointer, an edge or a colour. */
export function touching_domain_functions({ vorn, stage, clones, get_mouse_data }: FunctionParts): FunctionTable {
  const { data, app, actors } = stage;
  /** Who has found in this frame that they touch an actor, with those of its scripts that have heard of it. */
  const found = new Map<StageActor, Map<StageActor, Set<string>>>();
  vorn.get_event_bus().runtime_manager.before_update.immediate.sub(() => found.clear());

  /**
   * Two that ask about each other hear the same: a basket counts the apple that has gone back to its tree on touching it.
   * A script that asks again may have stepped back, and in a warp anybody may have moved.
   */
  function are_touching(asking: StageActor, other: StageActor, script_id: string, is_in_warp: boolean): boolean {
    const heard = is_in_warp ? undefined : found.get(asking)?.get(other);
    if (heard && !heard.has(script_id)) {
      heard.add(script_id);
      return true;
    }
    const is_touching = asking.body?.touches_actor(other.id) || asking.check_bumped(other.id).value === true;
    if (is_touching) found.set(other, (found.get(other) ?? new Map()).set(asking, new Set()));
    return is_touching;
  }

  /** The actors that a menu entry stands for: one, a group or a camp; clones come before their actor. */
  function find_actors(name: string, with_clones: boolean): StageActor[] {
    const ids = (): readonly string[] => {
      if (name.includes('camp')) return actors.get_actor_ids(name);
      const group = get_group_info(name);
      const own = group.length > 0 ? group : [name];
      return with_clones ? own.flatMap((id) => [...clones.get_cloned_actor_ids(id), id]) : own;
    };
    return ids().flatMap((id) => data.get_internal_actor(id) ?? []);
  }

  const find_asking = (name: string, entity_id: string) =>
    name === '__self'
      ? [data.get_internal_actor(entity_id)].filter((actor) => actor !== undefined)
      : find_actors(name, false);

  const is_visible = (actor: StageActor) => actor.get_visible();

  return {
    bump: quick_function(
      ['sprite1', 'sprite2', 'warp'],
      (sprite1: unknown, sprite2: unknown, warp: unknown, script_id: string, entity_id: string) => {
        const name = String(sprite2);
        const asking = find_asking(String(sprite1), entity_id);
        if (name === '__mouse') {
          const { x, y } = get_mouse_data();
          if (Math.abs(x) > app.width / 2 || Math.abs(y) > app.height / 2) return false;
          return asking.some((actor) => is_visible(actor) && actor.hit_test(x, y));
        }
        if (name.includes('edge')) {
          return asking.some((actor) => is_visible(actor) && touches_edge(actor, edges[name]));
        }
        const others = find_actors(name, true);
        return asking.some((a) => others.some((b) => a !== b && are_touching(a, b, script_id, warp === true)));
      },
    ),
    bump_into_color: ({ sprite, color }, _interpreter_id, entity_id) =>
      find_asking(String(sprite), entity_id).some(
        (actor) => is_visible(actor) && actor.check_bumped_color(String(color).replace('#', '')).value === true,
      ),
    self_out_of_boundary: ({ boundary }, _interpreter_id, entity_id) =>
      data.get_internal_actor(entity_id)?.check_relation_with_edge('overstep', boundaries[String(boundary)]) ?? false,
  };
}
