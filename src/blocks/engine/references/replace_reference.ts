import { rename_in_shadow } from '#document/references/block_data_references.ts';
import { get_entity_reference_fields_of, type ReferenceKind } from '#document/references/entity_reference_fields.ts';
import type { BlockRecord, UndoStep } from '#plyk';

/** One id gives way to another, in the fields that name things of a kind. */
export type Replacement = { old_value: string; new_value: string; kind: ReferenceKind };

export const replace_in_shadow = (xml: string, { old_value, new_value, kind }: Replacement) =>
  xml.includes(old_value) ? rename_in_shadow(xml, kind, (id) => (id === old_value ? new_value : id)) : xml;

const map_texts = (texts: Record<string, string>, change: (text: string, key: string) => string) =>
  Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, change(text, key)]));

/** The same record when it does not name the thing. Records are shared: never changed, only replaced. */
export function with_replacement(record: BlockRecord, replacement: Replacement): BlockRecord {
  const { old_value, new_value, kind } = replacement;
  const names = get_entity_reference_fields_of(kind)[record.type] ?? [];
  const is_named = names.some((name) => record.fields[name] === old_value);
  if (!is_named && !Object.values(record.shadows).some((xml) => replace_in_shadow(xml, replacement) !== xml))
    return record;
  return {
    ...record,
    fields: map_texts(record.fields, (value, name) =>
      value === old_value && names.includes(name) ? new_value : value,
    ),
    shadows: map_texts(record.shadows, (xml) => replace_in_shadow(xml, replacement)),
  };
}

/** Undo and redo bring blocks back as their steps remember them, so the steps must not know the old id either. */
export function replace_in_history(steps: UndoStep[], replacement: Replacement) {
  for (const change of steps.flatMap(({ patch }) => [...patch.blocks.values()])) {
    for (const side of ['before', 'after'] as const) {
      const entry = change[side];
      if (entry) change[side] = { ...entry, record: with_replacement(entry.record, replacement) };
    }
  }
}
