import type { JSONOpList } from 'ot-json1';
import type { ProjectDocument } from '#document/project_document.ts';
import { type DocPath, decompose_op_tree, format_op_path, is_block_op } from './doc_op.ts';

const REMEMBERED = new Set(['theatre/actors/:id', 'theatre/scenes/:id', 'theatre/groups/:id', 'variables/:id']);

const removed_values = new Map<string, unknown>();

/** Keeps the records that an operation is about to remove, for the effects that clean up after them. */
export function remember_removed_values(doc: ProjectDocument, op: JSONOpList) {
  if (is_block_op(op)) return;
  for (const { path, op: change } of decompose_op_tree(op).pick) {
    if (!('r' in change && change.is_pure_remove) || !REMEMBERED.has(format_op_path(path))) continue;
    const value = value_at(doc, path);
    if (value !== undefined) removed_values.set(path.join('/'), value);
  }
}

/** The record that stood at a path such as "variables/<id>" before its removal. It is given once. */
export function take_removed_doc_value<T>(path_text: string): T | undefined {
  const value = removed_values.get(path_text);
  removed_values.delete(path_text);
  return value as T | undefined;
}

function value_at(doc: ProjectDocument, path: DocPath): unknown {
  return path.reduce<unknown>((value, key) => (value as Record<string, unknown> | undefined)?.[key], doc);
}
