import { get_intl } from '#app/i18n/intl.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { default_screen_style_image } from '#assets/resources/default_resource_images.ts';
import { get_style_data_url } from '#assets/resources/style_url_registry.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { add_or_tell } from '#document/entities/add_or_tell.ts';
import { unique_screen_name } from '#document/entities/entity_names.ts';
import { local_variables_of } from '#document/entities/local_variables.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import {
  add_scene_with_background,
  capture_scene_thumbnail,
  copy_scene,
  delete_scene,
  go_to_scene,
} from '#document/entities/scenes.ts';
import { is_removal_refused } from '#document/entities/workspace_lock.ts';
import { rename } from '#document/naming/take_name.ts';
import { one_at_a_time } from '#document/one_at_a_time.ts';
import { open_document } from '#document/open_document.ts';
import { open_project_signal } from '#document/project_info.ts';
import { will_be_missed } from '#document/references/block_data_references.ts';
import { remove_unless_in_use } from '#document/remove_unless_in_use.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { is_running, stop_if_running, switch_running_group } from '#runtime/control/run_control.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { ask_before_removal } from '#ui_kit/dialogs/ask_before_removal.ts';

const text = (id: string, values?: Record<string, string>) => get_intl().formatMessage({ id }, values);

/** Keeps an image of the scene on the stage as it is being edited. */
export async function update_thumbnail(scene_id: string) {
  if (!is_running()) await capture_scene_thumbnail(scene_id).catch((error) => console.error(error));
}

/** Shows a scene. An image is kept of the one being left. */
export function select_scene(scene_id: string) {
  const { current_scene } = app_store.get_state().theatre_state;
  // A running program may have gone on to another scene than the editor.
  const is_on_stage = editor_parts.stage.get_current_scene_id() === scene_id;
  if (scene_id === current_scene && is_on_stage) return;
  project_doc_ops.user.set_user_state(CollElementType.Scene, scene_id);
  void update_thumbnail(current_scene);
  const is_project_running = app_store.get_state().run_state.run_state === RunType.global;
  if (is_project_running && !is_on_stage) switch_running_group(scene_id);
  go_to_scene(scene_id);
}

export const add_scene = one_at_a_time(async () => {
  stop_if_running();
  const project = open_project_signal();
  await update_thumbnail(app_store.get_state().theatre_state.current_scene);
  if (project.aborted) return;
  const texts = [text('default_tpx/screen_style_name'), text('default_tpx/background_name')] as const;
  await add_or_tell(add_scene_with_background(default_screen_style_image, ...texts));
});

export const add_copy_of_scene = (scene_id: string) => add_or_tell(copy_scene(scene_id));

function is_empty(scene_id: string) {
  const { blocks, comments } = project_doc_adapter.getWorkspaceDataJsonById(scene_id) ?? {};
  return (
    !get_scene_actor_ids(scene_id).length &&
    !Object.keys({ ...blocks, ...comments }).length &&
    !local_variables_of([scene_id]).length &&
    !open_document().theatre.scenes[scene_id]?.styles.some(
      (id) => get_style_data_url(id) !== default_screen_style_image,
    )
  );
}

/** Removes a scene; asks first when something would go with it. */
export function remove_scene(scene_id: string) {
  // Anew each time: a co-editor may take up scripts while a question is open.
  const is_refused = () => is_removal_refused([scene_id, ...get_scene_actor_ids(scene_id)]);
  if (is_refused()) return;
  const remove = () => {
    if (is_refused()) return;
    stop_if_running();
    const index = () => open_document().theatre.scenes_order.indexOf(scene_id);
    remove_unless_in_use(CollElementType.Scene, scene_id, () => is_refused() || delete_scene(scene_id, index()));
  };
  const holds_something = !is_empty(scene_id);
  const is_used = will_be_missed([scene_id, ...get_scene_actor_ids(scene_id)]);
  if (!holds_something && !is_used) {
    remove();
    return;
  }
  const name = app_store.get_state().theatre_state.scenes[scene_id]?.screen_name ?? '';
  ask_before_removal({
    intl_title: text('screen_panel/delete_scene_dialog_title', { name: shorten(name) }),
    tips: [holds_something && 'screen_panel/delete_scene_tip', is_used && 'sprites/delete/used'],
    disable_close_btn: true,
    keep: { text: 'screen_panel/cancel', data_report: '屏幕-取消删除' },
    remove: { text: 'screen_panel/delete', data_report: '屏幕-确认删除' },
    on_remove: remove,
  });
}

const SHOWN_LENGTH = 10;

function shorten(name: string) {
  const chars = [...name];
  return chars.length > SHOWN_LENGTH ? `${chars.slice(0, SHOWN_LENGTH).join('')}...` : name;
}

export function rename_scene(scene_id: string, typed: string) {
  const scene = open_document().theatre.scenes[scene_id];
  if (!scene) return;
  report_click('屏幕-双击改名');
  rename({ name: scene.screen_name }, typed, unique_screen_name, (screen_name) => {
    stop_if_running();
    project_doc_ops.scene.set_scene_props_value(scene_id, { screen_name });
  });
}

export function move_scene(from: number, to: number) {
  report_click('屏幕-调整顺序');
  stop_if_running();
  project_doc_ops.scene.move_scene(from, to);
}
