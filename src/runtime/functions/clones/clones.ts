import type { Point } from '#document/project_document.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import type { DomainFunction } from '#vorn';
import { domain_error } from '../domain_error.ts';
import { get_scene_or_actor_property } from '../entity_properties.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { on_run_end } from '../run_end.ts';
import { get_running_actor, has_uuid } from '../stage_targets.ts';

const coordinate = (value: unknown) => (typeof value === 'number' && !Number.isNaN(value) ? value : 0);

export function clone_domain_functions({ vorn, stage, clones }: FunctionParts): FunctionTable {
  const { data, actors } = stage;
  const events = vorn.get_event_bus();
  on_run_end(events, () => clones.clear());
  events.runtime_data.entity_dispose.immediate.sub(({ entity_id }) => {
    const clone = data.get_internal_actor(entity_id);
    if (!clone) return;
    clones.clear_cloned_actors_cache(clone.get_prototype_actor_id() ?? '', entity_id);
    actors.destroy_actor(entity_id);
  });

  /** The clone of an actor on the stage, after the runtime has made one for its scripts. */
  function generate_clone_actor(source: StageActor, clone_id: string, position?: Point) {
    const clone = clones.clone_actor(source, clone_id);
    if (position) clone?.set_position(position.x, position.y);
    // What the pen draws stays right above the uppermost of them.
    const { parent_scene } = source;
    const pen_holder = parent_scene.get_brush_target()?.id;
    if (pen_holder === source.id || clones.is_cloned_actor_in_linked_list(pen_holder ?? '', source.id)) {
      parent_scene.set_brush_target(clone_id);
    }
  }

  /** `is_mirror`: the clone runs what stands under its hat for new clones. */
  const clone =
    (error_id: string, is_mirror: boolean): DomainFunction =>
    ({ sprite, x, y }, _interpreter_id, entity_id, { runtime_manager, find_hat }) => {
      const source = data.get_internal_actor(sprite === '__self' ? entity_id : String(sprite));
      if (!source) throw domain_error(error_id);
      if (source.get_is_clone()) {
        if (find_hat()?.type === 'start_as_a_mirror') throw domain_error('clone_body_clone_itself');
        // Clones run the actor's other scripts, too. What those say of new clones is for the actor alone.
        return;
      }
      const clone_id = runtime_manager.clone_entity(source.id, is_mirror);
      const position = is_mirror ? undefined : { x: coordinate(x), y: coordinate(y) };
      if (clone_id !== undefined) generate_clone_actor(source, clone_id, position);
    };

  const remove: DomainFunction = (_args, _interpreter_id, entity_id, { runtime_manager }) => {
    if (get_running_actor(stage, entity_id)?.get_is_clone()) runtime_manager.destruct_entity(entity_id);
  };

  return {
    mirror: clone('mirror', true),
    clone: clone('clone', false),
    dispose_clone: remove,
    dispose: remove,
    get_current_clone_index: (_args, _interpreter_id, entity_id) => clones.get_cloned_actor_order(entity_id) ?? 0,
    get_clone_num({ sprite }, _interpreter_id, entity_id) {
      const actor = get_running_actor(stage, sprite === '__self' ? entity_id : String(sprite));
      return actor ? vorn.get_runtime_data().get_sprite_clones(actor.id).length : 0;
    },
    /** Index 0 means the actor that the clones were made from. */
    get_clone_index_property({ sprite, index, attribute }, _interpreter_id, entity_id, { runtime_manager }) {
      const actor = get_running_actor(stage, sprite === '__self' ? entity_id : String(sprite));
      if (!actor) throw domain_error('clone_entity_not_exist');
      if (typeof index !== 'number') throw domain_error('clone_entity_index_only_support_number');
      const source_id = actor.get_prototype_actor_id() ?? actor.id;
      const target =
        index === 0 ? data.get_internal_actor(source_id) : clones.get_cloned_actor_by_order(source_id, index);
      if (!target) throw domain_error('clone_entity_not_exist');
      const value = has_uuid(String(attribute))
        ? runtime_manager.get_variable(String(attribute), undefined, target.id)
        : get_scene_or_actor_property(target, attribute);
      return value ?? Number.NaN;
    },
  };
}
