import type { JSONOpList } from 'ot-json1';
import type { BlockRecord } from '#plyk';
import { is_call, is_definition, name_of } from '#plyk/procedure_records';
import type { SharedProject } from './document_shape.ts';

/**
 * What operations have made, named or given a parameter, as `doc` has it now: functions, their names by id, and the names
 * that calls say.
 */
function named_in({ theatre }: SharedProject, ops: JSONOpList[]) {
  const functions = new Map<string, string>();
  const called = new Set<string>();
  for (const [part, kind, entity_id, scripts, , block_id, field] of ops) {
    if (part !== 'theatre' || (kind !== 'actors' && kind !== 'scenes')) continue;
    const is_other_part = typeof scripts === 'string' && scripts !== 'block_data_json';
    if (is_other_part || (typeof field === 'string' && field !== 'fields' && field !== 'mutation')) continue;
    const blocks = (theatre[kind][String(entity_id)]?.block_data_json.blocks ?? {}) as Record<string, BlockRecord>;
    for (const id of typeof block_id === 'string' ? [block_id] : Object.keys(blocks)) {
      const block = blocks[id];
      if (block && is_definition(block)) functions.set(id, name_of(block));
      if (block && is_call(block)) called.add(name_of(block));
    }
  }
  return { functions, called };
}

type Named = ReturnType<typeof named_in>;

/** Whether one has given a function a name by which the other means another one, or taken it away from a call. */
function is_in_doubt(one: Named, other: Named, all: ReadonlySet<string>) {
  const is_other = ([id, name]: [string, string]) => other.functions.get(id) !== name;
  const others = new Set([...other.called, ...other.functions.values()]);
  return (
    [...one.functions].some((named) => is_other(named) && others.has(named[1])) ||
    (one.functions.size > 0 && [...other.called].some((name) => !all.has(name)))
  );
}

/**
 * Calls know a function by its name, and repeat its parameters: what two people do at one moment could make them run another
 * one, or none, or lack a parameter. `before` is without the own operations, which may delete what others have named.
 */
export function have_met_in_name(before: SharedProject, doc: SharedProject, own: JSONOpList[], theirs: JSONOpList[]) {
  const [mine, others] = [named_in(doc, own), named_in(before, theirs)];
  if (mine.functions.size + others.functions.size === 0) return false;
  const { scenes, actors } = doc.theatre;
  const blocks = [...Object.values(scenes), ...Object.values(actors)].flatMap(
    ({ block_data_json }) => Object.values(block_data_json.blocks) as BlockRecord[],
  );
  const all = new Set(blocks.filter(is_definition).map(name_of));
  return is_in_doubt(mine, others, all) || is_in_doubt(others, mine, all);
}

/** Whether both have given one function parameters, or taken some away: neither would keep what they did. */
export function have_met_in_parameters(doc: SharedProject, own: JSONOpList[], theirs: JSONOpList[]) {
  const is_mutation = (op: JSONOpList) => op[6] === 'mutation';
  const changed_in = (ops: JSONOpList[]) => named_in(doc, ops.filter(is_mutation)).functions;
  const changed = changed_in(theirs);
  return [...changed_in(own).keys()].some((id) => changed.has(id));
}
