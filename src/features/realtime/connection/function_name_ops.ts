import type { JSONOpList } from 'ot-json1';
import { changes_between, is_map, path_of, value_at, workspace_of } from '#coll';
import { functions_in } from '#document/merge/functions.ts';
import { map_blocks } from '#document/merge/references.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { type BlockRecord, is_call, is_definition, name_of, PROCEDURE_BLOCK_FIELD_NAMES, with_name } from '#plyk';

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

/** The same for calls that others still have, though the user has deleted them: until that arrives, they could run another one. */
export function deleted_call_ops(shared: ProjectDocument, doc: ProjectDocument): JSONOpList[] {
  const { functions, calls } = functions_in(doc);
  const [names, left] = [new Map(functions.map((one) => [one.def_id, one.name])), new Set(calls.map(({ id }) => id))];
  const { ids } = functions_in(shared);
  const named = map_blocks(shared, (block) => {
    const name = is_call(block) && !left.has(block.id) && names.get(ids.get(name_of(block)) ?? '');
    return name && name !== name_of(block) ? with_name(block, name) : block;
  });
  return changes_between(shared, named);
}

function added_block(op: JSONOpList) {
  const [, , , , part, , change] = op;
  const block = part === 'blocks' && typeof change === 'object' && 'i' in change ? change.i : undefined;
  return is_map(block) ? [block as BlockRecord] : [];
}

export const makes_function = (op: JSONOpList) => added_block(op).some(is_definition);

/** Whether the operation makes or calls a function. */
export const names_function = (op: JSONOpList) => makes_function(op) || added_block(op).some(is_call);

export function has_same_names(doc: ProjectDocument) {
  const { functions, ids } = functions_in(doc);
  return ids.size < functions.length;
}
