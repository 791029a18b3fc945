import type { CompiledEntity, CompiledProcedure } from '../compile/compiled_entity.ts';
import type { VornError } from '../errors.ts';
import type {
  RuntimeAction,
  RuntimeList,
  RuntimeTask,
  TaskHandle,
  ThreadLock,
  VariableSpec,
} from './runtime_records.ts';

export type LoadResult = { ok: true } | { ok: false; error: VornError };

/** Runs programs. One run: `clear`, `set_variable_specs`, `load`, `create_singleton_entity_instances`, `run`, an `update` per frame, `stop`. */
export type RuntimeManagerFacade = {
  /** Leaves the running state and announces the restart; whoever hears it starts the program again. */
  restart(): void;
  run(): void;
  stop(): void;
  /** One frame for every thread. */
  update(): void;
  /** Makes a clone and gives its id, or nothing when there are too many. `is_mirror` starts its clone hats. */
  clone_entity(entity_id: string, is_mirror: boolean): string | undefined;
  /** The entity exists although none of its scripts are loaded. */
  set_entity_known(entity_id: string): void;
  /** Ends all threads and forgets the scripts; with `keep_variables` the variables stay. */
  soft_clear(keep_variables: boolean): void;
  clear(): void;
  disable_interpreter_restarts_automatically(): void;
  /** Only scripts of this scene, and those that belong to none, run from now on. */
  change_running_group(scene_id: string): void;
  load(compiled_list: readonly CompiledEntity[]): LoadResult[];
  create_singleton_entity_instances(): LoadResult[];
  create_entity_instance(entity_id: string, instance_id: string, is_mirror: boolean): LoadResult;
  procedure_load(entity_id: string, definition_id: string, procedure: CompiledProcedure): LoadResult;
  set_variable_specs(specs: readonly VariableSpec[]): void;
  add_task(task: RuntimeTask): TaskHandle;
  get_thread_lock(entity_id: string, interpreter_id: string): ThreadLock;
  send_action(action: RuntimeAction): void;
  thread_wait(entity_id: string, interpreter_id: string, milliseconds: number): void;
  get_elapsed_frames(): number;
  get_timer_elapsed_s(): number;
  reset_timer(): void;
  get_entity_id_from_root_block_id(block_id: string): string | undefined;
  /** Ends every thread but this one. */
  delete_other_interpreters(interpreter_id: string): void;
  dispose_all(): void;
  dispose_block_group(interpreter_id: string): void;
  dispose_block_groups_of_other_entities(entity_id: string): void;
  dispose_other_block_groups_of_entity(interpreter_id: string, entity_id: string): void;
  /** Removes a clone. An entity that is not a clone stays. */
  destruct_entity(entity_id: string): void;
  get_global_variable(id: string): unknown;
  /** With an entity, that entity's own variable, else the global one. */
  get_variable(variable_id: string, interpreter_id?: string, entity_id?: string): unknown;
  /** The live list, to be changed in place and then reported. */
  lists_get(list_id: string, interpreter_id?: string, entity_id?: string): RuntimeList | undefined;
  set_variable(variable_id: string, value: unknown, interpreter_id?: string, entity_id?: string): void;
  is_entity_variable(id: string): boolean;
  /** From 0 up to, not including, 1. */
  get_random_number(): number;
  get_list_id(list: RuntimeList, entity_id?: string): string | undefined;
  /** With `wait` the sending script is held until every script that heard the message has ended. */
  broadcaster_sending_message(interpreter_id: string, message: string, wait: boolean): void;
  broadcast_responder_bind_broadcaster(interpreter_id: string, message: string): void;
};
