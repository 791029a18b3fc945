import type { JSONOpList } from 'ot-json1';
import type { BlockDataJson } from '#plyk';
import { find_procedures, is_call_off, name_of } from '#plyk/procedure_records';
import type { SharedProject } from './document_shape.ts';

/**
 * Who makes or deletes a function switches its calls, but the scripts of each actor travel alone, and a line may break
 * between two: gives the operations that switch those which are not as their functions want it.
 */
export function switch_calls({ theatre }: SharedProject): JSONOpList[] {
  const all = (['scenes', 'actors'] as const).flatMap((kind) =>
    Object.entries(theatre[kind]).map(([id, { block_data_json }]) => ({
      path: ['theatre', kind, id, 'block_data_json', 'blocks'],
      ...find_procedures(block_data_json as BlockDataJson),
    })),
  );
  const functions = new Map(all.flatMap(({ procedures }) => procedures.map((one) => [one.name, one])));
  return all.flatMap(({ path, calls }) =>
    calls.flatMap((call): JSONOpList[] => {
      const is_off = is_call_off(call, functions.get(name_of(call)));
      if (is_off === Boolean(call.disabled)) return [];
      return [[...path, call.id, 'disabled', { ...('disabled' in call && { r: true }), i: is_off || null }]];
    }),
  );
}
