import { rename_in_shadow } from '#document/references/block_data_references.ts';
import { get_entity_reference_fields_of, type ReferenceKind } from '#document/references/entity_reference_fields.ts';
import type { BlockRecord, UndoStep } from '#plyk';

/** One id gives way to another, in the fields that name things of a kind. */
export type Replacement = { old_value: string; new_value: string; kind: ReferenceKind };

export const replace_in_shadow = (xml: string, { old_value, new_value, kind }: Replacement) =>
  xml.includes(old_value) ? rename_in_shadow(xml, kind, (id) => (id === old_value ? new_value : id)) : xml;

const changed_only = (texts: Record<string, string>, change: (text: string, key: string) => string) =>
  Object.entries(texts).flatMap(([key, text]) => {
    const changed = change(text, key);
    return changed === text ? [] : [[key, changed] as const];
  });

/** The fields and shadows of a block that have to change, each with its new text. */
export function find_replacements({ type, fields, shadows }: BlockRecord, replacement: Replacement) {
  const { old_value, new_value, kind } = replacement;
  const names = get_entity_reference_fields_of(kind)[type] ?? [];
  return {
    fields: changed_only(fields, (value, name) => (value === old_value && names.includes(name) ? new_value : value)),
    shadows: changed_only(shadows, (xml) => replace_in_shadow(xml, replacement)),
  };
}

/** Undo and redo bring blocks back as their steps remember them, so the steps must not know the old id either. */
export function replace_in_history(steps: UndoStep[], replacement: Replacement) {
  for (const change of steps.flatMap(({ patch }) => [...patch.blocks.values()])) {
    for (const side of ['before', 'after'] as const) {
      const entry = change[side];
      if (!entry) continue;
      const { record } = entry;
      const { fields, shadows } = find_replacements(record, replacement);
      if (fields.length + shadows.length === 0) continue;
      // Records are shared with the workspace and the document: never changed, only replaced.
      change[side] = {
        ...entry,
        record: {
          ...record,
          fields: { ...record.fields, ...Object.fromEntries(fields) },
          shadows: { ...record.shadows, ...Object.fromEntries(shadows) },
        },
      };
    }
  }
}
