import type { JSONOpList } from 'ot-json1';
import type { BlockRecord } from '#plyk';
import { is_definition } from '#plyk/procedure_records';
import type { SharedProject } from './document_shape.ts';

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
