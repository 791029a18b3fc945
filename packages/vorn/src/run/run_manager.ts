import { operators } from '../blocks/operators.ts';
import type { CompiledProcedure } from '../compile/compiled_entity.ts';
import { is_definition } from '../compile/compiler.ts';
import { ScriptFunctions } from '../compile/script_functions.ts';
import type { ConfigImpl } from '../config.ts';
import { type ErrorFrame, VornFault } from '../errors.ts';
import type { EventBus } from '../events.ts';
import type { Logger } from '../logger.ts';
import type { CallContext } from '../registration.ts';
import type { Registry } from '../registry.ts';
import { Actions } from './actions.ts';
import { Broadcasts } from './broadcasts.ts';
import { Entities, type Entity } from './entities.ts';
import { type Hat, type HatHost, Hats } from './hats.ts';
import { Scripts } from './scripts.ts';
import { Tasks } from './tasks.ts';
import {
  type CallChain,
  type CreateBody,
  type Procedure,
  Thread,
  type ThreadHost,
  type ThreadLimits,
} from './thread.ts';
import { Threads } from './threads.ts';
import { name_list, Variables } from './variables.ts';

/** An entity has fewer scripts than this. */
const SCRIPTS_PER_ENTITY = 2 ** 20;

type RunServices = {
  registry: Registry;
  config: ConfigImpl;
  events: EventBus;
  logger: Logger;
  /** What block functions get from the thread that calls them. */
  create_context(thread: Thread): CallContext;
};

/** A running program: its frames, and who may start, wait and stop in them. */
export class RunManager implements ThreadHost, HatHost {
  readonly variables = new Variables();
  readonly entities = new Entities(this.variables);
  readonly threads = new Threads();
  readonly broadcasts = new Broadcasts();
  readonly actions: Actions;
  readonly scripts: Scripts;
  readonly tasks = new Tasks((thread, error, origin) => this.fail(thread, error, origin));
  limits: ThreadLimits = { warp_passes: 0, warp_milliseconds: 0, procedure_calls: 0, call_depth: 0 };
  elapsed_frames = 0;
  /** What block functions keep during a run. */
  readonly arbitrary_data = new Map<string, unknown>();
  /** Hats start nothing any more. */
  are_hats_off = false;

  private readonly services: RunServices;
  private readonly hats: Hats;
  /** Differs from run to run; nothing while no program runs. */
  private current_run: symbol | undefined;
  private group: string | undefined;
  /** No frame has passed yet since the run or its scene began. */
  private is_first_frame = true;
  private frame_time: number | undefined;
  private made_threads = 0;
  private clones_in_frame = 0;
  /** The reporter that was clicked, whose value is to be shown. */
  private clicked_reporter: { thread: Thread; block_id: string } | undefined;

  constructor(services: RunServices) {
    this.services = services;
    const { registry, config } = services;
    this.actions = new Actions(registry);
    this.scripts = new Scripts(
      {
        find_function: (type) => registry.find_function(type),
        find_variable: (id) => this.variables.find(id),
        are_missing_functions_ignored: () => config.get().ignore_missing_domain_function,
      },
      (type) => registry.is_hat(type),
      new ScriptFunctions(services.logger, () => config.get().opti_compiler.pretty_print),
    );
    this.hats = new Hats(this, registry, this.actions, this.scripts, this.entities);
  }

  get is_running(): boolean {
    return this.current_run !== undefined;
  }

  /** The time of the frame in which the caller runs, so that all who start in it end together. */
  now(): number {
    return this.frame_time ?? performance.now();
  }

  clear(keeps_variables: boolean) {
    this.stop();
    this.scripts.clear();
    this.entities.clear();
    this.hats.clear();
    this.arbitrary_data.clear();
    if (!keeps_variables) this.variables.clear();
  }

  /** Gives an entity its scripts. */
  add_hats(entity: Entity) {
    this.entities.place_last(entity);
    this.hats.give(entity, this.scripts.find(entity.source_id)?.scripts ?? []);
  }

  run() {
    if (this.is_running) return;
    const config = this.services.config.get();
    this.limits = {
      warp_passes: config.max_warp_iterations_per_interpreter_step,
      warp_milliseconds: config.warp_interpreter_millisecond_time_limit,
      procedure_calls: config.max_procedure_calls_per_interpreter_step,
      call_depth: config.max_call_stack_size,
    };
    this.current_run = Symbol('run');
    this.group = undefined;
    this.is_first_frame = true;
    this.elapsed_frames = 0;
    this.are_hats_off = config.user_debug_mode;
    for (const entity of this.entities.all()) {
      for (const hat of entity.hats) {
        if (config.user_debug_mode) this.start_clicked(hat);
        else if (hat.loaded.top.type === 'start_on_click') this.start_hat(hat);
      }
    }
    this.services.events.runtime_manager.start.immediate.send();
  }

  stop() {
    if (this.end_run()) this.services.events.runtime_manager.stop.immediate.send();
  }

  restart() {
    if (this.services.config.get().user_debug_mode) {
      throw new VornFault(['VORN.SYSTEM', 'feature_not_available_in_debug_mode']);
    }
    // The run is over before anybody hears of it, so that their `stop` is no second end.
    if (this.end_run()) this.services.events.runtime_manager.restart.immediate.send();
  }

  private end_run(): boolean {
    if (!this.is_running) return false;
    this.current_run = undefined;
    this.threads.clear();
    this.tasks.clear();
    this.broadcasts.clear();
    this.actions.clear();
    this.clicked_reporter = undefined;
    return true;
  }

  /** One frame. It ends at once when something in it ends the run. */
  update() {
    const run = this.current_run;
    if (!run) return;
    const goes_on = () => this.current_run === run;
    const events = this.services.events.runtime_manager;
    events.before_update.immediate.send();
    if (!goes_on()) return;
    this.elapsed_frames++;
    this.clones_in_frame = 0;
    this.frame_time = performance.now();
    try {
      this.take_turns(this.frame_time, goes_on);
    } finally {
      this.frame_time = undefined;
    }
    if (!goes_on()) return;
    const { reports_all_entities } = this.services.config.get();
    const is_reported = (id: string) => {
      const source_id = this.entities.find(id)?.source_id;
      return source_id !== undefined && (reports_all_entities || source_id === id);
    };
    this.variables.report_changes(this.services.events.runtime_data, is_reported);
    if (goes_on()) events.after_update.immediate.send();
    if (goes_on() && this.threads.are_over) events.idle.immediate.send();
  }

  private take_turns(now: number, goes_on: () => boolean) {
    this.actions.begin_frame();
    this.broadcasts.begin_frame();
    this.tasks.tick(now);
    if (!goes_on()) return;
    const { group } = this;
    if (!this.are_hats_off) this.hats.answer_actions(group, goes_on);
    if (!goes_on()) return;
    this.broadcasts.end_hearing();
    const take_turn = (thread: Thread) => {
      if (this.step(thread)) this.finish(thread);
    };
    // A coin that hides at a message is gone before the "when" or the loop that has sent it looks again.
    if (!this.threads.take_first_turns(take_turn)) return;
    // In a scene that a message has just opened, the scripts that start with it come first, in the next frame.
    if (this.group === group) {
      if (!this.are_hats_off) this.hats.ask_conditions(group, this.is_first_frame, goes_on);
      if (!goes_on()) return;
      this.is_first_frame = false;
    }
    this.threads.take_turns(take_turn);
  }

  step(thread: Thread): boolean {
    try {
      return thread.step();
    } catch (error) {
      this.fail(thread, error);
      return false;
    }
  }

  private finish(thread: Thread) {
    this.threads.end(thread);
    if (this.clicked_reporter?.thread !== thread) return;
    const { block_id } = this.clicked_reporter;
    const { result } = thread;
    // The mark tells a list from other values, also one that no variable holds.
    if (Array.isArray(result) && !('list_id' in result)) name_list(result, 'unnamed');
    this.services.events.runtime_data.block_run_result.immediate.send({ block_id, result });
  }

  start(thread: Thread) {
    this.threads.start(thread);
  }

  create_thread({ entity, loaded }: Pick<Hat, 'entity' | 'loaded'>): Thread {
    return this.add_thread(entity, loaded.index, loaded.group);
  }

  private add_thread(entity: Entity, index: number, group: string | undefined): Thread {
    const id = `interpreter_${this.made_threads++}`;
    const thread = new Thread(this, id, entity, entity.order * SCRIPTS_PER_ENTITY + index, group);
    this.threads.add(thread);
    return thread;
  }

  private start_hat(hat: Hat) {
    hat.running = this.create_thread(hat);
    hat.running.begin(hat.loaded.script);
    this.start(hat.running);
  }

  /** Runs what a click asks for: the stack below a hat, a loose stack, a procedure or one reporter. */
  private start_clicked({ entity, loaded }: Hat) {
    const { top, script, is_reporter } = loaded;
    const thread = this.create_thread({ entity, loaded });
    const procedure = is_definition(top.type) ? this.find_procedure(String(top.params.NAME)).script : undefined;
    if (procedure) thread.begin(procedure, ...((top as CompiledProcedure).param_defaults ?? []));
    else thread.begin(script);
    if (is_reporter) this.clicked_reporter = { thread, block_id: top.id };
    this.start(thread);
  }

  create_context(thread: Thread): CallContext {
    return this.services.create_context(thread);
  }

  find_procedure(name: string): Procedure {
    return this.scripts.find_procedure(name);
  }

  sleep(thread: Thread, milliseconds: number) {
    this.tasks.add({ lifetime: milliseconds, blocking: true }, thread, this.now());
  }

  tell(teller: Thread, entity_id: unknown, create_body: CreateBody, is_awaited: boolean) {
    const target = entity_id === '__self' ? teller.entity : this.entities.find(String(entity_id));
    if (!target) throw new VornFault(['VORN.USER', 'tell_with_unknown_entity']);
    const told = this.add_thread(target, SCRIPTS_PER_ENTITY - 1, teller.group);
    told.begin({ ...teller.script, create_body });
    this.start(told);
    if (!is_awaited) return;
    teller.hold();
    told.when_ended(() => teller.release());
  }

  /** The scopes of the block "stop": all scripts, this one, others of the entity, those of other entities. */
  stop_scripts(thread: Thread, scope: unknown) {
    const { entity } = thread;
    if (scope === '1') this.stop_those((_, other) => other === thread);
    else if (scope === '2') this.stop_those((owner, other) => owner === entity && other !== thread);
    else if (scope === '3') this.stop_those((owner) => owner !== entity);
    else this.stop_those(() => true);
  }

  /** Ends threads. A hat whose condition goes on holding would start again at once: it waits until that has ended. */
  stop_those(is_meant: (entity: Entity, thread: Thread) => boolean) {
    for (const entity of this.entities.all()) {
      for (const hat of entity.hats) {
        if (hat.trigger?.is_lasting && hat.running && is_meant(entity, hat.running)) hat.is_spent = true;
      }
    }
    this.threads.stop_those((thread) => is_meant(thread.entity, thread));
  }

  terminate() {
    this.stop();
  }

  change_running_group(scene_id: string) {
    this.group = scene_id;
    this.is_first_frame = true;
    this.hats.is_outdated = true;
    this.threads.stop_those((thread) => !this.lets_run(thread));
  }

  /** Whether the thread belongs to the scene that is running, or to none. */
  lets_run({ group }: Thread): boolean {
    return group === undefined || group === this.group;
  }

  clone_entity(entity_id: string, is_mirror: boolean): string | undefined {
    const source = this.entities.find(entity_id);
    if (!source) throw new VornFault(['VORN.USER', 'clone_unknown_entity']);
    const { per_entity_clone_limit, entity_max_clones_per_frame } = this.services.config.get();
    if (this.clones_in_frame >= entity_max_clones_per_frame) return undefined;
    if (this.entities.clones_of(entity_id).size >= per_entity_clone_limit) return undefined;
    this.clones_in_frame++;
    const clone = this.entities.add_clone(source);
    this.start_clone(clone, is_mirror);
    return clone.id;
  }

  start_clone(clone: Entity, is_mirror: boolean) {
    this.add_hats(clone);
    if (!is_mirror) return;
    for (const hat of clone.hats) if (hat.loaded.top.type === 'start_as_a_mirror') this.start_hat(hat);
  }

  /** Removes a clone. An entity that is not a clone stays. */
  destruct_entity(entity_id: string) {
    const entity = this.entities.find(entity_id);
    if (!entity || entity.source_id === entity_id) return;
    this.entities.remove_clone(entity);
    this.hats.give(entity, []);
    this.threads.stop_those((thread) => thread.entity === entity);
    this.tasks.drop_those_of(entity_id);
    this.actions.forget_entity(entity_id);
    this.services.events.runtime_data.entity_dispose.immediate.send({ entity_id });
  }

  fail_at_hat({ loaded: { entity_id, top, script } }: Hat, error: unknown) {
    this.fail(undefined, error, [{ script: { ...script, entity_id, blocks: [top] }, at: 0 }]);
  }

  /** Reports an error and ends the run, unless whoever hears of the error has ended it. */
  fail(thread: Thread | undefined, thrown: unknown, chain: CallChain | undefined = thread?.call_chain()) {
    if (!this.is_running) return;
    const run = this.current_run;
    const failing = chain?.at(-1);
    const block = failing?.script.blocks[failing.at] ?? failing?.script.blocks[0];
    const fault = thrown instanceof VornFault ? thrown : this.unforeseen(thrown, block?.type);
    const error_stack = chain?.map(({ script, at }): ErrorFrame => {
      const block_id = (script.blocks[at] ?? script.blocks[0])?.id ?? '';
      return { source_entity_id: holder_of(script.entity_id, thread), block_id };
    });
    const entity_id = error_stack?.at(-1)?.source_entity_id ?? '';
    const report = { error: fault.at(entity_id, block), ...(error_stack && { error_stack }) };
    const { error } = this.services.events;
    error.all.immediate.send(report);
    if (this.current_run === run) error.runtime.immediate.send(report);
    if (this.current_run === run) this.stop();
  }

  private unforeseen(thrown: unknown, block_type = ''): VornFault {
    const { registry, logger } = this.services;
    logger.error(thrown);
    const is_of_function = registry.find_function(block_type) !== undefined || operators.has(block_type);
    return new VornFault([
      'VORN.SYSTEM',
      is_of_function ? 'unknown_error_in_domain_function_call' : 'unknown_system_error',
    ]);
  }
}

/** Blocks stand in the scripts of an entity; when a clone of it runs them, the clone is named. */
function holder_of(entity_id: string, thread: Thread | undefined): string {
  return thread?.entity.source_id === entity_id ? thread.entity_id : entity_id;
}
