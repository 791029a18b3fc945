import type { BlockDataJson, BlockRecord } from '#plyk';
import { open_document } from '../open_document.ts';
import { get_entity_reference_fields_of, type ReferenceKind } from './entity_reference_fields.ts';

function* references(scripts: BlockDataJson | undefined, kind: ReferenceKind): Iterable<[BlockRecord, string]> {
  const fields_of = get_entity_reference_fields_of(kind);
  for (const block of Object.values(scripts?.blocks ?? {})) {
    for (const field of fields_of[block.type] ?? []) if (field in block.fields) yield [block, field];
  }
}

/** The elements of a kind that scripts name, in the order of their first use. */
export function collect_referenced_values(scripts: BlockDataJson | undefined, kind: ReferenceKind): Set<string> {
  const values = new Set<string>();
  for (const [block, field] of references(scripts, kind)) values.add(block.fields[field] as string);
  return values;
}

/** Makes the fields that name one element name another, in place. */
export function rename_in_block_json(
  scripts: BlockDataJson | undefined,
  old_value: string,
  new_value: string,
  kind: ReferenceKind,
) {
  for (const [block, field] of references(scripts, kind)) {
    if (block.fields[field] === old_value) block.fields[field] = new_value;
  }
}

/** A project has a timer on its stage while one of its scripts has one of these. */
export const TIMER_BLOCKS = ['show_hide_timer', 'set_timer_state', 'get_timer'];

export const block_json_uses_types = (scripts: BlockDataJson | undefined, types: string[]): boolean =>
  Object.values(scripts?.blocks ?? {}).some((block) => types.includes(block.type));

/** Whether these scenes and actors have a block of one of the types in their scripts; without ids, any of the project. */
export function workspaces_use_block_types(entity_ids: string[], types: string[]): boolean {
  const { scenes, actors } = open_document().theatre;
  return Object.values({ ...scenes, ...actors }).some(
    ({ id, block_data_json }) =>
      (entity_ids.length === 0 || entity_ids.includes(id)) && block_json_uses_types(block_data_json, types),
  );
}
