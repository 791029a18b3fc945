import type { JSONOpList } from 'ot-json1';
import { changes_between } from '#coll';
import type { BlockDataJson, BlockRecord } from '#plyk';
import { find_procedures, is_definition, type Procedure } from '#plyk/procedure_records';
import { index_functions, settle_functions, with_functions } from '#plyk/true_calls';
import type { SharedProject } from './document_shape.ts';

const scripts_in = ({ theatre }: SharedProject) =>
  (['scenes', 'actors'] as const).flatMap((kind) =>
    Object.entries(theatre[kind]).map(([id, { block_data_json }]) => ({
      path: ['theatre', kind, id, 'block_data_json'],
      scripts: block_data_json as BlockDataJson,
    })),
  );

const functions_in = (project: SharedProject) =>
  scripts_in(project).flatMap(({ scripts }) => find_procedures(scripts).procedures);

/**
 * Gives the operations after which each function has a name of its own, and all calls follow from their functions. `names`
 * notes by whom each was had last: an older editor may call a function that somebody has just named anew.
 */
export function true_calls(before: SharedProject, now: SharedProject, names: Map<string, Procedure>): JSONOpList[] {
  const earlier = index_functions(functions_in(before));
  const functions = index_functions(settle_functions(functions_in(now), earlier));
  for (const { by_name } of [earlier, functions]) for (const [name, procedure] of by_name) names.set(name, procedure);
  const known = { ...functions, by_name: names };
  return scripts_in(now).flatMap(({ path, scripts }) =>
    changes_between(scripts, with_functions(scripts, functions, known), path),
  );
}

/** Whether both have given one function parameters, or taken some away: neither would keep what they did. */
export function have_met_in_parameters({ theatre }: SharedProject, own: JSONOpList[], theirs: JSONOpList[]) {
  const changed_in = (ops: JSONOpList[]) =>
    ops.flatMap(([, kind, entity_id, , , id, field]) => {
      if (field !== 'mutation' || (kind !== 'actors' && kind !== 'scenes')) return [];
      const block = theatre[kind][String(entity_id)]?.block_data_json.blocks[String(id)] as BlockRecord | undefined;
      return block && is_definition(block) ? [id] : [];
    });
  const changed = new Set(changed_in(theirs));
  return changed_in(own).some((id) => changed.has(id));
}
