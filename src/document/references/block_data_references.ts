import { update_values } from '#coll';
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

/** Whether scripts name an element. */
export function is_named_in_scripts(kind: ReferenceKind, id: string): boolean {
  const { scenes, actors } = open_document().theatre;
  return Object.values({ ...scenes, ...actors }).some(({ block_data_json }) =>
    collect_referenced_values(block_data_json, kind).has(id),
  );
}

/** Whether scripts that stay name one of these scenes, actors or groups, or call a function that goes with them. */
export function will_be_missed(leaving: string[]): boolean {
  const { scenes, actors } = open_document().theatre;
  const entities = Object.values({ ...scenes, ...actors });
  const named = (goes: boolean, ...kinds: ReferenceKind[]) =>
    entities
      .filter(({ id }) => leaving.includes(id) === goes)
      .flatMap(({ block_data_json }) => kinds.flatMap((kind) => [...collect_referenced_values(block_data_json, kind)]));
  const going = new Set([...leaving, ...named(true, 'procedures_2_def')]);
  return named(false, 'scene', 'actor', 'group', 'procedures_2_call', 'procedure').some((name) => going.has(name));
}

const SHADOW_FIELD = /(<field\b[^<>]*>)([^<]*)/g;
/** Files write the quotes of either kind. */
const FIELD_NAME = /\sname=(["'])(.*?)\1/s;

/** A shadow is kept as XML text, and comes back from it when the block that covers it is taken out. */
export function rename_in_shadow(xml: string, kind: ReferenceKind, new_id: (id: string) => string) {
  const names = new Set(Object.values(get_entity_reference_fields_of(kind)).flat());
  return xml.replace(SHADOW_FIELD, (field, tag, id) =>
    names.has(FIELD_NAME.exec(tag)?.[2] ?? '') ? tag + new_id(id) : field,
  );
}

/** The block with the new ids of what it names. Records are shared: never changed, only replaced. */
export function with_new_ids(block: BlockRecord, kind: ReferenceKind, new_id: (id: string) => string): BlockRecord {
  const names = get_entity_reference_fields_of(kind)[block.type] ?? [];
  const fields = update_values(block.fields, (id, name) => (names.includes(name) ? new_id(id) : id));
  const shadows = update_values(block.shadows, (xml) => rename_in_shadow(xml, kind, new_id));
  return fields === block.fields && shadows === block.shadows ? block : { ...block, fields, shadows };
}

/** Gives every field that names an element of a kind the element's new id, in place. */
export function rename_references_in(
  scripts: BlockDataJson | undefined,
  kind: ReferenceKind,
  new_id: (id: string) => string,
) {
  for (const [block, field] of references(scripts, kind)) block.fields[field] = new_id(block.fields[field] ?? '');
  for (const { shadows = {} } of Object.values(scripts?.blocks ?? {})) {
    for (const [input, xml] of Object.entries(shadows)) {
      if (xml) shadows[input] = rename_in_shadow(xml, kind, new_id);
    }
  }
}

export const rename_in_block_json = (
  scripts: BlockDataJson | undefined,
  old_value: string,
  new_value: string,
  kind: ReferenceKind,
) => rename_references_in(scripts, kind, (id) => (id === old_value ? new_value : id));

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
