import type { JSONOpList } from 'ot-json1';
import type { BlockRecord } from '#plyk';
import { is_definition, name_of } from '#plyk/procedure_records';
import type { SharedProject } from './document_shape.ts';

/** The functions that operations have made or named, as `doc` has them now: their names by id. */
function named_functions({ theatre }: SharedProject, ops: JSONOpList[]) {
  const named = new Map<string, string>();
  for (const [part, kind, entity_id, scripts, , block_id, field] of ops) {
    if (part !== 'theatre' || (kind !== 'actors' && kind !== 'scenes')) continue;
    const is_other_part = typeof scripts === 'string' && scripts !== 'block_data_json';
    if (is_other_part || (typeof field === 'string' && field !== 'fields')) continue;
    const blocks = (theatre[kind][String(entity_id)]?.block_data_json.blocks ?? {}) as Record<string, BlockRecord>;
    for (const id of typeof block_id === 'string' ? [block_id] : Object.keys(blocks)) {
      const block = blocks[id];
      if (block && is_definition(block)) named.set(id, name_of(block));
    }
  }
  return named;
}

/** Calls know a function by its name: of two that get the same at one moment, they could run either. */
export function have_met_in_name(doc: SharedProject, own: JSONOpList[], theirs: JSONOpList[]) {
  const named = named_functions(doc, own);
  if (named.size === 0) return false;
  const others = [...named_functions(doc, theirs)];
  return [...named].some(([id, name]) => others.some(([other_id, other]) => other_id !== id && other === name));
}
