import { app_store } from '#app/store/app_store.ts';
import { construct_copy_tpxp } from '../builders/construct_copy_tpxp.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { MAX_NAME_LENGTH } from '../naming/unique_names.ts';
import { open_document } from '../open_document.ts';
import { insert_copied_styles, receive_copies } from './copied_records.ts';
import { unique_group_name } from './entity_names.ts';
import { add_copied_variables, remove_entity_local_variables } from './local_variables.ts';
import { new_group_record, new_single_actor_group } from './new_records.ts';
import { existing_scene } from './place.ts';
import { reid_copy_package } from './reid_package.ts';
import { leave_actors, select_added } from './selection.ts';

const position_of = (group_id: string, scene_id: string) =>
  open_document().theatre.scenes[scene_id]?.group_order.indexOf(group_id) ?? -1;

/** The group that holds an actor, or the empty text. */
export const get_actor_group = (actor_id: string): string =>
  Object.values(open_document().theatre.groups).find((group) => group.actors.includes(actor_id))?.id ?? '';

/** Copies a group with its actors and puts the copy right after it. */
export async function copy_group(group_id: string, scene_id = app_store.get_state().theatre_state.current_scene) {
  const { groups, scenes } = open_document().theatre;
  const group = groups[group_id];
  if (!group || !scenes[scene_id]) return;
  if (group.actors.length === 0) {
    const empty = { ...new_group_record(scene_id), name: unique_group_name(group.name) };
    project_doc_ops.group.add_group(empty, scene_id, position_of(group_id, scene_id) + 1);
    return;
  }
  const copy = reid_copy_package(construct_copy_tpxp(group_id));
  const [copied] = Object.values(copy.theatre.groups);
  if (!copied) return;
  const copies = Object.values(copy.theatre.actor);
  await insert_copied_styles(copy.theatre.styles);
  const scene = existing_scene(scene_id);
  const receive = receive_copies(copies, scene);
  project_doc_ops.actor.add_actors_by_copy(copies.map((actor) => ({ ...receive(actor), scene })));
  const [, start = '', number = ''] = /^(.*?)(\(\d+\))?$/s.exec(group.name) ?? [];
  // The name may have been taken meanwhile.
  const name = copied.is_group ? unique_group_name(start.slice(0, MAX_NAME_LENGTH) + number) : copied.name;
  project_doc_ops.group.add_group({ ...copied, scene, name }, scene, position_of(group_id, scene) + 1);
  add_copied_variables(copy.variables);
  if (copied.actors[0]) select_added(copied.actors[0]);
}

/**
 * Removes a group, `with_actors` with all that its actors own. `keep_group` leaves the group's own record and the
 * selection to the caller.
 */
export function delete_group(with_actors: boolean, group_id: string, scene_id: string, keep_group = false) {
  const { groups, actors } = open_document().theatre;
  const actor_ids = groups[group_id]?.actors ?? [];
  if (with_actors && actor_ids.length > 0) {
    if (!keep_group) leave_actors(actor_ids, scene_id);
    project_doc_ops.style.remove_styles(actor_ids.flatMap((id) => actors[id]?.styles ?? []));
    project_doc_ops.actor.remove_actors(actor_ids);
    remove_entity_local_variables(actor_ids);
  }
  if (!keep_group) project_doc_ops.group.remove_group(group_id, scene_id, position_of(group_id, scene_id));
}

/** Takes a group apart; its actors stay where they are in the scene. */
export function ungroup(group_id: string, scene_id: string) {
  const actor_ids = open_document().theatre.groups[group_id]?.actors ?? [];
  const index = position_of(group_id, scene_id);
  project_doc_ops.group.remove_group(group_id, scene_id, index);
  for (const [i, actor_id] of actor_ids.entries()) {
    project_doc_ops.group.add_group(new_single_actor_group(actor_id, scene_id), scene_id, index + i);
  }
}

/** Shows or hides a group and its actors for students. */
export function set_group_tuition_visible(group_id: string, visible: boolean) {
  project_doc_ops.group.set_group(group_id, { visible });
  for (const actor_id of open_document().theatre.groups[group_id]?.actors ?? []) {
    project_doc_ops.actor.set_actor_props(actor_id, { editable_in_tuition_mode: visible });
  }
}
