import { clamp } from '#app/utils/numbers.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import type { FunctionParts, FunctionTable } from './function_parts.ts';
import { get_running_actor } from './stage_targets.ts';

/** Which new layer an actor gets for its old one; 0 is the bottom. */
const moves: Record<string, (layer: number, top: number) => number> = {
  peak: (_, top) => top,
  bottom: () => 0,
  previous_level: (layer) => layer + 1,
  next_level: (layer) => layer - 1,
};

/** Which actors cover others. What pens have drawn lies right above one of them, or else below all. */
export function layer_domain_functions({ stage, clones }: FunctionParts): FunctionTable {
  const pen_holder_layer = ({ parent_scene }: StageActor) => parent_scene.get_brush_target()?.get_z_index() ?? -1;

  /** The pen's drawings lie above another actor from now on. */
  function hold_pen({ parent_scene }: StageActor, actor_id: string | undefined) {
    if (actor_id === undefined) parent_scene.unset_brush_target();
    else parent_scene.set_brush_target(actor_id);
  }

  /** Moves an actor, but not to the other side of what pens have drawn. */
  function move(actor: StageActor, wanted: number) {
    const ids = actor.parent_scene.get_actor_ids();
    const layer = actor.get_z_index();
    const pen = pen_holder_layer(actor);
    const [lowest, highest] = layer > pen ? [pen + 1, ids.length - 1] : [0, pen];
    const new_layer = clamp(Math.round(wanted), lowest, highest);
    if (new_layer === layer) return;
    if (layer === pen) hold_pen(actor, ids[layer - 1]);
    else if (new_layer === pen) hold_pen(actor, actor.id);
    clones.set_actor_z_index(actor, new_layer);
  }

  function move_by_name(entity_id: string, name: unknown, steps?: unknown) {
    const actor = get_running_actor(stage, entity_id);
    if (!actor) return;
    const layer = actor.get_z_index();
    const top = actor.parent_scene.actor_container.children.length - 1;
    if (name === 'n') {
      if (typeof steps === 'number' && !Number.isNaN(steps)) move(actor, layer + steps);
    } else {
      const wanted = moves[String(name)]?.(layer, top);
      if (wanted !== undefined) move(actor, wanted);
    }
  }

  return {
    set_theatre_layer: ({ layer, n }, _interpreter_id, entity_id) => move_by_name(entity_id, layer, n),

    /** To the other side of what pens have drawn. */
    set_layer_with_pen({ position }, _interpreter_id, entity_id) {
      const actor = get_running_actor(stage, entity_id, 'use_pen_blocks_in_scene');
      if (!actor) return;
      const ids = actor.parent_scene.get_actor_ids();
      const layer = actor.get_z_index();
      const pen = pen_holder_layer(actor);
      if (position === 'below' && layer > pen) {
        if (pen < 0) hold_pen(actor, actor.id);
        clones.set_actor_z_index(actor, 0);
      } else if (position === 'above' && layer <= pen) {
        if (layer === pen) hold_pen(actor, ids[layer - 1]);
        clones.set_actor_z_index(actor, ids.length - 1);
      }
    },

    // Of older projects.
    set_top: (_args, _interpreter_id, entity_id) => move_by_name(entity_id, 'peak'),
    self_change_layer: ({ n }, _interpreter_id, entity_id) => move_by_name(entity_id, 'n', n),
  };
}
