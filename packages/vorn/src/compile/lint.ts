/*
 * Walks compiled entities and collects mistakes in the program as errors tied to an entity and a
 * block. One rule goes through scripts and procedures block by block, handing down a `Place` that
 * tells `mistake_at` whether a loop or a procedure surrounds the block. The other looks at
 * procedures alone and asks two things of a body: whether it returns somewhere, and whether it can
 * run past its end. Neither changes the trees.
 */
import { type FaultCode, type VornError, VornFault } from '../errors.ts';
import type { CompiledBlock, CompiledEntity } from './compiled_entity.ts';
import { is_definition } from './compiler.ts';
import { LITERAL_FIELDS } from './literals.ts';
import { branches_of, chain, is_block } from './tree.ts';

/** Looks for mistakes of the program's author in one entity. */
export type LintRule = (entity: CompiledEntity) => VornError[];

/** Mistakes that a program could run into; the first one is shown at its block instead of a start. */
export function create_lint_rules(is_hat: (type: string) => boolean): LintRule[] {
  return [(entity) => find_misplaced_blocks(entity, is_hat), find_incomplete_returns];
}

/** Where a block stands. A loose stack runs only on a click, which tells its mistakes when it reaches them. */
type Place = { is_loose: boolean; is_in_loop: boolean; param_names?: readonly string[] };

function find_misplaced_blocks(entity: CompiledEntity, is_hat: (type: string) => boolean): VornError[] {
  const errors: VornError[] = [];
  const inspect = (first: CompiledBlock, place: Place) => {
    for (const block of chain(first)) {
      const name = mistake_at(block, place);
      if (name) errors.push(new VornFault(['VORN.COMPILER.USER', name]).at(entity.id, block));
      if (block.disabled) continue;
      for (const param of Object.values(block.params)) if (is_block(param)) inspect(param, place);
      // Other bodies, such as those of an if, inherit the loop around them, while a tell cuts it
      // off. A break in an if in `repeat_forever` passes, but one in a tell in `repeat_forever` is
      // a mistake. The inputs above keep the outer place, as a loop's own inputs are not part of
      // its body.
      const is_in_loop = LOOPS.has(block.type) || (place.is_in_loop && !is_tell(block));
      for (const body of Object.values(block.child_block ?? {})) inspect(body, { ...place, is_in_loop });
    }
  };
  for (const script of Object.values(entity.compiled_block_map)) {
    if (!is_definition(script.type)) inspect(script, { is_loose: !is_hat(script.type), is_in_loop: false });
  }
  for (const procedure of Object.values(entity.procedures)) {
    inspect(procedure, { is_loose: false, is_in_loop: false, param_names: procedure.param_names });
  }
  return errors;
}

type UserMistake = Extract<FaultCode, readonly ['VORN.COMPILER.USER', unknown]>[1];

/**
 * A loop type missing here would make a break in its body count as misplaced, and `has_break`
 * would take that break for one that leaves the loop further out.
 */
const LOOPS = new Set(['repeat_forever', 'repeat_n_times', 'repeat_forever_until']);

function is_tell(block: CompiledBlock): boolean {
  return block.type === 'tell' || block.type === 'sync_tell';
}

function mistake_at({ type, params, disabled }: CompiledBlock, place: Place): UserMistake | undefined {
  if (disabled) return 'disabled_param';
  const literal_field = LITERAL_FIELDS.get(type);
  if (literal_field && params[literal_field] === undefined) return 'error_constructing_value_from_atomic_block';
  if (place.is_loose) return undefined;
  switch (type) {
    case 'break':
      return place.is_in_loop ? undefined : 'tried_to_break_outside_of_loop';
    case 'procedures_parameter':
    case 'procedures_2_parameter':
      // Tests for undefined, not for an empty list: in a procedure without parameters the list is
      // [], which is truthy, so the answer is `procedure_no_such_parameter` instead.
      if (!place.param_names) return 'procedure_parameter_outside';
      return place.param_names.includes(String(params.param_name)) ? undefined : 'procedure_no_such_parameter';
    case 'procedures_return_value':
    case 'procedures_2_return_value':
      if (!place.param_names) return 'procedure_return_outside';
      return params.VALUE === undefined ? 'procedure_return_empty' : undefined;
  }
}

/** A procedure that returns on one path must do so on all, or its callers would sometimes get nothing. */
function find_incomplete_returns(entity: CompiledEntity): VornError[] {
  return Object.values(entity.procedures).flatMap((procedure) => {
    const body = procedure.child_block?.STACK;
    if (!body || !has_return(body) || always_returns(body)) return [];
    return new VornFault(['VORN.USER', 'procedure_not_return_all_branches']).at(entity.id, procedure);
  });
}

function is_return(block: CompiledBlock): boolean {
  return block.type === 'procedures_2_return_value' || block.type === 'procedures_return_value';
}

/** A return inside a tell ends what was told, not the procedure. */
function has_return(first: CompiledBlock): boolean {
  return chain(first).some(
    (block) => is_return(block) || (!is_tell(block) && Object.values(block.child_block ?? {}).some(has_return)),
  );
}

/** Whether no path leads past the last block. */
function always_returns(first: CompiledBlock | undefined): boolean {
  // One block that ends the run on every path is enough, since nothing after it is reached.
  return chain(first).some((block) => {
    const bodies = block.child_block ?? {};
    switch (block.type) {
      case 'terminate':
      case 'restart':
        return true;
      case 'stop':
        return !['2', '3'].includes(String(block.params.scope));
      case 'warp':
        return always_returns(bodies.DO);
      case 'repeat_forever':
        // Without a break the loop is left only by ending the run, so nothing after it is reached
        // even if it holds no return.
        return !has_break(bodies.DO);
      case 'controls_if':
        // The conditions may all be false, so ELSE is needed too: with a return in DO0 and no ELSE
        // the answer is false. A condition whose body is empty also makes it false.
        return (
          branches_of(block).every(({ body }) => always_returns(body)) &&
          bodies.ELSE !== undefined &&
          always_returns(bodies.ELSE)
        );
      // Loops that can end fall in here and give false, even with a return inside, as their body
      // may not run at all.
      default:
        return is_return(block);
    }
  });
}

function has_break(first: CompiledBlock | undefined): boolean {
  return chain(first).some(
    (block) =>
      block.type === 'break' ||
      (!LOOPS.has(block.type) && !is_tell(block) && Object.values(block.child_block ?? {}).some(has_break)),
  );
}
