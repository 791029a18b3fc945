import { type Doc, insertOp, moveOp, removeOp, replaceOp } from 'ot-json1';
import { is_id_list, list_changes } from '#coll';
import { open_document } from '../open_document.ts';
import type { DocOp, DocOpList, DocPath } from '../store/doc_op.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';

export const apply_ops = (...ops: DocOpList) => project_doc_adapter.applyOpFromIDE(ops);

export const insert = (path: DocPath, value: unknown): DocOp => insertOp(path, value as Doc);

/** `removed` goes along for those who need to know what stood there. */
export const remove = (path: DocPath, removed: unknown = true): DocOp => removeOp(path, removed as boolean);

export const move = (from: DocPath, to: DocPath): DocOp => moveOp(from, to);

/** Gives a key its value. A replace of a key that the record lacks is refused, so such a key is inserted. */
export function set(path: DocPath, value: unknown): DocOp {
  const record = value_at(path.slice(0, -1));
  const has_key = value_at(path) !== undefined;
  if (value === undefined) return has_key ? remove(path) : null;
  return has_key || record === undefined ? replaceOp(path, true, value as Doc) : insert(path, value);
}

/** One `set` per key of `props`. */
export const set_props = (path: DocPath, props: object): DocOp[] =>
  Object.entries(props).map(([key, value]) => set([...path, key], value));

/** Brings a list of ids into this order. What co-editors add to it meanwhile stays. */
export function set_order(path: DocPath, order: string[]): DocOp[] {
  const before = value_at(path);
  return is_id_list(before) && is_id_list(order) ? list_changes(path, before, order) : [set(path, order)];
}

/** Removes a record if it is there: a missing one must not keep the others of its list in the document. */
export function remove_record(kind: 'actors' | 'styles' | 'groups', id: string): DocOp {
  const record = open_document().theatre[kind][id];
  return record && remove(['theatre', kind, id], kind === 'groups' ? record : true);
}

export function value_at(path: DocPath): unknown {
  return path.reduce<unknown>((value, key) => (value as Record<string, unknown> | undefined)?.[key], open_document());
}
