import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { open_document } from '../open_document.ts';

/** A group is hidden from students while none of its actors is open to them, and shown as soon as one is. */
export function update_group_visibility(group_id: string) {
  const { groups, actors } = open_document().theatre;
  const group = groups[group_id];
  if (!group?.actors.length) return;
  const visible = group.actors.some((id) => actors[id]?.editable_in_tuition_mode !== false);
  if (group.visible !== visible) project_doc_ops.group.set_group(group_id, { visible });
}

export function update_group_visibility_of_actor(actor_id: string) {
  const group = Object.values(open_document().theatre.groups).find(({ actors }) => actors.includes(actor_id));
  if (group) update_group_visibility(group.id);
}
