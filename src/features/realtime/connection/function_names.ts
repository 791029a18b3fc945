import type { JSONOpList } from 'ot-json1';
import { is_map, path_of, value_at } from '#coll';
import { functions_in, map_naming_blocks, rename } from '#document/merge/functions.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { type BlockRecord, get_free_name, is_call, is_definition, name_of } from '#plyk';

/**
 * What others have, with the names that functions get in `doc`: those of the calls and menus, too, whoever holds their
 * scripts. What the user has deleted is still there for others, and leaves its name to the function that is to have it.
 */
export function with_new_names(shared: ProjectDocument, doc: ProjectDocument): ProjectDocument {
  const [old, now] = [functions_in(shared), functions_in(doc)];
  const names = new Map(now.functions.map(({ def_id, name }) => [def_id, name]));
  const known = new Set([old, now].flatMap(({ ids, calls }) => [...ids.keys(), ...calls.map(name_of)]));
  for (const [name, id] of old.ids) {
    if (names.has(id) || !now.ids.has(name)) continue;
    names.set(id, get_free_name(name, known));
    known.add(names.get(id) ?? '');
  }
  const calls = new Map(now.calls.map((call) => [call.id, name_of(call)]));
  /** A call that is off must not run whatever function gets its name before its own new one arrives. */
  function new_name(name: string, block: BlockRecord) {
    const id = is_definition(block) ? block.id : old.ids.get(name);
    return (id === undefined ? calls.get(block.id) : names.get(id)) ?? name;
  }
  return map_naming_blocks(shared, (block) => rename(block, (name) => new_name(name, block)));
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
