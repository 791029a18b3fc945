import type { CompiledBlock, CompiledEntity } from './compile/compiled_entity.ts';
import type { CompileInput } from './compile/source_blocks.ts';
import type { PartialConfiguration } from './config.ts';
import type { ClientAnnotation, ErrorAnnotation, VornError } from './errors.ts';
import type { EventBus } from './events.ts';
import type { ActionTypeRegistration, Registration } from './registration.ts';
import type { RuntimeManagerFacade } from './run/runtime_manager_facade.ts';
import type { ActionStateQuery, RuntimeList } from './run/runtime_records.ts';

export type VornOptions = {
  version: 1;
  logger: Logger;
  compiler_requirements: { dom_parser: Pick<DOMParser, 'parseFromString'> };
  configuration: PartialConfiguration;
};

export type Logger = Record<'fatal' | 'error' | 'warn' | 'info' | 'debug' | 'trace', (...message: unknown[]) => void>;

export type Vorn = {
  set_config(partial: PartialConfiguration): void;
  basic_blocks(): { load_linters(): void; load_domain_functions(): void };
  get_compiler(): Compiler | { message: string };
  lint(compiled_list: readonly CompiledEntity[], extra_rules: readonly LintRule[]): { errors: VornError[] };
  /** The error a domain function throws, or rejects with, to show its user a message. */
  create_domain_function_error(failure: { namespace: '' } & ClientAnnotation): Error;
  get_util(): VornUtil;
  get_registry(): Registry;
  get_runtime_manager(): RuntimeManagerFacade;
  get_runtime_data(): RuntimeData;
  get_event_bus(): EventBus;
};

export type Compiler = {
  /** One compiled entity per input record, in the same order. `only_block_ids` names the top blocks to take. */
  compile(
    input: readonly CompileInput[],
    only_block_ids?: Record<string, true>,
    flag?: boolean,
  ): { result: CompiledEntity[] } | CompileFailure;
};

export type CompileFailure = {
  message: string;
  error: { annotation: ErrorAnnotation; stack: string; error: { unique_number: number; description: string } };
};

export type LintRule = (entity: CompiledEntity) => VornError[];

export type VornUtil = {
  block: {
    /** Visits every block of a script: the block, its inputs, its bodies, then the blocks below it. */
    ast_for_each(tree: CompiledBlock, visit: (block: CompiledBlock) => void): void;
    has_block_of_types(entities: CompiledEntity | readonly CompiledEntity[], types: readonly string[]): boolean;
    is: { procedures_callreturn(block: CompiledBlock): boolean };
  };
  /** A copy that is fit for JSON. */
  misc: { ce_without_cyclical_references(entity: CompiledEntity): CompiledEntity };
};

export type Registry = {
  /** A later registration of the same block type replaces the earlier one. */
  register(registration: Registration): void;
  register_action_type(registration: ActionTypeRegistration): void;
  /** What is wrong with the registrations, in words. */
  misconfigurations(): string[];
};

export type RuntimeData = {
  is_running(): boolean;
  /** Whatever block functions want to keep during a run. */
  get_arbitrary_data(key: string): unknown;
  set_arbitrary_data(key: string, value: unknown): void;
  get_action_state_value(query: ActionStateQuery): unknown;
  /** Nothing for an entity that is not a clone. */
  clone_id_2_original_id(entity_id: string): string | undefined;
  get_sprite_clones(entity_id: string): string[];
  report_list_updated(list_id: string, list: RuntimeList): void;
  report_entity_list_updated(list_id: string, list: RuntimeList, entity_id: string): void;
};
