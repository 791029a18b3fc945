import { is_promise } from '../blocks/values.ts';
import type { CompiledBlock } from '../compile/compiled_entity.ts';
import { VornFault } from '../errors.ts';
import type { BlockArguments, CallContext, DomainFunction } from '../registration.ts';
import type { Entity } from './entities.ts';
import type { Cell, Variable } from './variables.ts';
import { out_of_scope } from './variables.ts';

/**
 * The running form of a script. It yields nothing to wait for the next frame, `PROCEDURE_CALL` to get the result of
 * a procedure, and else a value that it gets back when it goes on; a promise it gets back settled.
 */
export type ScriptBody = Generator<unknown, unknown, unknown>;
export type CreateBody = (thread: Thread, ...args: unknown[]) => ScriptBody;

const PROCEDURE_CALL = Symbol('procedure call');

/** A compiled script or procedure: its body, and its blocks by the numbers that the body notes as it runs. */
export type RunnableScript = {
  /** The entity whose scripts hold the blocks. */
  entity_id: string;
  blocks: readonly CompiledBlock[];
  create_body(thread: Thread, ...args: unknown[]): ScriptBody;
};

/** A procedure by its name. It has no script as long as none of that name is loaded. */
export type Procedure = {
  readonly name: string;
  script: RunnableScript | undefined;
  param_names: readonly string[];
  create_body: (thread: Thread, ...args: unknown[]) => ScriptBody | undefined;
};

/** The blocks that led to a place: one per procedure call, then the one that runs. */
export type CallChain = { script: RunnableScript; at: number }[];

/** What a thread asks of the program it belongs to. */
export type ThreadHost = {
  limits: ThreadLimits;
  create_context(thread: Thread): CallContext;
  find_procedure(name: string): Procedure;
  sleep(thread: Thread, milliseconds: number): void;
  tell(thread: Thread, entity_id: unknown, create_body: CreateBody, is_awaited: boolean): void;
  stop_scripts(thread: Thread, scope: unknown): void;
  terminate(): void;
  restart(): void;
  fail(thread: Thread, error: unknown): void;
};

export type ThreadLimits = {
  warp_passes: number;
  warp_milliseconds: number;
  procedure_calls: number;
  call_depth: number;
};

/** What a caller goes on with when the procedure it called has ended. */
type Frame = {
  body: ScriptBody | undefined;
  callee: ScriptBody;
  script: RunnableScript;
  at: number;
  warps: number;
  /** Set for a call that a block function asked for: the block keeps its own value. */
  answer: { value: unknown } | undefined;
  caller: Frame | undefined;
};

// `held` counts holds by twos; its lowest bit says that procedure calls wait to be made.
const CALL_WAITING = 1;
const HOLD = 2;
const ENDED = 2 ** 29;

const DEEPEST_NESTING = 100;
const NOTHING = Symbol('nothing');

const NO_SCRIPT: RunnableScript = {
  entity_id: '',
  blocks: [],
  *create_body() {},
};

/** One running script. Its public fields are what compiled scripts work with. */
export class Thread {
  // What every turn needs comes first: with thousands of threads, memory is what a frame waits for.
  /** Not 0 while anything keeps the script from going on. */
  held = 0;
  private body: ScriptBody | undefined;
  private answer: unknown;
  /** Number of the block that runs, for errors. */
  at = 0;
  /** How many warps the script is in. */
  warps = 0;
  /** Loop passes that are left before a warp looks at the clock. */
  passes = 0;
  /** Set for the first turn after an event, which ends before the first loop. */
  stops_at_loop = false;
  private calls_left = 0;
  private readonly host: ThreadHost;
  readonly id: string;
  readonly entity_id: string;
  private call_context: CallContext | undefined;
  /** What the last called function or procedure gave. */
  value: unknown;

  readonly entity: Entity;
  readonly cells: readonly Cell[];
  /** Threads run in this order within a frame. */
  readonly order: number;
  readonly group: string | undefined;
  /** The script or procedure that runs. */
  script: RunnableScript = NO_SCRIPT;
  result: unknown;
  /** Ended from outside, with all that it had begun. */
  is_stopped = false;
  private first_args: unknown[] | undefined;
  private caller: Frame | undefined;
  private depth = 0;
  /** How many procedures run within the call that started them. */
  private nesting = 0;
  /** What such a procedure waits for. */
  private yielded: unknown = NOTHING;
  private step_start = 0;
  private waiting_calls: { name: string; args: BlockArguments }[] | undefined;
  private end_listeners: Set<() => void> | undefined;

  constructor(host: ThreadHost, id: string, entity: Entity, order: number, group: string | undefined) {
    this.host = host;
    this.id = id;
    this.entity = entity;
    this.entity_id = entity.id;
    this.cells = entity.cells;
    this.order = order;
    this.group = group;
  }

  get is_ended(): boolean {
    return this.held >= ENDED;
  }

  get is_held(): boolean {
    return this.held >= HOLD;
  }

  get is_started(): boolean {
    return this.body !== undefined || this.is_about_to_begin;
  }

  get is_about_to_begin(): boolean {
    return this.first_args !== undefined;
  }

  /** The script begins with the thread's next turn, in which a failure to translate it belongs to it. */
  begin(script: RunnableScript, ...args: unknown[]) {
    this.script = script;
    this.first_args = args;
  }

  /** Runs the script until it waits for something. True when it has come to its end, with `result`. */
  step(): boolean {
    const { limits } = this.host;
    this.passes = limits.warp_passes;
    this.calls_left = limits.procedure_calls;
    if (this.warps !== 0) this.step_start = performance.now();
    if (this.first_args) {
      this.body = this.script.create_body(this, ...this.first_args);
      this.first_args = undefined;
    }
    let answer = this.answer;
    this.answer = undefined;
    while (this.body) {
      if (this.held === CALL_WAITING) {
        this.make_waiting_calls(answer);
        answer = undefined;
      }
      let { done, value } = this.body.next(answer);
      if (value === PROCEDURE_CALL) {
        answer = undefined;
        if (this.yielded === NOTHING) {
          if (this.calls_left > 0) continue;
          return false;
        }
        value = this.yielded;
        this.yielded = NOTHING;
      }
      if (done) {
        const frame = this.caller;
        if (!frame) {
          this.body = undefined;
          this.result = value;
          return true;
        }
        answer = frame.answer ? frame.answer.value : value;
        this.leave(frame);
      } else if (this.held === CALL_WAITING) {
        answer = value;
      } else {
        if (is_promise(value)) this.wait_for(value);
        else this.answer = value;
        return false;
      }
    }
    return true;
  }

  /** Calls a block function. True when the script must yield `value`, and else has it as the block's value. */
  run(block_function: DomainFunction, args: BlockArguments, at: number): boolean {
    this.at = at;
    const value = block_function(args, this.id, this.entity_id, this.context);
    this.value = value;
    return this.held !== 0 || (value !== undefined && is_promise(value));
  }

  /** Runs a procedure. True when the script must yield `value` to get the result, and else has it there. */
  call(procedure: Procedure, body: ScriptBody | undefined, at: number): boolean {
    const frame = this.enter(procedure, body, at);
    // Calls within calls need JavaScript's own stack, which is too short for a deep recursion.
    if (this.nesting < DEEPEST_NESTING && this.calls_left > 0) {
      this.nesting++;
      const { done, value } = frame.callee.next();
      this.nesting--;
      if (done) {
        this.leave(frame);
        this.value = value;
        return false;
      }
      // All callers yield in turn, so that `step` gets what the innermost one waits for.
      if (value !== PROCEDURE_CALL) this.yielded = value;
    }
    this.value = PROCEDURE_CALL;
    return true;
  }

  /** Makes the script run a procedure as soon as the block it is at has its value. */
  call_next(name: string, args: BlockArguments) {
    if (this.is_ended) return;
    this.waiting_calls ??= [];
    this.waiting_calls.push({ name, args });
    this.held |= CALL_WAITING;
  }

  private make_waiting_calls(answer: unknown) {
    this.held &= ~CALL_WAITING;
    const at = this.at;
    // The last one entered runs first.
    for (const { name, args } of this.waiting_calls?.splice(0).reverse() ?? []) {
      const procedure = this.host.find_procedure(name);
      const values = procedure.param_names.map((param_name) => args[param_name]);
      this.enter(procedure, procedure.create_body(this, ...values), at).answer = { value: answer };
    }
  }

  private enter(procedure: Procedure, callee: ScriptBody | undefined, at: number): Frame {
    this.at = at;
    if (!procedure.script || !callee) throw new VornFault(['VORN.USER', 'call_undefined_procedure']);
    if (++this.depth > this.host.limits.call_depth) throw new VornFault(['VORN.SYSTEM', 'stack_overflow']);
    this.calls_left--;
    const { script, warps } = this;
    const frame: Frame = { body: this.body, callee, script, at, warps, answer: undefined, caller: this.caller };
    this.caller = frame;
    this.script = procedure.script;
    this.body = callee;
    return frame;
  }

  private leave(frame: Frame) {
    this.depth--;
    this.body = frame.body;
    this.script = frame.script;
    this.at = frame.at;
    this.warps = frame.warps;
    this.caller = frame.caller;
  }

  private wait_for(promise: PromiseLike<unknown>) {
    this.hold();
    promise.then(
      (value) => {
        this.answer = value;
        this.release();
      },
      (error) => {
        if (!this.is_ended) this.host.fail(this, error);
      },
    );
  }

  hold() {
    this.held += HOLD;
  }

  release() {
    if (!this.is_ended) this.held -= HOLD;
  }

  /** The thread goes on no more, whatever still holds it. */
  end() {
    if (this.is_ended) return;
    this.held = ENDED;
    this.body = undefined;
    this.first_args = undefined;
    this.caller = undefined;
    for (const listener of this.end_listeners ?? []) listener();
  }

  stop() {
    this.is_stopped = true;
    this.end();
  }

  /** Gives the function that takes the listener back; it tells whether that was still there. */
  when_ended(listener: () => void): () => boolean {
    const listeners = this.end_listeners ?? new Set();
    this.end_listeners = listeners.add(listener);
    return () => listeners.delete(listener);
  }

  call_chain(): CallChain {
    const chain = [{ script: this.script, at: this.at }];
    for (let frame = this.caller; frame; frame = frame.caller) chain.push({ script: frame.script, at: frame.at });
    return chain.reverse();
  }

  get context(): CallContext {
    this.call_context ??= this.host.create_context(this);
    return this.call_context;
  }

  /** The running entity's own copy of a local variable. */
  cell(variable: Variable, at: number): Cell {
    const cell = variable.entity_id === this.entity.source_id ? this.cells[variable.slot] : undefined;
    if (cell) return cell;
    this.at = at;
    throw out_of_scope(variable);
  }

  enter_warp() {
    if (this.warps++ === 0) this.step_start = performance.now();
  }

  /** Asked after as many loop passes as a warp may make without looking at the clock. */
  is_step_over(): boolean {
    this.passes = this.host.limits.warp_passes;
    return performance.now() - this.step_start >= this.host.limits.warp_milliseconds;
  }

  sleep(milliseconds: number) {
    this.host.sleep(this, milliseconds);
  }

  tell(entity_id: unknown, create_body: CreateBody, is_awaited: boolean) {
    this.host.tell(this, entity_id, create_body, is_awaited);
  }

  stop_scripts(scope: unknown) {
    this.host.stop_scripts(this, scope);
  }

  terminate() {
    this.host.terminate();
  }

  restart() {
    this.host.restart();
  }
}
