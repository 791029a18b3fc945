import type { CompiledEntity, CompiledProcedure } from '../compile/compiled_entity.ts';
import { type VornError, VornFault } from '../errors.ts';
import { BROADCAST } from './hats.ts';
import { create_random } from './random.ts';
import type { RunManager } from './run_manager.ts';
import type {
  RuntimeAction,
  RuntimeList,
  RuntimeTask,
  TaskHandle,
  ThreadLock,
  VariableSpec,
} from './runtime_records.ts';
import { type Cell, out_of_scope, type Variable } from './variables.ts';

export type LoadResult = { ok: true } | { ok: false; error: VornError };

/**
 * What the editor and the block functions can ask of a running program. One run: `clear`, `set_variable_specs`,
 * `load`, `create_singleton_entity_instances`, `run`, an `update` per frame, `stop`.
 */
export class RuntimeManagerFacade {
  private readonly manager: RunManager;
  private readonly seed: () => string | number | undefined;
  private random = create_random(undefined);
  private timer_start = 0;

  constructor(manager: RunManager, seed: () => string | number | undefined) {
    this.manager = manager;
    this.seed = seed;
  }

  /** Ends the run and announces the restart; whoever hears it starts the program again. */
  restart() {
    this.manager.restart();
  }

  run() {
    this.random = create_random(this.seed());
    this.reset_timer();
    this.manager.run();
  }

  stop() {
    this.manager.stop();
  }

  /** One frame for every thread. */
  update() {
    this.manager.update();
  }

  /** Makes a clone and gives its id, or nothing when there are too many. `is_mirror` starts its clone hats. */
  clone_entity(entity_id: string, is_mirror: boolean): string | undefined {
    return this.manager.clone_entity(entity_id, is_mirror);
  }

  /** The entity exists although none of its scripts are loaded. */
  set_entity_known(entity_id: string) {
    this.manager.entities.know(entity_id);
  }

  /** Ends the run and forgets its scripts and entities; with `keep_variables` the global variables stay. */
  soft_clear(keep_variables: boolean) {
    this.manager.clear(keep_variables);
  }

  clear() {
    this.manager.clear(false);
  }

  /** From now on no event starts a script; those that run go on. */
  disable_interpreter_restarts_automatically() {
    this.manager.are_hats_off = true;
  }

  /** Only scripts of this scene, and those that belong to none, run from now on. */
  change_running_group(scene_id: string) {
    this.manager.change_running_group(scene_id);
  }

  load(compiled_list: readonly CompiledEntity[]): LoadResult[] {
    return compiled_list.map((entity) => result_of(entity.id, () => this.manager.scripts.load(entity)));
  }

  create_singleton_entity_instances(): LoadResult[] {
    return Array.from(this.manager.scripts.all(), ({ id }) =>
      result_of(id, () => this.manager.add_hats(this.manager.entities.know(id))),
    );
  }

  /** Makes a further instance of an entity under an id of the caller's choice. */
  create_entity_instance(entity_id: string, instance_id: string, is_mirror: boolean): LoadResult {
    return result_of(entity_id, () => {
      const { entities } = this.manager;
      this.manager.start_clone(entities.add_clone(entities.know(entity_id), instance_id), is_mirror);
    });
  }

  procedure_load(entity_id: string, _definition_id: string, procedure: CompiledProcedure): LoadResult {
    return result_of(entity_id, () => this.manager.scripts.load_procedure(entity_id, procedure));
  }

  set_variable_specs(specs: readonly VariableSpec[]) {
    this.manager.variables.set_specs(specs);
  }

  add_task(task: RuntimeTask): TaskHandle {
    const thread = this.manager.threads.find(task.interpreter_id);
    return this.manager.tasks.add(task, thread, this.manager.now());
  }

  /** Holds the script of that id. The entity is whom the script acts on, which need not be its own. */
  get_thread_lock(_entity_id: string, interpreter_id: string): ThreadLock {
    const thread = this.manager.threads.find(interpreter_id);
    thread?.hold();
    const listeners: ((is_scene_left: boolean) => void)[] = [];
    const give_up = thread?.when_ended(() => {
      for (const listener of listeners) if (this.manager.is_running) listener(!this.manager.lets_run(thread));
    });
    return {
      stop() {
        if (give_up?.()) thread?.release();
      },
      on_abandoned: (listener) => void listeners.push(listener),
    };
  }

  send_action(action: RuntimeAction) {
    if (this.manager.is_running) this.manager.actions.send(action);
  }

  thread_wait(_entity_id: string, interpreter_id: string, milliseconds: number) {
    const thread = this.manager.threads.find(interpreter_id);
    if (thread) this.manager.sleep(thread, milliseconds);
  }

  get_elapsed_frames(): number {
    return this.manager.elapsed_frames;
  }

  get_timer_elapsed_s(): number {
    return (this.manager.now() - this.timer_start) / 1000;
  }

  reset_timer() {
    this.timer_start = this.manager.now();
  }

  get_entity_id_from_root_block_id(block_id: string): string | undefined {
    const scripts = Array.from(this.manager.scripts.all(), (entity) => entity.scripts).flat();
    return scripts.find(({ top }) => top.id === block_id)?.entity_id;
  }

  /** Ends every script but this one. */
  delete_other_interpreters(interpreter_id: string) {
    this.manager.stop_those((_, thread) => thread.id !== interpreter_id);
  }

  dispose_all() {
    this.manager.stop_those(() => true);
  }

  dispose_block_group(interpreter_id: string) {
    this.manager.stop_those((_, thread) => thread.id === interpreter_id);
  }

  dispose_block_groups_of_other_entities(entity_id: string) {
    this.manager.stop_those((owner) => owner.id !== entity_id);
  }

  dispose_other_block_groups_of_entity(interpreter_id: string, entity_id: string) {
    this.manager.stop_those((owner, thread) => owner.id === entity_id && thread.id !== interpreter_id);
  }

  /** Removes a clone. An entity that is not a clone stays. */
  destruct_entity(entity_id: string) {
    this.manager.destruct_entity(entity_id);
  }

  get_global_variable(id: string): unknown {
    return this.manager.variables.find(id)?.cell?.value;
  }

  /** With an entity that entity's own variable, else the global one; nothing for an unknown id. */
  get_variable(variable_id: string, interpreter_id?: string, entity_id?: string): unknown {
    const variable = this.manager.variables.find(variable_id);
    return variable && this.cell(variable, interpreter_id, entity_id)?.value;
  }

  /** The live list, to be changed in place and then reported; nothing for an unknown id. */
  lists_get(list_id: string, interpreter_id?: string, entity_id?: string): RuntimeList | undefined {
    const value = this.cell_in_scope(list_id, interpreter_id, entity_id)?.value;
    return Array.isArray(value) ? value : undefined;
  }

  /** Does nothing for an unknown id. */
  set_variable(variable_id: string, value: unknown, interpreter_id?: string, entity_id?: string) {
    this.cell_in_scope(variable_id, interpreter_id, entity_id)?.set(value);
  }

  is_entity_variable(id: string): boolean {
    return this.manager.variables.find(id)?.entity_id !== undefined;
  }

  /** From 0 up to, not including, 1. */
  get_random_number(): number {
    return this.random();
  }

  get_list_id(list: RuntimeList, _entity_id?: string): string | undefined {
    return list.list_id;
  }

  /** With `wait` the sending script is held until every script that heard the message has ended. */
  broadcaster_sending_message(interpreter_id: string, message: string, wait: boolean) {
    const sender = this.manager.threads.find(interpreter_id);
    if (wait && sender) this.manager.broadcasts.hold_sender(sender, message);
    this.send_action({ id: BROADCAST, namespace: '', value: 'sent', sub_type: message });
  }

  broadcast_responder_bind_broadcaster(interpreter_id: string, message: string) {
    const listener = this.manager.threads.find(interpreter_id);
    if (listener) this.manager.broadcasts.bind(listener, message);
  }

  /** The variable's cell; nothing where the asking entity has none. */
  private cell(variable: Variable, interpreter_id = '', entity_id = ''): Cell | undefined {
    if (variable.cell) return variable.cell;
    const { entities, threads } = this.manager;
    const entity = entity_id ? entities.find(entity_id) : threads.find(interpreter_id)?.entity;
    return entity && entity.source_id === variable.entity_id ? entity.cells[variable.slot] : undefined;
  }

  /** Nothing for an unknown id; fails for a local variable that the asking entity does not have. */
  private cell_in_scope(variable_id: string, interpreter_id?: string, entity_id?: string): Cell | undefined {
    const variable = this.manager.variables.find(variable_id);
    if (!variable) return undefined;
    const cell = this.cell(variable, interpreter_id, entity_id);
    if (!cell) throw out_of_scope(variable);
    return cell;
  }
}

function result_of(entity_id: string, action: () => void): LoadResult {
  try {
    action();
    return { ok: true };
  } catch (error) {
    const fault = error instanceof VornFault ? error : new VornFault(['VORN.SYSTEM', 'unknown_system_error']);
    return { ok: false, error: fault.at(entity_id) };
  }
}
