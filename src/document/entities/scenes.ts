import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { data_url_to_blob } from '#app/utils/read_files.ts';
import { default_screen_style_image } from '#assets/resources/default_resource_images.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { construct_copy_tpxp } from '../builders/construct_copy_tpxp.ts';
import { CollElementType } from '../collaboration_terms.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { editor_parts } from '../editor_parts.ts';
import { MAX_NAME_LENGTH } from '../naming/unique_names.ts';
import { one_at_a_time } from '../one_at_a_time.ts';
import { open_document } from '../open_document.ts';
import { type StageType, size_of_stage_type } from '../stage_size.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import { action_select_entity } from '../theatre/entity_actions.ts';
import { set_scene_shot } from '../theatre/scene_view_cache.ts';
import { insert_copied_styles, receive_copies } from './copied_records.ts';
import { unique_scene_name } from './entity_names.ts';
import { delete_group } from './groups.ts';
import { add_copied_variables, remove_entity_local_variables } from './local_variables.ts';
import { new_scene_record, new_style_record } from './new_records.ts';
import { reid_copy_package } from './reid_package.ts';
import { get_scene_actor_ids } from './scene_actors.ts';
import { unless_busy } from './selection.ts';
import { add_new_style, add_style_from_url, delete_style } from './styles.ts';

const add_alone = one_at_a_time((add: () => Promise<void>) => add());

/** Shows a scene and its scripts, after all that follows from the changes made so far. */
export function go_to_scene(scene_id: string) {
  queue_doc_task(() => {
    // A co-editor may have deleted it meanwhile.
    if (!open_document().theatre.scenes[scene_id]) return;
    editor_parts.stage.update_actors_order(scene_id, get_scene_actor_ids(scene_id).toReversed());
    app_store.dispatch(action_select_entity({ current_scene: scene_id, current_entity: scene_id }));
  });
}

function show_scene(scene_id: string) {
  go_to_scene(scene_id);
  project_doc_ops.user.set_user_state(CollElementType.Scene, scene_id);
}

export const add_scene_with_background = (image_url: string, style_name: string, scene_name: string) =>
  add_alone(async () => {
    const background = new_style_record(style_name);
    await add_new_style(background, image_url);
    const scene = new_scene_record(unique_scene_name(scene_name), [background.id]);
    project_doc_ops.scene.add_scene(scene);
    project_doc_ops.broadcast.add_broadcast(scene.id, 'Hi');
    unless_busy(() => show_scene(scene.id));
  });

/** Copies a scene with everything in it and puts the copy right after it. */
export const copy_scene = (scene_id: string) =>
  add_alone(async () => {
    if (!open_document().theatre.scenes[scene_id]) return;
    const { theatre, variables } = reid_copy_package(construct_copy_tpxp(scene_id));
    if (!theatre.scene) return;
    // Of the scene that the copy takes the place of on the stage.
    capture_scene_thumbnail(app_store.get_state().theatre_state.current_scene).catch((error) =>
      console.error('No image of the scene could be taken', error),
    );
    const copied_actors = Object.values(theatre.actor);
    await insert_copied_styles(theatre.styles);
    const {
      broadcasts,
      theatre: { scenes_order },
    } = open_document();
    const position = scenes_order.indexOf(scene_id);
    project_doc_ops.broadcast.updata_broadcast(theatre.scene.id, [...(broadcasts[scene_id] ?? ['Hi'])]);
    const receive = receive_copies([theatre.scene, ...copied_actors], theatre.scene.id);
    const scene = receive(theatre.scene);
    project_doc_ops.scene.add_scene(
      { ...scene, screen_name: scene.screen_name.slice(0, MAX_NAME_LENGTH) },
      position < 0 ? undefined : position + 1,
    );
    project_doc_ops.actor.add_actors_by_copy(copied_actors.map(receive));
    project_doc_ops.group.add_groups_by_copy(Object.values(theatre.groups));
    add_copied_variables(variables);
    unless_busy(() => show_scene(scene.id));
  });

/** Removes a scene with all that it owns, unless it is the last. `order_index` is where the caller saw it. */
export function delete_scene(scene_id: string, order_index: number) {
  const { scenes, scenes_order } = open_document().theatre;
  const scene = scenes[scene_id];
  if (!scene || scenes_order[order_index] !== scene_id || scenes_order.length === 1) {
    show_error_toast('screen_panel/delete_fail');
    return;
  }
  const { current_scene } = app_store.get_state().theatre_state;
  const next = current_scene === scene_id ? scenes_order[order_index === 0 ? 1 : order_index - 1] : current_scene;
  if (next) show_scene(next);
  project_doc_ops.scene.remove_scene(scene_id, order_index);
  project_doc_ops.broadcast.remove_broadcast_by_scene(scene_id);
  for (const group_id of scene.group_order) delete_group(true, group_id, scene_id, true);
  project_doc_ops.group.remove_groups(scene.group_order);
  project_doc_ops.style.remove_styles(scene.styles);
  remove_entity_local_variables([scene_id]);
}

/** Gives the project a stage of another shape. */
export function set_stage_type(type: StageType) {
  const { width, height } = size_of_stage_type[type];
  project_doc_ops.scene.set_scene_scale(width, height);
}

/** Gives a scene the plain background in place of all its own. */
export async function reset_scene_background(scene_id: string) {
  const scene = open_document().theatre.scenes[scene_id];
  if (!scene) return;
  const background = new_style_record(get_intl().formatMessage({ id: 'default_tpx/screen_name' }));
  await add_style_from_url(background, default_screen_style_image, scene_id);
  for (const style_id of scene.styles) delete_style(scene_id, style_id);
}

/** Keeps an image of the scene for its place in the scene panel, if it is the one on the stage. */
export async function capture_scene_thumbnail(scene_id: string) {
  const { stage } = editor_parts;
  if (stage.get_current_scene_id() !== scene_id) return;
  stage.hide_editor();
  const is_late = stage.is_starting();
  const image = await stage.screenshot();
  // It shows the scene that the user has gone on to meanwhile.
  if (is_late && stage.get_current_scene_id() !== scene_id) return;
  set_scene_shot(scene_id, URL.createObjectURL(data_url_to_blob(image)));
}
