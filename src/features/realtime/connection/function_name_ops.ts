import type { JSONOpList } from 'ot-json1';
import { changes_between, is_map, path_of, value_at, workspace_of } from '#coll';
import { functions_in, map_naming_blocks } from '#document/merge/functions.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import {
  type BlockRecord,
  get_free_name,
  is_call,
  is_definition,
  name_of,
  PROCEDURE_BLOCK_FIELD_NAMES,
  with_name,
} from '#plyk';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;

/** Of the operations that lead to `doc`, those that name functions anew, with their calls in all scripts. */
export function function_name_ops(ops: JSONOpList[], doc: ProjectDocument): JSONOpList[] {
  const changes = ops.flatMap((op) => {
    const is_name = op[6] === 'fields' && op[7] === PROCEDURE_NAME;
    // A call repeats the name in its mutation.
    if (!workspace_of(op) || op[4] !== 'blocks' || !(is_name || op[6] === 'mutation')) return [];
    const block = value_at(doc, path_of(op).slice(0, 6)) as BlockRecord;
    return [{ op, block, is_name }];
  });
  const names = new Set(
    changes.flatMap(({ block, is_name }) => (is_name && is_definition(block) ? name_of(block) : [])),
  );
  return changes.flatMap(({ op, block, is_name }) =>
    names.has(name_of(block)) && (is_name || is_call(block)) ? [op] : [],
  );
}

/**
 * The same for what others still have, though the user has deleted it: until that arrives, calls could run another function,
 * and a function would keep its name from the one that is to have it.
 */
export function deleted_name_ops(shared: ProjectDocument, doc: ProjectDocument): JSONOpList[] {
  const { functions, ids, calls } = functions_in(doc);
  const old = functions_in(shared);
  const before = old.ids;
  const left = new Set([...functions.map(({ def_id }) => def_id), ...calls.map(({ id }) => id)]);
  if (old.functions.every(({ def_id }) => left.has(def_id)) && old.calls.every(({ id }) => left.has(id))) return [];
  const names = new Map(functions.map(({ def_id, name }) => [def_id, name]));
  const known = new Set([...ids.keys(), ...before.keys()]);
  for (const [name, id] of before) {
    if (left.has(id) || !ids.has(name)) continue;
    names.set(id, get_free_name(name, known));
    known.add(names.get(id) ?? '');
  }
  const named = map_naming_blocks(shared, (block) => {
    const id = is_definition(block) ? block.id : is_call(block) && before.get(name_of(block));
    const name = id && !left.has(block.id) && names.get(id);
    return name && name !== name_of(block) ? with_name(block, name) : block;
  });
  return changes_between(shared, named);
}

/** Whether the operation makes a function. */
export function makes_function(op: JSONOpList) {
  const [, , , , part, , change] = op;
  const block = part === 'blocks' && typeof change === 'object' && 'i' in change ? change.i : undefined;
  return is_map(block) && is_definition(block as BlockRecord);
}

/** Of the operations that lead to `doc`, whether this one makes or calls a function, or changes the name or parameters of one. */
export function names_function(op: JSONOpList, doc: ProjectDocument) {
  const [, , , , part, , field] = op;
  if (part !== 'blocks' || (typeof field === 'string' && field !== 'fields' && field !== 'mutation')) return false;
  const block = value_at(doc, path_of(op).slice(0, 6)) as BlockRecord | undefined;
  return block !== undefined && (is_definition(block) || (typeof field !== 'string' && is_call(block)));
}
