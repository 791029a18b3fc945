import type { JSONOpList } from 'ot-json1';
import { map_scripts, scripts_in } from '#coll';
import { is_definition, type Procedure } from '#plyk/procedure_records';
import {
  callers_in,
  functions_in,
  index_functions,
  is_unclaimed,
  settle_functions,
  with_calls_left,
  with_functions,
} from '#plyk/true_calls';
import type { SharedProject } from './document_shape.ts';

/**
 * Gives each function a name of its own, and has all calls follow from their functions. `names` notes by whom each was had
 * last: an older editor may call a function that somebody has just named anew.
 */
export function true_calls(before: SharedProject, now: SharedProject, names: Map<string, Procedure>): SharedProject {
  const earlier = functions_in(scripts_in(before));
  const scripts = scripts_in(now);
  const here = functions_in(scripts);
  const settled = settle_functions(here, earlier);
  // Older editors make functions that take over no calls. As one that undo has brought back is new here, too, it gets only
  // those that have never had a function.
  const is_new = ({ def_id }: Procedure) => !earlier.defined.has(def_id);
  const callers = settled.some(is_new) ? callers_in(scripts).filter(is_unclaimed) : [];
  const functions = index_functions(settled.map((one) => (is_new(one) ? with_calls_left(one, callers, here) : one)));
  for (const { by_name } of [earlier, functions]) for (const [name, procedure] of by_name) names.set(name, procedure);
  return map_scripts(now, (scripts) => with_functions(scripts, functions, { ...functions, by_name: names }));
}

/** Whether both have given one function parameters, or taken some away: neither would keep what they did. */
export function have_met_in_parameters({ theatre }: SharedProject, own: JSONOpList[], theirs: JSONOpList[]) {
  const changed_in = (ops: JSONOpList[]) =>
    ops.flatMap(([, kind, entity_id, , , id, field]) => {
      if (field !== 'mutation' || (kind !== 'actors' && kind !== 'scenes')) return [];
      const block = theatre[kind][String(entity_id)]?.block_data_json.blocks[String(id)];
      return block && is_definition(block) ? [id] : [];
    });
  const changed = new Set(changed_in(theirs));
  return changed_in(own).some((id) => changed.has(id));
}
