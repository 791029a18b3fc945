export type { CompiledBlock, CompiledEntity, CompiledParam, CompiledProcedure } from './compile/compiled_entity.ts';
export type { CompileInput } from './compile/source_blocks.ts';
export { ConfigImpl, type PartialConfiguration, type VornConfiguration } from './config.ts';
export type { ClientAnnotation, ErrorAnnotation, ErrorFrame, VornError, VornErrorReport } from './errors.ts';
export type { EventBus, EventHandler } from './events.ts';
export {
  type ActionTypeRegistration,
  type BlockArguments,
  type CallContext,
  type DomainFunction,
  type DomainFunctionRegistration,
  quick_function,
  type Responder,
  type ResponderRegistration,
  ResponderType,
  type Statefulness,
  type TriggerFunction,
} from './registration.ts';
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
export type {
  CompileFailure,
  Compiler,
  LintRule,
  Logger,
  Registry,
  RuntimeData,
  Vorn,
  VornOptions,
  VornUtil,
} from './vorn.ts';
