import { VornFault } from '../errors.ts';
import type { Statefulness } from '../registration.ts';
import type { Registry } from '../registry.ts';
import type { ActionStateQuery, RuntimeAction } from './runtime_records.ts';

/** The sub type of an action without one. Hats name it to hear such actions. */
export const NO_SUB_TYPE = 'none';

/** The remembered value of one action, sub type and entity. */
type ActionState = { value: unknown; readonly statefulness: Statefulness };

/** The actions of the running frame, and the states that actions leave behind. */
export class Actions {
  private readonly registry: Registry;
  private waiting: RuntimeAction[] = [];
  private current = new Map<string, RuntimeAction[]>();
  /** Action id -> entity id -> sub type -> state. */
  private readonly states = new Map<string, Map<string, Map<string, ActionState>>>();
  /** States whose value may pass by itself after this frame. */
  private passing = new Set<ActionState>();

  constructor(registry: Registry) {
    this.registry = registry;
  }

  clear() {
    this.waiting = [];
    this.current = new Map();
    this.states.clear();
    this.passing.clear();
  }

  /** The entity is gone, and its own states with it. */
  forget_entity(entity_id: string) {
    for (const by_entity of this.states.values()) by_entity.delete(entity_id);
  }

  /** Scripts see the action in the next frame. */
  send(action: RuntimeAction) {
    if (!this.registry.find_action_type(action.id)) {
      throw new VornFault(['VORN.SYSTEM', 'action_received_without_spec']);
    }
    this.waiting.push({ ...action, sub_type: action.sub_type ?? NO_SUB_TYPE });
  }

  begin_frame() {
    const passing = this.passing;
    this.passing = new Set();
    for (const state of passing) this.set(state, value_after(state));
    if (this.current.size > 0) this.current = new Map();
    const changed = new Set<ActionState>();
    const late = new Set<ActionState>();
    for (const action of this.waiting.splice(0)) {
      const state = this.state(action.id, action.entity_id, action.sub_type);
      if (state && (late.has(state) || (changed.has(state) && is_felt(state) && action.value !== state.value))) {
        // Pressed and released within one frame: the press is felt in this one, the release in the next.
        late.add(state);
        this.waiting.push(action);
        continue;
      }
      const same = this.current.get(action.id);
      if (same) same.push(action);
      else this.current.set(action.id, [action]);
      if (!state) continue;
      this.set(state, action.value);
      changed.add(state);
    }
  }

  ids_of_frame(): Iterable<string> {
    return this.current.keys();
  }

  of_frame(id: string): readonly RuntimeAction[] {
    return this.current.get(id) ?? [];
  }

  /** Nothing for an action that keeps no state. */
  state(action_id: string, entity_id = '', sub_type = NO_SUB_TYPE): ActionState | undefined {
    const statefulness = this.registry.find_action_type(action_id)?.statefulness;
    if (!statefulness) return undefined;
    const by_entity = entry(this.states, action_id, () => new Map<string, Map<string, ActionState>>());
    const entity_key = this.registry.is_entity_specific(action_id) ? entity_id : '';
    const by_sub_type = entry(by_entity, entity_key, () => new Map<string, ActionState>());
    return entry(by_sub_type, statefulness.use_sub_type ? sub_type : '', () => ({
      value: statefulness.default_value,
      statefulness,
    }));
  }

  state_value({ action_id, entity_id, sub_type }: ActionStateQuery): unknown {
    if (!this.registry.find_action_type(action_id)) {
      throw new VornFault(['VORN.SYSTEM', 'state_query_received_without_spec']);
    }
    const state = this.state(action_id, entity_id, sub_type);
    if (!state) throw new VornFault(['VORN.SYSTEM', 'state_query_for_non_stateful_action']);
    return state.value;
  }

  private set(state: ActionState, value: unknown) {
    state.value = value;
    if (value_after(state) !== value) this.passing.add(state);
    else this.passing.delete(state);
  }
}

/** What the state becomes by itself in the next frame. */
function value_after({ value, statefulness }: ActionState): unknown {
  const { automatic_transitions, default_value } = statefulness;
  if (automatic_transitions === 'one_frame') return default_value;
  const key = String(value);
  return automatic_transitions && Object.hasOwn(automatic_transitions, key) ? automatic_transitions[key] : value;
}

/** Keys and buttons, unlike devices that report all the time: each of their values has a frame of its own. */
const is_felt = ({ statefulness }: ActionState) => typeof statefulness.automatic_transitions === 'object';

function entry<Key, Value>(map: Map<Key, Value>, key: Key, create: () => Value): Value {
  let value = map.get(key);
  if (value === undefined) {
    value = create();
    map.set(key, value);
  }
  return value;
}
