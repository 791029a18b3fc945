/*
 * Edits styles and the lists that name them. A record lies under `theatre.styles`, while its
 * owner, an actor or a scene, holds the id in `styles`. The kind of the owner decides the path, so
 * the same methods serve both.
 */
import { get_entity_kind } from '../entity_kind.ts';
import { open_document } from '../open_document.ts';
import type { StyleRecord } from '../project_document.ts';
import type { DocOpList, DocPath } from '../store/doc_op.ts';
import { apply_ops, insert, move, remove, remove_record, set, set_order, set_props } from './doc_ops.ts';

const owner_path = (owner_id: string): DocPath => ['theatre', get_entity_kind(owner_id), owner_id];

/**
 * An owner that does not exist has an empty list.
 */
export const styles_of = (owner_id: string) =>
  open_document().theatre[get_entity_kind(owner_id)][owner_id]?.styles ?? [];

export const style = {
  /** Adds a style to an actor or scene, as its last one unless told otherwise; without an owner only the style itself. */
  add_style(style: StyleRecord, owner_id?: string, index?: number) {
    // `??` keeps an index of 0, which puts the style first; with five styles and no index, it
    // lands at 5.
    apply_ops(
      insert(['theatre', 'styles', style.id], style),
      owner_id ? insert([...owner_path(owner_id), 'styles', index ?? styles_of(owner_id).length], style.id) : null,
    );
  },

  edit_style(style: StyleRecord) {
    // Replaces the whole record, so fields missing from `style` are lost.
    apply_ops(set(['theatre', 'styles', style.id], style));
  },

  set_style_props(style_id: string, props: Partial<StyleRecord>) {
    apply_ops(...set_props(['theatre', 'styles', style_id], props));
  },

  remove_style(owner_id: string, style_id: string) {
    const index = styles_of(owner_id).indexOf(style_id);
    // Thrown before anything is removed, as -1 is no place in the list.
    if (index < 0) throw new Error(`未找到造型${style_id}`);
    apply_ops(remove(['theatre', 'styles', style_id]), remove([...owner_path(owner_id), 'styles', index]));
  },

  /** Removes the styles themselves; the lists of their owners are the caller's. */
  remove_styles(style_ids: string[]) {
    apply_ops(...style_ids.map((id) => remove_record('styles', id)));
  },

  set_current_style_id(owner_id: string, style_id: string) {
    apply_ops(set([...owner_path(owner_id), 'current_style_id'], style_id));
  },

  set_style_order(order: string[], owner_id: string) {
    // Keeps a style that a co-editor adds meanwhile.
    apply_ops(...set_order([...owner_path(owner_id), 'styles'], order));
  },

  move_style(owner_id: string, from: number, to: number) {
    const styles = [...owner_path(owner_id), 'styles'];
    apply_ops(move([...styles, from], [...styles, to]));
  },

  reset_style_rotation_center(ops: DocOpList) {
    // The caller brings finished operations; nothing is computed here.
    apply_ops(...ops);
  },
};
