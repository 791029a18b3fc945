import { get_group_info } from '#runtime/control/run_lookups.ts';
import { EdgeFlag } from '#stage/actors/edges.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import type { StageScene } from '#stage/scenes/stage_scene.ts';
import { quick_function } from '#vorn';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { on_run_end } from '../run_end.ts';
import { FeltTouches, type Question } from './felt_touches.ts';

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

/** Those of a group, or one actor. */
function members_of(name: string): readonly string[] {
  const group = get_group_info(name);
  return group.length > 0 ? group : [name];
}

/** Whether a menu entry stands for an actor, also for a clone that has been deleted. */
const stands_for = (name: string, actor: StageActor) =>
  actor.get_group() === name || members_of(name).includes(actor.get_prototype_actor_id() ?? actor.id);

/** Whether actors touch one another, the pointer, an edge or a colour. */
export function touching_domain_functions({ vorn, stage, clones, get_mouse_data }: FunctionParts): FunctionTable {
  const { data, app, actors } = stage;
  const felt = new FeltTouches();
  const events = vorn.get_event_bus();
  let scenes: StageScene[] = [];
  events.runtime_manager.before_update.immediate.sub(() => {
    felt.begin_frame();
    scenes = [...data.scenes.values()].filter(({ container }) => container.visible);
  });
  on_run_end(events, () => felt.clear());

  /**
   * The scripts of a scene go on when another one shows, but nobody touches there. In a scene that has come in this frame
   * its start scripts first put all in place.
   */
  const is_in_view = ({ parent_scene }: StageActor) => parent_scene.container.visible && scenes.includes(parent_scene);

  const are_touching = (one: StageActor, other: StageActor) =>
    is_in_view(one) && (one.body?.touches_actor(other.id) || one.check_bumped(other.id).value === true);

  /** The actors that a menu entry stands for: one, a group or a camp; clones come before their actor. */
  function find_actors(name: string, with_clones: boolean): StageActor[] {
    const ids = (): readonly string[] => {
      if (name.includes('camp')) return actors.get_actor_ids(name);
      const own = members_of(name);
      return with_clones ? own.flatMap((id) => [...clones.get_cloned_actor_ids(id), id]) : own;
    };
    return ids().flatMap((id) => data.get_internal_actor(id) ?? []);
  }

  const find_asking = (name: string, entity_id: string) =>
    name === '__self'
      ? [data.get_internal_actor(entity_id)].filter((actor) => actor !== undefined)
      : find_actors(name, false);

  function touch_others(asking: StageActor[], name: string, question: Question, is_in_warp: boolean): boolean {
    const others = find_actors(name, true);
    for (const one of asking) {
      const touched = others.find((other) => one !== other && are_touching(one, other));
      if (!touched) continue;
      felt.feel(one, touched, question);
      return true;
    }
    // In a warp actors move within a frame, and only what is so now counts.
    if (is_in_warp) return false;
    return felt.has_missed(asking, (actor) => stands_for(name, actor), question);
  }

  return {
    bump: quick_function(
      ['sprite1', 'sprite2', 'warp', 'block_id', 'awaited_id'],
      (
        sprite1: unknown,
        sprite2: unknown,
        warp: unknown,
        block_id: unknown,
        awaited_id: unknown,
        _: string,
        entity_id: string,
      ) => {
        const name = String(sprite2);
        const asking = find_asking(String(sprite1), entity_id);
        if (name === '__mouse') {
          const { x, y } = get_mouse_data();
          if (Math.abs(x) > app.width / 2 || Math.abs(y) > app.height / 2) return false;
          return asking.some((actor) => actor.get_visible() && is_in_view(actor) && actor.hit_test(x, y));
        }
        if (name.includes('edge')) {
          return asking.some((actor) => actor.get_visible() && is_in_view(actor) && touches_edge(actor, edges[name]));
        }
        const { x, y } = data.get_internal_actor(entity_id)?.placement ?? { x: 0, y: 0 };
        const question = { entity_id, block_id: String(block_id), x, y };
        if (touch_others(asking, name, question, warp === true)) return true;
        return awaited_id !== undefined && felt.has_ended_wait(String(awaited_id), question);
      },
    ),
    bump_into_color: ({ sprite, color }, _interpreter_id, entity_id) =>
      find_asking(String(sprite), entity_id).some(
        (actor) =>
          actor.get_visible() &&
          is_in_view(actor) &&
          actor.check_bumped_color(String(color).replace('#', '')).value === true,
      ),
    self_out_of_boundary: ({ boundary }, _interpreter_id, entity_id) =>
      data.get_internal_actor(entity_id)?.check_relation_with_edge('overstep', boundaries[String(boundary)]) ?? false,
  };
}
