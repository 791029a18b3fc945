import type { StageDataCache } from '#stage/textures/stage_data_cache.ts';
import { type Responder, ResponderType, type Statefulness, type TriggerFunction, type Vorn } from '#vorn';
import type { StageInput } from './stage_input.ts';

type Hat = Pick<Responder, 'type' | 'filter_arg_names'> & { id: string; trigger_function?: TriggerFunction };

/** Something that programs can hear, and the blocks that begin with it. */
type ActionSpec = { id: string; entity_specific?: boolean; statefulness?: Statefulness; hats?: Hat[] };

type Stage = { data: StageDataCache; scenes: { get_current_scene(): string | undefined } };

const { Action, State, Dynamic } = ResponderType;
const filter = (value: string, sub_type = 'none') => ({ value, sub_type });

function get_event_action_specs(vorn: Vorn, { data, scenes }: Stage, input: StageInput): ActionSpec[] {
  const state_of = (action_id: string, entity_id: string, sub_type?: string) =>
    vorn.get_runtime_data().get_action_state_value({
      action_id,
      action_namespace: '',
      entity_id,
      ...(sub_type !== undefined && { sub_type }),
    });

  /** Whoever names another actor means its clones, too; a clone that names its actor, of these only itself. */
  function with_clones(id: string, entity_id: string): string[] {
    if (id === entity_id) return [id];
    const data = vorn.get_runtime_data();
    return [id, ...(data.clone_id_2_original_id(entity_id) === id ? [entity_id] : data.get_sprite_clones(id))];
  }
  const is_target_tapped: TriggerFunction = (_actions, value, target, entity_id) => {
    if (!value || !target || !entity_id) return false;
    const id = target === '__self' ? entity_id : target === '__scene' ? scenes.get_current_scene() : String(target);
    if (!id) return false;
    return with_clones(id, entity_id).some((one) =>
      value === 'mouse_click' ? input.is_target_clicked(one) : state_of('sprite_on_tap', one, one) === value,
    );
  };
  const is_entity_tapped: TriggerFunction = (_actions, value, _sub_type, entity_id) =>
    state_of('on_tap', entity_id) === value || (value === 'mouse_click' && input.is_target_clicked(entity_id));
  const is_swiped: TriggerFunction = (actions, value) => actions.some((action) => action.value === value);
  const is_own_scene: TriggerFunction = (actions, scene_id, _sub_type, entity_id) =>
    actions.some(({ value }) => value === scene_id && value === scene_of(data, entity_id));

  const press = (use_sub_type: boolean): Statefulness => ({
    default_value: '',
    automatic_transitions: { mouse_up: '' },
    use_sub_type,
  });

  return [
    { id: 'on_shake', hats: [{ id: 'on_shake', type: Action, filter_arg_names: filter('none') }] },
    { id: 'on_tilt', hats: [{ id: 'on_tilt', type: Action, filter_arg_names: filter('type') }] },
    {
      id: 'sprite_on_tap',
      entity_specific: true,
      statefulness: press(true),
      hats: [
        {
          id: 'sprite_on_tap',
          type: Dynamic,
          filter_arg_names: filter('type', 'actor'),
          trigger_function: is_target_tapped,
        },
      ],
    },
    {
      id: 'on_swipe',
      hats: [{ id: 'on_swipe', type: Action, filter_arg_names: filter('type'), trigger_function: is_swiped }],
    },
    {
      id: 'on_keydown',
      statefulness: { default_value: '', automatic_transitions: { up: '' }, use_sub_type: true },
      hats: [{ id: 'on_keydown', type: State, filter_arg_names: filter('key_event_type', 'key') }],
    },
    { id: 'global_tap', statefulness: press(false) },
    {
      id: 'scene_on_change',
      hats: [
        {
          id: 'backdrop_on_change',
          type: Dynamic,
          filter_arg_names: filter('sprite'),
          trigger_function: is_own_scene,
        },
      ],
    },
    {
      id: 'on_tap',
      entity_specific: true,
      statefulness: press(false),
      hats: [
        { id: 'self_on_tap', type: Dynamic, filter_arg_names: filter('type'), trigger_function: is_entity_tapped },
      ],
    },
  ];
}

const scene_of = (data: StageDataCache, entity_id: string) =>
  data.scenes.has(entity_id) ? entity_id : data.get_internal_actor(entity_id)?.parent_scene.id;

/** Teaches the runtime what programs can hear, and which blocks begin with it. */
export function register_action_specs(vorn: Vorn, stage: Stage, input: StageInput) {
  const registry = vorn.get_registry();
  for (const spec of get_event_action_specs(vorn, stage, input)) {
    const { id, statefulness, entity_specific = false, hats = [] } = spec;
    registry.register_action_type({ namespace: '', id, ...(statefulness && { statefulness }) });
    for (const { id: block_type, ...hat } of hats) {
      const to_action = { namespace: '', id } as const;
      registry.register({
        namespace: '',
        id: block_type,
        respond: { to_action, entity_specific, async: false, ...hat },
      });
    }
  }
}
