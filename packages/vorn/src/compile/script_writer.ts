import { type Operator, type OperatorFunction, operators } from '../blocks/operators.ts';
import { type FaultCode, VornFault } from '../errors.ts';
import type { DomainFunction, QuickForm } from '../registration.ts';
import type { Procedure } from '../run/thread.ts';
import type { Variable } from '../run/variables.ts';
import { reporter_templates, statement_templates } from './block_templates.ts';
import type { CompiledBlock, CompiledParam, CompiledProcedure } from './compiled_entity.ts';
import { is_block } from './tree.ts';

/** What a script can refer to beside its own blocks. */
export type Surroundings = {
  find_function(type: string): DomainFunction | undefined;
  /** Whether blocks without a function are passed over. */
  are_missing_functions_ignored(): boolean;
  find_variable(id: string): Variable | undefined;
  find_procedure(name: string): Procedure;
};

/**
 * A script as the text of a JavaScript generator function. The text holds fixed templates and numbers alone: every
 * text, name, id and function comes in as a constant `k0`, `k1` ..., so that nothing of a project becomes code.
 */
export type ScriptText = {
  text: string;
  constants: unknown[];
  /** The blocks by the numbers that the script notes in `t.at`. */
  blocks: CompiledBlock[];
};

/** Where a block stands, as far as its text depends on it. */
export type Scope = {
  /** What lets others run between the passes of a loop: the frame, a warp's limits, or whichever the caller is in. */
  pace: 'frame' | 'warp' | 'caller';
  /** How many warps lie between the block and the loop around it; nothing outside of loops. */
  warps_in_loop?: number;
  /** The parameters `p0`, `p1` ... of the procedure around the block. */
  param_names?: readonly string[];
  /** Whether the running entity is sure to be the one whose scripts hold the block. */
  is_own_entity: boolean;
};

const SCRIPT_SCOPE: Scope = { pace: 'frame', is_own_entity: true };

/** What runs below a hat; for another top block, which only a click runs, the stack or the value of a reporter. */
export function write_script(writer: ScriptWriter, top: CompiledBlock, is_hat: boolean): ScriptText {
  if (is_reporter(top)) return writer.finish(`return ${writer.value(top, SCRIPT_SCOPE, top)};`);
  if (!is_hat) return writer.finish(writer.statements(top, SCRIPT_SCOPE));
  const bodies = Object.values(top.child_block ?? {}).map((body) => writer.statements(body, SCRIPT_SCOPE));
  return writer.finish(bodies.join('') + writer.statements(top.next_block, SCRIPT_SCOPE));
}

export function write_procedure(writer: ScriptWriter, procedure: CompiledProcedure): ScriptText {
  const { param_names } = procedure;
  const body = writer.statements(procedure.child_block?.STACK, { pace: 'caller', param_names, is_own_entity: false });
  return writer.finish(body, param_names.length);
}

/** The value of some of a hat's inputs, or of the hat itself where a block function is its condition. */
export function write_condition(
  writer: ScriptWriter,
  hat: CompiledBlock,
  decide: ((...inputs: unknown[]) => unknown) | undefined,
  input_names: readonly string[],
): ScriptText {
  if (!decide) return writer.finish(`return ${writer.value(hat, SCRIPT_SCOPE, hat)};`);
  const inputs = input_names.map((name) => writer.value(hat.params[name], SCRIPT_SCOPE, hat));
  return writer.finish(`return ${writer.constant(decide)}(${[...inputs, 't.entity_id'].join()});`);
}

export function is_reporter(block: CompiledBlock): boolean {
  return block.is_output === true || operators.has(block.type) || reporter_templates.has(block.type);
}

export class ScriptWriter {
  readonly surroundings: Surroundings;
  /** The entity whose scripts hold the blocks. */
  private readonly entity_id: string;
  private readonly constants = new Map<unknown, string>();
  private readonly blocks: CompiledBlock[] = [];
  /** Slots of the entity's own variables that the script uses; each is looked up once, at the script's start. */
  private own_slots: Set<number> | undefined;
  private loops = 0;

  constructor(surroundings: Surroundings, entity_id: string) {
    this.surroundings = surroundings;
    this.entity_id = entity_id;
  }

  finish(body: string, param_count = 0): ScriptText {
    let params = '';
    for (let i = 0; i < param_count; i++) params += `,p${i}`;
    let cells = '';
    for (const slot of this.own_slots ?? []) cells += `const v${slot}=t.cells[${slot}];`;
    return {
      // In brackets a function is translated at once, instead of being read twice.
      text: `return(function*(t${params}){${cells}\n${body}})`,
      constants: [...this.constants.keys()],
      blocks: this.blocks,
    };
  }

  constant(value: unknown): string {
    let name = this.constants.get(value);
    if (name === undefined) {
      name = `k${this.constants.size}`;
      this.constants.set(value, name);
    }
    return name;
  }

  /** A name for the counter of one loop. */
  loop_counter(): string {
    return `r${this.loops++}`;
  }

  /** Notes the block as the one that runs. Stands last among the arguments of a call that can fail. */
  at(block: CompiledBlock): string {
    return `t.at=${this.number_of(block)}`;
  }

  number_of(block: CompiledBlock): number {
    return this.blocks.push(block) - 1;
  }

  /** A call that fails with a catalogued error at the block. */
  failure(block: CompiledBlock, ...code: FaultCode): string {
    return `${this.constant(thrower(code))}(${this.at(block)})`;
  }

  statements(first: CompiledBlock | undefined, scope: Scope): string {
    let text = '';
    for (let block = first; block; block = block.next_block) {
      const template = statement_templates.get(block.type);
      text += template ? template(this, block, scope) : this.call_statement(block, scope);
    }
    return text;
  }

  /** A field or an input of `parent` as an expression. */
  value(param: CompiledParam | undefined, scope: Scope, parent: CompiledBlock): string {
    if (param === undefined) return this.failure(parent, 'VORN.SYSTEM', 'undefined_or_null_block');
    if (!is_block(param)) return typeof param === 'string' ? this.constant(param) : this.literal(param);
    if (param.disabled) return this.failure(param, 'VORN.COMPILER.USER', 'disabled_param');
    const template = reporter_templates.get(param.type);
    if (template) return template(this, param, scope);
    const operator = operators.get(param.type);
    if (!operator) return this.call_reporter(param, scope);
    const run = operator_function(operator, param);
    if (!run) return this.failure(param, 'VORN.USER', 'unknown_run_block_error');
    const inputs = operator.inputs.map((name) => this.value(param.params[name], scope, param));
    return `${this.constant(run)}(${[...inputs, this.at(param)].join()})`;
  }

  input(block: CompiledBlock, name: string, scope: Scope): string {
    return this.value(block.params[name], scope, block);
  }

  literal(value: number | boolean): string {
    if (typeof value === 'number' && !Number.isFinite(value)) return this.constant(value);
    return typeof value === 'number' && value < 0 ? `(${value})` : `${value}`;
  }

  /** The cell of a variable; nothing for a variable that does not exist. */
  cell(id: unknown, block: CompiledBlock, scope: Scope): string | undefined {
    const variable = this.surroundings.find_variable(String(id));
    if (!variable) return undefined;
    if (variable.cell) return this.constant(variable.cell);
    if (scope.is_own_entity && variable.entity_id === this.entity_id) {
      this.own_slots ??= new Set();
      this.own_slots.add(variable.slot);
      return `v${variable.slot}`;
    }
    return `t.cell(${this.constant(variable)},${this.number_of(block)})`;
  }

  private call_statement(block: CompiledBlock, scope: Scope): string {
    const run = this.surroundings.find_function(block.type);
    if (!run) return this.missing_function(block, ';');
    if (run.quick) return `${this.quick_call(run.quick, block, scope)};`;
    return this.call(run, block, scope, 'if(', ')yield t.value;\n');
  }

  private call_reporter(block: CompiledBlock, scope: Scope): string {
    const run = this.surroundings.find_function(block.type);
    if (!run) return this.missing_function(block, '');
    if (run.quick) return this.quick_call(run.quick, block, scope);
    return this.call(run, block, scope, '(', '?yield t.value:t.value)');
  }

  private missing_function(block: CompiledBlock, end: string): string {
    if (this.surroundings.are_missing_functions_ignored()) return `undefined${end}`;
    return this.failure(block, 'VORN.SYSTEM', 'missing_domain_function') + end;
  }

  private call(run: DomainFunction, block: CompiledBlock, scope: Scope, before: string, after: string): string {
    let text = `${before}t.run(${this.constant(run)},{`;
    for (const name in block.params) {
      text += `[${this.constant(name)}]:${this.value(block.params[name], scope, block)},`;
    }
    return `${text}},${this.number_of(block)})${after}`;
  }

  private quick_call({ names, run }: QuickForm, block: CompiledBlock, scope: Scope): string {
    let text = `${this.constant(run)}(`;
    for (const name of names) {
      const param = block.params[name];
      text += param === undefined ? 'undefined,' : `${this.value(param, scope, block)},`;
    }
    // Whoever takes no more than the arguments needs not be told who asks.
    const asks_who = run.length > names.length;
    return asks_who ? `${text}(${this.at(block)},t.id),t.entity_id)` : `${text}${this.at(block)})`;
  }
}

function operator_function({ option, run }: Operator, block: CompiledBlock): OperatorFunction | undefined {
  if (typeof run === 'function') return run;
  const choice = String(option && block.params[option]);
  return Object.hasOwn(run, choice) ? run[choice] : undefined;
}

const throwers = new Map<string, () => never>();

function thrower(code: FaultCode): () => never {
  const key = code.join();
  const known = throwers.get(key);
  if (known) return known;
  const created = () => {
    throw new VornFault(code);
  };
  throwers.set(key, created);
  return created;
}
