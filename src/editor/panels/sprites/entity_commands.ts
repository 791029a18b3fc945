/** What the cards of actors and scenes do with the project. */

import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { copy_actor, delete_actor } from '#document/entities/actors.ts';
import { add_or_tell } from '#document/entities/add_or_tell.ts';
import { unique_actor_name, unique_scene_name } from '#document/entities/entity_names.ts';
import { local_variables_of } from '#document/entities/local_variables.ts';
import { reset_scene_background } from '#document/entities/scenes.ts';
import { is_removal_refused } from '#document/entities/workspace_lock.ts';
import { truncate_name } from '#document/naming/name_rules.ts';
import { rename } from '#document/naming/take_name.ts';
import { open_document } from '#document/open_document.ts';
import { is_named_in_scripts, will_be_missed } from '#document/references/block_data_references.ts';
import { remove_unless_in_use } from '#document/remove_unless_in_use.ts';
import { request_stop, stop_if_running, stop_then } from '#runtime/control/run_control.ts';
import { ask_before_removal } from '#ui_kit/dialogs/ask_before_removal.ts';

const TITLE_NAME_LENGTH = 10;

export const rename_actor = (id: string, typed: string) =>
  rename(open_document().theatre.actors[id], typed, unique_actor_name, (name) => {
    stop_if_running();
    project_doc_ops.actor.set_actor_props(id, { name });
  });

/** The name under which a scene's card stands: that of its background. */
export const rename_background = (id: string, typed: string) =>
  rename(open_document().theatre.scenes[id], typed, unique_scene_name, (name) => {
    stop_if_running();
    project_doc_ops.scene.set_scene_props_value(id, { name });
  });

export function add_copy_of_actor(id: string) {
  stop_if_running();
  add_or_tell(copy_actor(id));
}

/** Whether a drawing of the user's own would be lost with an actor or a background. */
const is_drawn = ({ styles }: { styles: string[] }) =>
  styles.some((id) => open_document().theatre.styles[id]?.rotate_center_painter);

/** Removes an actor; one that is locked, used by blocks or holds the user's own work, only when the user is sure. */
export function remove_actor(id: string) {
  const actor = open_document().theatre.actors[id];
  if (!actor || is_refused(id)) return;
  project_doc_ops.user.set_user_state(CollElementType.Entity, app_store.get_state().theatre_state.current_entity);
  const { blocks, comments } = actor.block_data_json;
  const has_blocks = Object.keys(blocks).length > 0;
  const has_notes = Object.keys(comments).length > 0;
  const is_used = will_be_missed([id]);
  if (!actor.lock && !has_blocks && !has_notes && !is_used && !is_drawn(actor) && !local_variables_of([id]).length) {
    delete_now(id);
    return;
  }
  const name = truncate_name(actor.name, TITLE_NAME_LENGTH);
  ask_before_removal({
    intl_title: get_intl().formatMessage({ id: 'sprites/delete_title' }, { name }),
    disable_close_btn: true,
    tips: [has_blocks && 'sprites/delete_tips', is_used && 'sprites/delete/used'],
    remove: { text: 'sprites/delete/delete', data_report: '角色栏-确认删除角色' },
    keep: { text: 'sprites/delete/cancel', data_report: '角色栏-取消删除角色' },
    on_remove: () => delete_now(id),
  });
}

const is_refused = (id: string) => is_removal_refused([id], 'workspace/lock_remove_actor_warning');

/** A co-editor may have taken up the scripts while a question was open. */
function delete_now(id: string) {
  if (is_refused(id)) return;
  request_stop();
  remove_unless_in_use(CollElementType.Entity, id, () => is_refused(id) || delete_actor(id));
}

/** Removes all backgrounds of a scene, which keeps an empty one. */
export function remove_background(scene_id: string) {
  const reset = () => add_or_tell(reset_scene_background(scene_id));
  const remove = () => stop_then(() => remove_unless_in_use(CollElementType.Entity, scene_id, reset));
  const scene = open_document().theatre.scenes[scene_id];
  if (!scene) return;
  const is_used = scene.styles.some((id) => is_named_in_scripts('style', id));
  const { length: count } = scene.styles;
  ask_before_removal({
    intl_title: get_intl().formatMessage(
      { id: is_drawn(scene) && count === 1 ? 'sprites/delete_background_title' : 'sprites/delete_backgrounds_title' },
      { count },
    ),
    tips: [is_used && 'sprites/delete/used'],
    disable_close_btn: true,
    remove: { text: 'sprites/delete/delete' },
    keep: { text: 'sprites/delete/cancel' },
    on_remove: remove,
  });
}
