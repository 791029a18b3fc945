export { type ArithmeticOperator, exact_arithmetic } from './blocks/exact_arithmetic.ts';
export { select_character, select_text } from './blocks/text.ts';
export { number_of, text_of } from './blocks/values.ts';
export type { CompiledBlock, CompiledEntity, CompiledParam, CompiledProcedure } from './compile/compiled_entity.ts';
export type { BlockIdSet, CompileFailure, CompileResult, Compiler } from './compile/compiler.ts';
export type { LintRule } from './compile/lint.ts';
export type { CompileInput } from './compile/source_blocks.ts';
export type { PartialConfiguration, VornConfiguration } from './config.ts';
export type { ClientAnnotation, ErrorAnnotation, ErrorFrame, VornError, VornErrorReport } from './errors.ts';
export type { EventBus, EventHandler } from './events.ts';
export type { Logger } from './logger.ts';
export {
  type ActionTypeRegistration,
  type BlockArguments,
  type CallContext,
  type DomainFunction,
  type DomainFunctionRegistration,
  quick_function,
  type Registration,
  type Responder,
  type ResponderRegistration,
  ResponderType,
  type Statefulness,
  type TriggerFunction,
} from './registration.ts';
export type { Registry } from './registry.ts';
export type { RuntimeData } from './run/runtime_data.ts';
export type { LoadResult, RuntimeManagerFacade } from './run/runtime_manager_facade.ts';
export {
  type ActionStateQuery,
  type RuntimeAction,
  type RuntimeList,
  type RuntimeTask,
  type TaskHandle,
  type ThreadLock,
  VariableScope,
  type VariableSpec,
} from './run/runtime_records.ts';
export { new_vorn, type Vorn, type VornOptions, type VornUtil } from './vorn.ts';
