/** A live block in its stored form. */
import type { Block } from '../model/block.ts';
import type { BlockConnection, BlockDataJson, BlockRecord } from './block_data.ts';

/** One block's share of the stored data: its record and how its children hang on it. */
export type BlockEntry = { record: BlockRecord; children: Record<string, BlockConnection> };

/** A block as it is unless its data say otherwise. */
export const new_record = (type: string, id: string, parent_id: string | null): BlockRecord => ({
  type,
  id,
  is_shadow: false,
  collapsed: null,
  disabled: null,
  deletable: true,
  movable: true,
  editable: true,
  visible: 'visible',
  location: [0, 0],
  shadows: {},
  fields: {},
  field_constraints: {},
  field_extra_attr: {},
  comment: null,
  mutation: '',
  is_output: null,
  parent_id,
});

export function entry_of(block: Block): BlockEntry {
  const record: BlockRecord = {
    ...new_record(block.type, block.id, block.parent_block?.id ?? null),
    is_shadow: block.is_shadow(),
    collapsed: block.collapsed || null,
    disabled: block.disabled || null,
    deletable: block.deletable,
    movable: block.movable,
    editable: block.editable,
    visible: block.visible,
    comment: block.get_comment_text(),
    mutation: block.get_mutation_text(),
    is_output: block.output_connection !== null,
  };
  if (record.parent_id === null) record.location = block.get_location();
  const children: Record<string, BlockConnection> = {};
  for (const { name, fieldRow, connection } of block.inputList) {
    for (const field of fieldRow) {
      if (field.name === undefined || !field.serializable) continue;
      record.fields[field.name] = field.get_value();
      const constraints = field.get_constraints();
      if (constraints) record.field_constraints[field.name] = constraints;
      const extra = field.get_extra_attributes();
      if (extra) record.field_extra_attr[field.name] = extra;
    }
    const shadow = connection?.get_shadow_text();
    if (shadow !== undefined) record.shadows[name] = shadow;
  }
  for (const connection of block.get_child_connections()) {
    const child = connection.targetBlock();
    if (child) children[child.id] = connection.describe();
  }
  return { record, children };
}

/** The block's share of stored data; a missing list of children means none. */
export function entry_in(data: BlockDataJson, id: string): BlockEntry | undefined {
  const record = data.blocks[id];
  return record && { record, children: data.connections[id] ?? {} };
}

/** Stored scripts with these blocks, by id; undefined: without it. */
export function with_entries(data: BlockDataJson, entries: ReadonlyMap<string, BlockEntry | undefined>): BlockDataJson {
  if (entries.size === 0) return data;
  const changed = { ...data, blocks: { ...data.blocks }, connections: { ...data.connections } };
  for (const [id, entry] of entries) {
    if (entry) {
      changed.blocks[id] = entry.record;
      // Older files list only blocks that hold others.
      if (id in changed.connections || Object.keys(entry.children).length > 0) changed.connections[id] = entry.children;
    } else {
      delete changed.blocks[id];
      delete changed.connections[id];
    }
  }
  return changed;
}

/** Whether two stored values (plain objects, lists, texts, numbers) say the same. */
export function is_deep_equal(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => key in b && is_deep_equal(a[key as keyof typeof a], b[key as keyof typeof b]))
  );
}

/** A deep copy of stored data. The browser's own copying takes several times as long on small objects. */
export function copy_stored<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(copy_stored) as T;
  const copy: Partial<T> = {};
  for (const key in value) copy[key] = copy_stored(value[key]);
  return copy as T;
}
