import type { CompiledBlock, CompiledParam } from '../compile/compiled_entity.ts';
import { LITERAL_FIELDS } from '../compile/literals.ts';
import { write_condition } from '../compile/script_writer.ts';
import { is_block } from '../compile/tree.ts';
import { type Responder, ResponderType } from '../registration.ts';
import type { Registry } from '../registry.ts';
import { type Actions, NO_SUB_TYPE } from './actions.ts';
import type { Entities, Entity } from './entities.ts';
import type { LoadedScript, Scripts } from './scripts.ts';
import type { RunnableScript, Thread } from './thread.ts';

/** One hat of one actor, scene or clone. */
export type Hat = {
  readonly entity: Entity;
  readonly loaded: LoadedScript;
  /** Nothing for a hat that only a start or a new clone starts. */
  readonly trigger: Trigger | undefined;
  /** The script, from when the condition holds until it fails; without `async` it is not started again while it runs. */
  running: Thread | undefined;
  /** The thread on which the condition is worked out, and which then runs the script. */
  candidate: Thread | undefined;
  /** The script was stopped while its condition may still hold: it waits for the condition to fail once. */
  is_spent: boolean;
};

type Trigger = {
  /** Asked only in frames with this action. */
  action_id?: string;
  /** Holds as long as something is so, not once per event. */
  is_lasting: boolean;
  is_async: boolean;
} & ({ is_wanted(entity: Entity): boolean } | { condition: RunnableScript });

/** What the hats ask of the running program. */
export type HatHost = {
  create_thread(hat: Hat): Thread;
  /** One turn of a thread; true when it has come to its end. */
  step(thread: Thread): boolean;
  start(thread: Thread): void;
  fail_at_hat(hat: Hat, error: unknown): void;
};

export class Hats {
  private readonly host: HatHost;
  private readonly registry: Registry;
  private readonly actions: Actions;
  private readonly scripts: Scripts;
  private readonly entities: Entities;
  private readonly triggers = new Map<LoadedScript, Trigger | undefined>();
  /** Whether entities or the running group changed since the lists below were made. */
  is_outdated = true;
  private always_asked: Hat[] = [];
  private asked_on_action = new Map<string, Hat[]>();
  /** Hats that heard an action, but whose condition takes more than that frame to work out. */
  private readonly undecided = new Set<Hat>();

  constructor(host: HatHost, registry: Registry, actions: Actions, scripts: Scripts, entities: Entities) {
    this.host = host;
    this.registry = registry;
    this.actions = actions;
    this.scripts = scripts;
    this.entities = entities;
  }

  clear() {
    this.triggers.clear();
    this.undecided.clear();
    this.is_outdated = true;
  }

  /** Gives an entity the hats of its scripts, in place of those that it has. */
  give(entity: Entity, scripts: readonly LoadedScript[]) {
    const hats = scripts.map((loaded) => this.create(entity, loaded));
    // Nobody asks a hat without a trigger, and most clones have no others.
    if ([...entity.hats, ...hats].some(({ trigger }) => trigger)) this.is_outdated = true;
    entity.hats.splice(0, entity.hats.length, ...hats);
  }

  private create(entity: Entity, loaded: LoadedScript): Hat {
    if (!this.triggers.has(loaded)) this.triggers.set(loaded, this.create_trigger(loaded));
    const trigger = this.triggers.get(loaded);
    return { entity, loaded, trigger, running: undefined, candidate: undefined, is_spent: false };
  }

  /** Starts the scripts that answer this frame's actions, as long as `goes_on`. */
  answer_actions(group: string | undefined, goes_on: () => boolean) {
    if (this.is_outdated) this.sort_hats(group);
    const called = new Set(this.undecided);
    for (const id of this.actions.ids_of_frame()) {
      for (const hat of this.asked_on_action.get(id) ?? []) called.add(hat);
    }
    this.ask(called, false, goes_on);
  }

  /**
   * Starts the scripts whose condition holds, as long as `goes_on`. In the first frame of a scene or clone "when" is not
   * asked yet: the scripts that start with it set the values that it looks at.
   */
  ask_conditions(group: string | undefined, is_first_frame: boolean, goes_on: () => boolean) {
    if (this.is_outdated) this.sort_hats(group);
    this.ask(this.always_asked, is_first_frame, goes_on);
  }

  private ask(hats: Iterable<Hat>, is_first_frame: boolean, goes_on: () => boolean) {
    for (const hat of hats) {
      if (hat.loaded.top.type === 'when' && (is_first_frame || hat.entity.hats.some(is_beginning_clone))) continue;
      if (hat.running && !hat.running.is_ended && !hat.trigger?.is_async) continue;
      try {
        this.ask_hat(hat);
      } catch (error) {
        this.host.fail_at_hat(hat, error);
      }
      if (!goes_on()) return;
    }
  }

  private sort_hats(group: string | undefined) {
    this.is_outdated = false;
    this.always_asked = [];
    this.asked_on_action = new Map();
    for (const hat of this.undecided) if (hat.candidate?.is_ended) this.undecided.delete(hat);
    for (const entity of this.entities.all()) {
      for (const hat of entity.hats) {
        if (!hat.trigger) continue;
        if (hat.loaded.group !== undefined && hat.loaded.group !== group) {
          begin_anew(hat);
          continue;
        }
        const { action_id } = hat.trigger;
        const hats = action_id === undefined ? this.always_asked : (this.asked_on_action.get(action_id) ?? []);
        hats.push(hat);
        if (action_id !== undefined) this.asked_on_action.set(action_id, hats);
      }
    }
  }

  private ask_hat(hat: Hat) {
    const trigger = hat.trigger as Trigger;
    const is_wanted = 'condition' in trigger ? this.work_out(hat, trigger.condition) : trigger.is_wanted(hat.entity);
    if (is_wanted === undefined) return;
    if (!is_wanted) begin_anew(hat);
    if (!is_wanted || hat.is_spent) return;
    const thread = hat.candidate ?? this.host.create_thread(hat);
    hat.candidate = undefined;
    hat.running = thread;
    thread.begin(hat.loaded.script);
    this.host.start(thread);
  }

  /** Whether the condition holds; nothing while it waits for something. */
  private work_out(hat: Hat, condition: RunnableScript): boolean | undefined {
    if (!hat.candidate || hat.candidate.is_ended) hat.candidate = this.host.create_thread(hat);
    const thread = hat.candidate;
    if (thread.is_held) return undefined;
    if (!thread.is_started) thread.begin(condition);
    if (!this.host.step(thread)) {
      if (hat.trigger?.action_id !== undefined) this.undecided.add(hat);
      return undefined;
    }
    this.undecided.delete(hat);
    return Boolean(thread.result);
  }

  private create_trigger({ entity_id, top }: LoadedScript): Trigger | undefined {
    // The run itself starts these, and they are the most common.
    if (top.type === 'start_on_click') return undefined;
    const responder = this.registry.find_responder(top.type);
    if (responder) return this.create_responder_trigger(entity_id, top, responder);
    const create = (decide?: (value: unknown) => unknown, ...input_names: string[]) =>
      this.scripts.create(entity_id, top, (writer) => write_condition(writer, top, decide, input_names));
    if (top.type === 'when') {
      return { condition: create(as_it_is, 'condition'), is_lasting: true, is_async: false };
    }
    if (top.type === 'self_listen') {
      return { condition: create(), action_id: BROADCAST, is_lasting: false, is_async: false };
    }
    if (this.registry.is_condition(top.type)) return { condition: create(), is_lasting: false, is_async: false };
    return undefined;
  }

  private create_responder_trigger(entity_id: string, top: CompiledBlock, responder: Responder): Trigger {
    const { type, async: is_async, to_action, filter_arg_names = {} } = responder;
    const base = {
      is_async,
      is_lasting: type === ResponderType.State,
      ...(type === ResponderType.Action && { action_id: to_action.id }),
    };
    const names = [filter_arg_names.value, filter_arg_names.sub_type];
    const filters = names.map((name) => filter_of(name, top));
    if (!filters.some(is_block)) {
      const [value, sub_type] = filters;
      return { ...base, is_wanted: (entity) => this.is_answered(responder, value, sub_type, entity.id) };
    }
    // A filter that is worked out by blocks may change from frame to frame.
    const computed = names.filter((_, i) => is_block(filters[i])) as string[];
    const decide = (...inputs: unknown[]) => {
      const [value, sub_type] = filters.map((filter) => (is_block(filter) ? inputs.shift() : filter));
      return this.is_answered(responder, value, sub_type, String(inputs[0]));
    };
    const condition = this.scripts.create(entity_id, top, (writer) => write_condition(writer, top, decide, computed));
    return { ...base, condition };
  }

  /** Whether this frame's actions start a hat with these filters. */
  private is_answered(responder: Responder, value: unknown, sub_type: unknown, entity_id: string): boolean {
    const { type, to_action, trigger_function, entity_specific } = responder;
    const actions = this.actions.of_frame(to_action.id);
    if (trigger_function) return trigger_function(actions, value, sub_type, entity_id);
    if (type === ResponderType.State) {
      const state = this.actions.state(to_action.id, entity_id, sub_type === undefined ? undefined : String(sub_type));
      return state?.value === value;
    }
    return actions.some(
      (action) =>
        (value === undefined || value === NO_FILTER || value === action.value) &&
        (sub_type === undefined || sub_type === action.sub_type) &&
        (!entity_specific || action.entity_id === undefined || action.entity_id === entity_id),
    );
  }
}

/** The condition has failed, or the scene was left: the next time is not part of the last one. */
function begin_anew(hat: Hat) {
  hat.running = undefined;
  hat.is_spent = false;
}

/** A clone that an event's script has just made has its first turn after the conditions are asked. */
const is_beginning_clone = ({ loaded, running }: Hat) =>
  loaded.top.type === 'start_as_a_mirror' && running?.is_about_to_begin === true;

const as_it_is = (condition: unknown) => condition;

/** The action by which a broadcast reaches the next frame. */
export const BROADCAST = 'broadcast';

/** Stands in the place of an argument's name for "no argument". */
const NO_FILTER = NO_SUB_TYPE;

/** A hat's argument as a plain value, or as the block that works it out. */
function filter_of(name: string | undefined, hat: CompiledBlock): CompiledParam | undefined {
  if (name === undefined || name === NO_FILTER) return name;
  const param = hat.params[name];
  const field = is_block(param) ? LITERAL_FIELDS.get(param.type) : undefined;
  return is_block(param) && field ? param.params[field] : param;
}
