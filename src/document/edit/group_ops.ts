/*
 * Keeps the groups of the theatre and their places in the scenes. A group lives in two spots: its
 * record under `theatre.groups`, and its id in a scene's `group_order`. Adding or removing a
 * single group changes both in one call; the variants for several groups touch the records alone,
 * and leave the order to the caller.
 */
import { open_document } from '../open_document.ts';
import type { GroupRecord } from '../project_document.ts';
import { apply_ops, insert, move, remove, remove_record, set_order, set_props } from './doc_ops.ts';

export const group = {
  add_group(group: GroupRecord, scene_id: string, index: number) {
    apply_ops(
      insert(['theatre', 'groups', group.id], group),
      insert(['theatre', 'scenes', scene_id, 'group_order', index], group.id),
    );
  },

  set_group(group_id: string, { actors, ...props }: Partial<GroupRecord>) {
    if (!open_document().theatre.groups[group_id]) return;
    const path = ['theatre', 'groups', group_id];
    // `actors` goes through `set_order`, not as a plain value, so an actor that a co-editor adds
    // meanwhile survives.
    apply_ops(...set_props(path, props), ...(actors ? set_order([...path, 'actors'], actors) : []));
  },

  add_groups_by_copy(groups: GroupRecord[]) {
    apply_ops(...groups.map((group) => insert(['theatre', 'groups', group.id], group)));
  },

  set_group_order_in_scene(scene_id: string, order: string[]) {
    apply_ops(...set_order(['theatre', 'scenes', scene_id, 'group_order'], order));
  },

  remove_group(group_id: string, scene_id: string, index: number) {
    const removal = remove_record('groups', group_id);
    if (!removal) return;
    apply_ops(removal, remove(['theatre', 'scenes', scene_id, 'group_order', index]));
  },

  remove_groups(group_ids: string[]) {
    // An id without a record gives no operation and is skipped.
    apply_ops(...group_ids.map((id) => remove_record('groups', id)));
  },

  move_group(scene_id: string, from: number, to: number) {
    if (!open_document().theatre.scenes[scene_id]) return;
    const order = ['theatre', 'scenes', scene_id, 'group_order'];
    apply_ops(move([...order, from], [...order, to]));
  },
};
