import type { CompiledBlock } from './compile/compiled_entity.ts';
import type { RuntimeManagerFacade } from './run/runtime_manager_facade.ts';
import type { RuntimeAction } from './run/runtime_records.ts';

/** A block's fields and evaluated inputs by name; an input that holds nothing is absent. */
export type BlockArguments = Record<string, unknown>;

/** What a block function can ask of the script that called it. */
export type CallContext = {
  runtime_manager: RuntimeManagerFacade;
  /** The hat that the calling script runs under, if any. Clones share the hats of their sprite. */
  find_hat(): CompiledBlock | undefined;
  /** The calling script runs that procedure next, before its following block. */
  add_user_procedure_call_to_stack(procedure_name: string, entity_id: string, args: BlockArguments): void;
};

type BlockFunction = {
  // Written as a method, so that a function may declare the very arguments of its block.
  run(args: BlockArguments, interpreter_id: string, entity_id: string, context: CallContext): unknown;
}['run'];

/**
 * Runs a block of one type. The result is the block's value; a promise holds the script until it settles.
 * A failure that the user should read is thrown, or rejected with, as `create_domain_function_error` makes it.
 */
export type DomainFunction = BlockFunction & { quick?: QuickForm };

/** A block function that takes its arguments in a row instead of by name. */
export type QuickForm = {
  names: readonly string[];
  /** Gets the arguments in the order of `names`, then interpreter id and entity id if it declares them. */
  // biome-ignore lint/suspicious/noExplicitAny: each function declares the arguments that its names stand for.
  run(...args: any[]): unknown;
};

/**
 * A block function for blocks that run a million times a second: scripts call it without making a record of
 * arguments. It must answer at once: no promise, and nothing that holds or ends the calling script.
 */
export function quick_function(names: readonly string[], run: QuickForm['run']): DomainFunction {
  const by_name: BlockFunction = (args, interpreter_id, entity_id) =>
    run(...names.map((name) => args[name]), interpreter_id, entity_id);
  return Object.assign(by_name, { quick: { names, run } });
}

export type DomainFunctionRegistration = {
  namespace: '';
  /** The block type. */
  id: string;
  domain_function: DomainFunction;
  /** With `restart_when_finished` the block is a hat: the function is its condition, asked in every frame. */
  metadata?: { restart_when_finished?: boolean };
};

export const ResponderType = { Action: 0, State: 1, Dynamic: 2 } as const;
export type ResponderType = (typeof ResponderType)[keyof typeof ResponderType];

/** Makes a block type a hat that an action starts. */
export type ResponderRegistration = { namespace: ''; id: string; respond: Responder };

export type Responder = {
  to_action: { namespace: ''; id: string };
  /**
   * `Action`: an action of this frame equals the filters. `State`: the action's state equals the value filter.
   * `Dynamic`: the trigger function decides, in every frame.
   */
  type: ResponderType;
  /** Each trigger starts a further thread, also while one runs. */
  async: boolean;
  priority?: number;
  entity_specific: boolean;
  trigger_function?: TriggerFunction;
  /** The hat's arguments that filter value and sub type. "none" names no argument. */
  filter_arg_names?: { value?: string; sub_type?: string };
};

export type TriggerFunction = {
  /** Gets all actions of this frame with the responder's action id, whatever entity they name. */
  run(actions: readonly RuntimeAction[], value: unknown, sub_type: unknown, entity_id: string): boolean;
}['run'];

export type ActionTypeRegistration = {
  namespace: '';
  id: string;
  /** Makes the last value sent readable as a state. */
  statefulness?: Statefulness;
};

export type Statefulness = {
  default_value: unknown;
  /** Value -> the value that follows after one frame; "one_frame" returns any value to the default. */
  automatic_transitions?: Record<string, unknown> | 'one_frame';
  use_sub_type?: boolean;
};

export type Registration = DomainFunctionRegistration | ResponderRegistration;
