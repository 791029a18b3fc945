/** Which fields of blocks name things of the project. The definitions of the blocks say so, each of its own fields. */
import { CALL_TYPES, PROCEDURE_BLOCK_FIELD_NAMES, PROCEDURE_BLOCK_TYPES } from '#plyk';

/** Fields hold the id of what they name; broadcasts and functions have none, so there it is the name. */
export type ReferenceKind =
  | 'actor'
  | 'group'
  | 'scene'
  | 'style'
  | 'variable'
  | 'audio'
  | 'matrix'
  | 'cloud_variable'
  | 'video'
  /** Blocks that call a function. They repeat its name in their mutation. */
  | 'procedures_2_call'
  | 'procedures_2_def'
  | 'midimusic'
  /** Menus of functions, such as the actions of a game AI. */
  | 'procedure'
  | 'broadcast'
  | 'model';

/** Stands in a field whose thing is gone. */
export const GONE = '?';

/** Block type -> names of fields. */
type FieldsByType = Record<string, string[]>;

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;

const reference_fields: Partial<Record<ReferenceKind, FieldsByType>> = {
  procedures_2_call: Object.fromEntries(CALL_TYPES.map((type) => [type, [PROCEDURE_NAME]])),
  procedures_2_def: { [PROCEDURE_BLOCK_TYPES.DEF]: [PROCEDURE_NAME] },
};

/** A field of a block type can name things of these kinds. */
export function add_reference_field(type: string, field: string, kinds: ReferenceKind[]) {
  for (const kind of kinds) {
    reference_fields[kind] ??= {};
    reference_fields[kind][type] ??= [];
    reference_fields[kind][type].push(field);
  }
}

/** Whether blocks of the type name anything: what they say then changes with the project. */
export const is_referring_type = (type: string) => Object.values(reference_fields).some((fields_of) => fields_of[type]);

export function get_entity_reference_fields_of(kind: ReferenceKind): FieldsByType {
  // Scripts would seem to name nothing.
  if (!reference_fields.actor) throw new Error('No blocks have been defined yet.');
  return reference_fields[kind] ?? {};
}
