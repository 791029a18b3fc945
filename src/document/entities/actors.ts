import { app_store } from '#app/store/app_store.ts';
import { load_image } from '#app/utils/images.ts';
import { construct_copy_tpxp } from '../builders/construct_copy_tpxp.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { open_document } from '../open_document.ts';
import type { ActorRecord, Size } from '../project_document.ts';
import { open_project_signal } from '../project_info.ts';
import { publish_resources } from '../publish_resources.ts';
import { insert_copied_styles, receive_copies } from './copied_records.ts';
import { unique_actor_name } from './entity_names.ts';
import { delete_group, get_actor_group } from './groups.ts';
import { add_copied_variables, remove_entity_local_variables } from './local_variables.ts';
import { frames_of_material, type LibraryItem, type MaterialFrame } from './material_frames.ts';
import { new_actor_place } from './new_actor_place.ts';
import { new_actor_record, new_single_actor_group, new_style_record } from './new_records.ts';
import { existing_scene } from './place.ts';
import { reid_copy_package } from './reid_package.ts';
import { leave_actors, select_added } from './selection.ts';
import { fit_new_style, insert_style, load_new_style, type NewStyle } from './styles.ts';

const current_scene = () => app_store.get_state().theatre_state.current_scene;

/**
 * Puts a new actor on top of its scene or, when a co-editor has deleted that meanwhile, of the one that is shown. It comes
 * with all its styles at once, when all are loaded; `make_actor` is given the size of the first. Gives its id; rejects
 * when another project is open by then.
 */
export async function add_actor_with_styles(make_actor: (size: Size) => ActorRecord, loading: Promise<NewStyle>[]) {
  const project = open_project_signal();
  const styles = await Promise.all(loading);
  const size = await size_of(styles[0]?.image);
  await publish_resources(styles);
  if (project.aborted) throw new Error('The project of the actor is closed.');
  const actor = make_actor(size);
  for (const style of styles) insert_style(style);
  const scene = existing_scene(actor.scene);
  const ids = styles.map(({ style }) => style.id);
  // The name may have been taken meanwhile.
  project_doc_ops.actor.add_actor(
    { ...actor, scene, name: unique_actor_name(actor.name), styles: ids, current_style_id: ids[0] ?? '' },
    new_single_actor_group(actor.id, scene),
    scene,
  );
  select_added(actor.id);
  return actor.id;
}

async function size_of(image = ''): Promise<Size> {
  const { naturalWidth: width, naturalHeight: height } = image ? await load_image(image) : new Image();
  return { width, height };
}

/** Adds an actor that is seen whole, however large its images are: a photograph also when its size is set to 100. */
export const add_actor_from_frames = (name: string, frames: MaterialFrame[], scene = existing_scene()) =>
  add_actor_with_styles(
    (size) => new_actor_record({ name, actors_styles: [], scene, ...new_actor_place(scene, size) }),
    frames.map(async (frame) => fit_new_style(await load_new_style(new_style_record(frame.name), frame.url), 100)),
  );

export function add_actor_from_material(item: LibraryItem, scene: string) {
  const { name, frames } = frames_of_material(item);
  return add_actor_from_frames(name, frames, scene);
}

export const add_actor_from_images = (urls: string[], name: string, scene: string) =>
  add_actor_from_frames(
    name,
    urls.map((url) => ({ name, url })),
    scene,
  );

/** Copies an actor with its styles, scripts and variables, and puts the copy right after it. */
export async function copy_actor(actor_id: string) {
  if (!open_document().theatre.actors[actor_id]) return;
  const copy = reid_copy_package(construct_copy_tpxp(actor_id));
  const [copied] = Object.values(copy.theatre.actor);
  if (!copied) return;
  await insert_copied_styles(copy.theatre.styles);
  insert_after(copied, actor_id);
  add_copied_variables(copy.variables);
  select_added(copied.id);
}

function insert_after(copied: ActorRecord, original_id: string) {
  const { groups, scenes } = open_document().theatre;
  const group = groups[get_actor_group(original_id)];
  const scene = existing_scene(group?.scene);
  const actor = receive_copies([copied], scene)(copied);
  if (group?.is_group) {
    project_doc_ops.actor.copy_actor_in_group(actor, group.id, group.actors.indexOf(original_id) + 1);
    return;
  }
  const position = group ? (scenes[scene]?.group_order.indexOf(group.id) ?? -1) : -1;
  project_doc_ops.actor.add_actor({ ...actor, scene }, new_single_actor_group(actor.id, scene), scene, position + 1);
}

/** Removes an actor with all that it owns. If it was selected, its neighbour is, or the scene. */
export function delete_actor(actor_id: string) {
  const actor = open_document().theatre.actors[actor_id];
  if (!actor) return;
  const group_id = get_actor_group(actor_id);
  const group = open_document().theatre.groups[group_id];
  if (!group?.is_group) {
    delete_group(true, group_id, group?.scene || current_scene());
    return;
  }
  project_doc_ops.style.remove_styles(actor.styles);
  leave_actors([actor_id], current_scene());
  project_doc_ops.actor.remove_actor_in_group(actor_id, group_id);
  remove_entity_local_variables([actor_id]);
}
