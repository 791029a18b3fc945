/** Where dragged actors and groups land in their scene. All indexes are those that an item has afterwards. */
import { report_click } from '#app/reports/analytics.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { get_actor_group } from '#document/entities/groups.ts';
import { new_group_record } from '#document/entities/new_records.ts';
import { open_document } from '#document/open_document.ts';
import type { ShownGroup } from './shown_groups.ts';

/** What an actor can be dropped beside: another one, or the tab of a group that shows none. */
export type Row = { group_id: string; actor_id?: string };

export const get_rows = (shown: ShownGroup[]): Row[] =>
  shown.flatMap(({ group, actor_ids }) =>
    group.is_group && (group.is_fold || actor_ids.length === 0)
      ? [{ group_id: group.id }]
      : actor_ids.map((actor_id) => ({ group_id: group.id, actor_id })),
  );

type ActorDrop = {
  actor_id: string;
  shown: ShownGroup[];
  /** The row above which the actor was dropped; none below the last one. */
  row?: Row;
  /** The group under the pointer. */
  group_id?: string;
  /** The pointer was on its tab. */
  is_on_tab?: boolean;
};

/** The place before another item, or after the last of those that are shown; others may be hidden between them. */
function get_index(order: string[], moved: string, before: string | undefined, shown: string[]) {
  const last = shown.at(-1) ?? '';
  if (before === moved || (!before && last === moved)) return order.indexOf(moved);
  const others = order.filter((id) => id !== moved);
  return before ? others.indexOf(before) : others.indexOf(last) + 1;
}

export function drop_actor(scene_id: string, { actor_id, shown, row, group_id, is_on_tab = false }: ActorDrop) {
  const { groups, scenes } = open_document().theatre;
  const from = groups[get_actor_group(actor_id)];
  const order = scenes[scene_id]?.group_order;
  if (!from || !order?.includes(from.id)) return;
  const from_index = from.actors.indexOf(actor_id);
  const move_to = (group: string, index: number) => {
    if (group !== from.id || index !== from_index) {
      project_doc_ops.actor.move_actor(from.id, from_index, group, index);
    }
  };

  const target = shown.find(({ group }) => group.id === group_id && group.is_group);
  if (target) {
    const { group, actor_ids } = target;
    if (group.id !== from.id) report_click('分组-拖动添加到分组');
    if (is_on_tab && group.is_fold) project_doc_ops.group.set_group(group.id, { is_fold: false });
    const before = is_on_tab ? actor_ids[0] : row?.group_id === group.id ? row.actor_id : undefined;
    move_to(group.id, get_index(group.actors, actor_id, before, actor_ids));
    // The group around a single actor goes with it; one that the user has made stays.
    if (!from.is_group) project_doc_ops.group.remove_group(from.id, scene_id, order.indexOf(from.id));
    return;
  }

  const shown_groups = shown.map(({ group }) => group.id);
  if (from.is_group) {
    const alone = new_group_record(scene_id, false);
    project_doc_ops.group.add_group(alone, scene_id, get_index(order, alone.id, row?.group_id, shown_groups));
    move_to(alone.id, 0);
  } else {
    move_group(scene_id, from.id, row?.group_id, shown_groups);
  }
}

/** Puts a group before another one, or after the last that is shown; tells whether it stood elsewhere. */
export function move_group(scene_id: string, id: string, before: string | undefined, shown_groups: string[]) {
  const order = open_document().theatre.scenes[scene_id]?.group_order ?? [];
  const from = order.indexOf(id);
  const to = get_index(order, id, before, shown_groups);
  const is_moved = from >= 0 && to !== from;
  if (is_moved) project_doc_ops.group.move_group(scene_id, from, to);
  return is_moved;
}
