/**
 * A call carries the id of its function's definition. Its name, its parameters and whether it is off follow from that
 * definition, and only `follow_functions` writes them: after each edit, undo and redo, at the end of a merge, in the
 * service before it stores, and when a project or a sprite arrives.
 *
 * - A call without an id, as older files and copies have them, gets that of the function which has its name. If there is
 *   none, a copy keeps that of the copied call.
 * - Values belong to parameters by their names, which never change. What was in the place of one that is gone waits for its
 *   return.
 * - A function that gets the name of a deleted one takes over the calls which that has left, with their numbers in the order
 *   of the parameters. It notes this in its own definition, so that undo takes it back.
 * - A call whose function is gone is off, and as it was with it. Only its name gives way to a function that has it by now, as
 *   older editors go by names.
 * - Of two functions of one name, the one that had it first keeps it.
 */
import type { BlockDataJson, BlockRecord } from '../stored/block_data.ts';
import type { BlockEntries } from '../stored/build.ts';
import { are_all, ChangedBlocks, filled_inputs, name_inputs, number_in, read_inputs } from '../stored/named_inputs.ts';
import { is_deep_equal, with_entries } from '../stored/record.ts';
import { type CallNote, read_call, standing_for, write_call } from './function_notes.ts';
import { PROCEDURE_BLOCK_INPUT_NAMES } from './procedure_names.ts';
import {
  find_procedures,
  get_free_name,
  is_call,
  is_call_off,
  is_definition,
  name_of,
  type Procedure,
  with_name,
} from './procedure_records.ts';

const { ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES;

/** All of a project. */
export type Functions = {
  /** By the ids of their definitions. */
  defined: ReadonlyMap<string, Procedure>;
  /** Also by the ids of the deleted ones whose calls they have taken over. */
  by_id: ReadonlyMap<string, Procedure>;
  by_name: ReadonlyMap<string, Procedure>;
};

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

export function index_functions(procedures: Procedure[]): Functions {
  const defined = new Map(procedures.map((one) => [one.def_id, one]));
  // Whoever takes over a function stands for all that this has taken over, too. Once it is back, its shorter list counts.
  const heirs = procedures.toSorted((a, b) => b.stands_for.length - a.stands_for.length || compare(a.def_id, b.def_id));
  return {
    defined,
    by_id: new Map([...heirs.flatMap((one) => one.stands_for.map((id) => [id, one] as const)), ...defined]),
    by_name: new Map(procedures.map((one) => [one.name, one])),
  };
}

/** Those of all scripts of a project. */
export const functions_in = (all_scripts: BlockDataJson[]) =>
  index_functions(all_scripts.flatMap((scripts) => find_procedures(scripts).procedures));

export type Caller = { proc_name: string } & Pick<CallNote, 'function_id' | 'copied_id'>;

export function describe_call(call: BlockRecord): Caller {
  const { function_id, copied_id } = read_call(call);
  return { proc_name: name_of(call), function_id, copied_id };
}

/** Those of all scripts of a project. */
export const callers_in = (all_scripts: BlockDataJson[]) =>
  all_scripts.flatMap(({ blocks }) => Object.values(blocks).filter(is_call).map(describe_call));

/**
 * The id of a call's function. A call that has never had one goes by its name, as the functions have it that its maker knew.
 * If no function has that name, `?` and the name are the id from then on, so that one can take the call over.
 */
function function_id_of({ proc_name, function_id, copied_id = '' }: Caller, functions: Functions, known: Functions) {
  const named = known.by_name.get(proc_name) ?? functions.by_name.get(proc_name) ?? functions.by_id.get(copied_id);
  return function_id || named?.def_id || copied_id || `?${proc_name}`;
}

/** Whether a call has never had a function. */
export const is_unclaimed = ({ function_id }: Caller) => function_id.startsWith('?');

/** What a call shows of its function. */
type Signature = Pick<Procedure, 'name' | 'param_names'>;

const is_alike = (a?: Signature, b?: Signature) => a?.name === b?.name && is_deep_equal(a?.param_names, b?.param_names);

/** A function that takes over the calls which deleted ones have left under its name. */
export function with_calls_left(procedure: Procedure, callers: Iterable<Caller>, { by_id }: Functions): Procedure {
  const left = [...callers].filter((call) => call.proc_name === procedure.name && !by_id.has(call.function_id));
  const ids = left.flatMap(({ function_id }) => function_id || []);
  return { ...procedure, stands_for: [...new Set([...procedure.stands_for, ...ids])] };
}

/** In the calls of one sprite. Nobody has so many, but a small file with large functions would grow without end. */
const MOST_ARGUMENTS = 20_000;

/**
 * Gives the blocks of scripts that have to change, so that definitions and calls follow the functions. Calls without an id
 * go by the names that functions had where the calls were made: `known`.
 */
export function follow_functions(
  scripts: BlockDataJson,
  functions: Functions,
  known = functions,
  ids: Iterable<string> = find_procedures(scripts).ids,
): BlockEntries {
  const blocks = new ChangedBlocks(scripts);
  let room = MOST_ARGUMENTS;
  for (const id of ids) {
    // One call may stand in another.
    const record = blocks.get(id)?.record;
    if (record && is_call(record)) room -= follow_call(blocks, record, functions, known, room);
    const own = functions.defined.get(id);
    if (!record || !is_definition(record) || !own) continue;
    const named = with_name(standing_for(record, own.stands_for), own.name);
    if (named !== record) blocks.change(id, named);
  }
  return blocks.entries;
}

/** Gives how many arguments the call has. Without room for those of its function, it keeps those whose places it has. */
function follow_call(
  blocks: ChangedBlocks,
  call: BlockRecord,
  functions: Functions,
  known: Functions,
  room: number,
): number {
  const note = read_call(call);
  /** What the call shows so far. */
  const shown = { name: name_of(call), param_names: note.parameters.map((one) => one.name) };
  const function_id = function_id_of(describe_call(call), functions, known);
  /** Its own function, or the one that has taken it over. */
  const called = functions.by_id.get(function_id);
  /** Its own function as it is, or as the call knew it last. */
  const own: Signature = called?.def_id === function_id ? called : (note.was ?? shown);
  /** What it is to show. */
  const wanted: Signature = called ?? { ...own, name: get_free_name(own.name, functions.by_name) };
  const filled = filled_inputs(blocks, call.id, ARG_PREFIX);
  const kept = { name: wanted.name, param_names: shown.param_names.slice(0, filled.length) };
  const now = wanted.param_names.length > room ? kept : wanted;
  const was = is_alike(own, wanted) ? undefined : own;
  const is_off = is_call_off(call, called);
  if (is_off !== (call.disabled === true)) blocks.change(call.id, { disabled: is_off || null });
  const is_true =
    note.function_id === function_id &&
    note.name === now.name &&
    is_alike(shown, now) &&
    is_alike(note.was, was) &&
    // Half an edit may have arrived.
    are_all(filled, now.param_names.length);
  if (!is_true) {
    const notes = place_arguments(blocks, call.id, { ...note, was }, now.param_names);
    const mutation = write_call({ name: now.name, function_id, was, ...notes });
    blocks.change(call.id, { fields: with_name(call, now.name).fields, mutation });
  }
  return now.param_names.length;
}

/** Gives a call the places of these parameters. Tells what it is to note of them. */
function place_arguments(blocks: ChangedBlocks, id: string, { parameters, was, spare }: CallNote, now: string[]) {
  const inputs = { prefix: ARG_PREFIX, before: parameters.map((one) => one.name), now };
  const kept = new Map(spare);
  const present = read_inputs(blocks, id, inputs);
  const own_numbers = was?.param_names.map((name) => number_in(present.get(name)?.content ?? spare.get(name))) ?? [];
  /** A function that has taken the call over gets the numbers from before in the order of its parameters. */
  const first_number = (name: string, index: number) =>
    (was?.param_names[index] === name ? undefined : own_numbers[index]) ?? '0';
  name_inputs(
    blocks,
    id,
    inputs,
    (name, index) => {
      kept.delete(name);
      return spare.get(name) ?? first_number(name, index);
    },
    (name, content, index) => content === first_number(name, index) || kept.set(name, content),
  );
  const values = new Map(parameters.map(({ name, value }) => [name, value]));
  return { parameters: now.map((name) => ({ name, value: values.get(name) ?? '0' })), spare: kept };
}

/** The scripts with definitions and calls that follow the functions: the very same ones if they do. */
export const with_functions = (scripts: BlockDataJson, functions: Functions, known = functions) =>
  with_entries(scripts, follow_functions(scripts, functions, known));

/** Of two functions of one name, that of the lowest rank keeps it, or else that of the first id. */
export function with_own_names(procedures: Procedure[], rank: (procedure: Procedure) => number): Procedure[] {
  const known = new Set(procedures.map(({ name }) => name));
  if (known.size === procedures.length) return procedures;
  const owners = new Map<string, string>();
  for (const { def_id, name } of procedures.toSorted((a, b) => rank(a) - rank(b) || compare(a.def_id, b.def_id))) {
    const free = owners.has(name) ? get_free_name(name, known) : name;
    known.add(free);
    owners.set(free, def_id);
  }
  const names = new Map([...owners].map(([name, id]) => [id, name]));
  return procedures.map((one) => ({ ...one, name: names.get(one.def_id) ?? one.name }));
}

/** The functions after an edit. `earlier` are those before. */
export function settle_functions({ defined }: Functions, earlier: Functions): Procedure[] {
  const with_its_name = ({ def_id, name }: Procedure) => {
    const before = earlier.defined.get(def_id);
    return before?.name === name ? before : undefined;
  };
  // Older editors drop what a definition notes of other calls. As long as it has its name, it keeps them.
  const kept = [...defined.values()].map((one) => ({
    ...one,
    stands_for: [...new Set([...(with_its_name(one)?.stands_for ?? []), ...one.stands_for])],
  }));
  return with_own_names(kept, (one) => (with_its_name(one) ? 0 : 1));
}
