import type { JSONOpList } from 'ot-json1';
import { changes_between } from '#coll';
import type { BlockDataJson } from '#plyk';
import { with_fitting_calls } from '#plyk/call_arguments';
import { find_procedures, name_of } from '#plyk/procedure_records';
import type { SharedProject } from './document_shape.ts';

/**
 * Who gives a function a parameter gives its calls an argument, but may close the editor between the two: gives the
 * operations after which all calls have as many arguments as their functions take.
 */
export function fit_calls({ theatre }: SharedProject): JSONOpList[] {
  const all = (['scenes', 'actors'] as const).flatMap((kind) =>
    Object.entries(theatre[kind]).map(([id, { block_data_json }]) => ({
      path: ['theatre', kind, id, 'block_data_json'],
      scripts: block_data_json as BlockDataJson,
    })),
  );
  const functions = all.flatMap(({ scripts }) => find_procedures(scripts).procedures);
  const by_name = new Map(functions.map((one) => [one.name, one]));
  return all.flatMap(({ path, scripts }) =>
    changes_between(
      scripts,
      with_fitting_calls(scripts, (call) => by_name.get(name_of(call))),
      path,
    ),
  );
}
