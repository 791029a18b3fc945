import { round2 } from '#app/utils/numbers.ts';
import { quick_function } from '#vorn';
import { get_scene_or_actor_property } from '../entity_properties.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_background_or_actor, has_uuid } from '../stage_targets.ts';

/** What scripts ask of the stage, the pointer, the keys and one another. */
export function sensing_domain_functions({ vorn, stage, input, get_mouse_data }: FunctionParts): FunctionTable {
  const { data, app } = stage;
  const manager = vorn.get_runtime_manager();

  /** A variable of an entity, or what can be seen of it; NaN for what it does not have. */
  const get_property = quick_function(
    ['sprite', 'attribute'],
    (sprite: unknown, attribute: unknown, _: string, entity_id: string) => {
      const id = sprite === '__self' ? entity_id : String(sprite);
      if (has_uuid(String(attribute))) return manager.get_variable(String(attribute), undefined, id) ?? Number.NaN;
      const entity = data.get_target(id);
      return (entity && get_scene_or_actor_property(entity, attribute)) ?? Number.NaN;
    },
  );

  const state_of = (action_id: string, sub_type?: string) =>
    vorn
      .get_runtime_data()
      .get_action_state_value({ action_id, action_namespace: '', ...(sub_type !== undefined && { sub_type }) });

  return {
    self_distance_to({ sprite }, _interpreter_id, entity_id) {
      const from = get_background_or_actor(stage, entity_id)?.get_position();
      if (!from) return undefined;
      const to =
        sprite === '__mouse' ? get_mouse_data() : get_background_or_actor(stage, String(sprite))?.get_position();
      return to ? round2(Math.hypot(to.x - from.x, to.y - from.y)) : Number.NaN;
    },
    get_mouse_info({ position }) {
      return position === 'x' || position === 'y' ? round2(get_mouse_data()[position]) : undefined;
    },
    get_3: get_property,
    get_2: get_property,
    get: get_property,
    check_hidden: ({ actor }, _interpreter_id, entity_id) =>
      get_background_or_actor(stage, actor === '__self' ? entity_id : String(actor))?.get_visible() === false,
    get_stage_info: ({ info }) => (info === 'width' ? app.width : app.height),
    mouse_down({ mouse_event_type }) {
      if (mouse_event_type === 'click') return input.is_stage_clicked();
      return (
        ['down', 'up'].includes(String(mouse_event_type)) && state_of('global_tap') === `mouse_${mouse_event_type}`
      );
    },
    check_key: ({ key, key_event_type }) => state_of('on_keydown', String(key)) === key_event_type,
  };
}
