import { rename_in_shadow, with_new_ids } from '#document/references/block_data_references.ts';
import type { ReferenceKind } from '#document/references/entity_reference_fields.ts';
import { type BlockRecord, is_deep_equal, type UndoStep } from '#plyk';

/** One id gives way to another, in the fields that name things of a kind. */
export type Replacement = { old_value: string; new_value: string; kind: ReferenceKind };

export const replace_in_shadow = (xml: string, { old_value, new_value, kind }: Replacement) =>
  xml.includes(old_value) ? rename_in_shadow(xml, kind, (id) => (id === old_value ? new_value : id)) : xml;

/** The same record when it does not name the thing. */
export function with_replacement(record: BlockRecord, { old_value, new_value, kind }: Replacement): BlockRecord {
  const { fields, shadows } = record;
  // Of thousands of blocks, few do.
  const may_name = Object.values(fields).includes(old_value) || Object.values(shadows).join().includes(old_value);
  return may_name ? with_new_ids(record, kind, (id) => (id === old_value ? new_value : id)) : record;
}

/**
 * Undo and redo bring blocks back as their steps remember them, so the steps must not know the old id either. One that
 * only chose between things which are both gone by now has nothing left to take back.
 */
export function replace_in_history(steps: UndoStep[], replacement: Replacement) {
  for (const { blocks } of steps.map(({ patch }) => patch)) {
    for (const [id, change] of blocks) {
      for (const side of ['before', 'after'] as const) {
        const entry = change[side];
        if (entry) change[side] = { ...entry, record: with_replacement(entry.record, replacement) };
      }
      if (is_deep_equal(change.before, change.after)) blocks.delete(id);
    }
  }
  const is_empty = ({ patch }: UndoStep) => patch.blocks.size + patch.comments.size === 0;
  for (const step of steps.filter(is_empty)) steps.splice(steps.indexOf(step), 1);
}
