import { is_desktop_app, is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { hide_toast, show_toast } from '#app/store/toast_state.ts';
import { CollRole } from '#coll';
import { open_project_signal } from '#document/project_info.ts';
import { ESaveType } from '#document/save_request.ts';
import { stop_running } from '#editor/frame/stop_running.ts';
import { running_save, save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { export_save, get_remembered_file } from '#files/save/export_save.ts';
import { save_to_file_and_cloud } from '#files/save/save_to_file_and_cloud.ts';
import { has_unsaved_changes } from '#files/save/saved_mark.ts';
import { hide_timed_auto_save_snackbar } from '#files/save/timed_auto_save.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { uses_cloud } from '#files/save/uses_cloud.ts';

const by_button = {
  show_toast_on_success: true,
  entry: 'save_btn',
  save_type: ESaveType.NORMAL,
};

/** The project of which a click waits for the save under way. */
let waiting: AbortSignal | undefined;

/** After the save under way, of which the user has been told: whether something was changed meanwhile. */
async function has_more_to_save() {
  const project = open_project_signal();
  const save = running_save();
  // It is that of the project before this one.
  if (!save) return true;
  if (waiting === project) return false;
  waiting = project;
  const is_saved = await save;
  if (waiting === project) waiting = undefined;
  return is_saved !== undefined && !project.aborted && has_unsaved_changes();
}

/** Whoever saves needs no reminder any more. */
function begin_save() {
  hide_timed_auto_save_snackbar();
  stop_running();
}

let has_offered_cloud = false;

/** Whoever works on a file may want no account: one offer is enough, also when no place is chosen for a protected one. */
function wants_only_file() {
  if (is_desktop_offline_mode()) return true;
  if (uses_cloud() || !get_remembered_file()) return false;
  const was_offered = has_offered_cloud;
  has_offered_cloud = true;
  return was_offered;
}

/** The save button: to the cloud, on the desktop also over the file that the project came from. */
export async function save_project() {
  begin_save();
  if (wants_only_file()) await export_save(true);
  else if (!is_save_running() || (await has_more_to_save())) await save_to_file_and_cloud(by_button);
}

export function save_as_new_work() {
  begin_save();
  if (!is_save_running()) {
    const { entry, ...request } = by_button;
    void save_to_cloud({ ...request, is_save_as: true });
  }
}

/** The work of somebody else is not the collaborator's to take away. */
export const is_collaborator = () => {
  const { is_coll_work, role } = app_store.get_state().project_state;
  return is_coll_work && role === CollRole.Collaborator;
};

function refuse_collaborator() {
  if (is_collaborator()) app_store.dispatch(show_toast({ content: 'save_local/disabled_saving_file_local' }));
  return is_collaborator();
}

/** On the desktop over the file that the project came from, if it is still there. */
export async function save_to_computer() {
  if (!is_desktop_app()) return save_to_new_file();
  if (refuse_collaborator()) return;
  begin_save();
  await export_save(true);
}

export async function save_to_new_file() {
  if (refuse_collaborator()) return;
  const id = 'saving_file_local';
  app_store.dispatch(show_toast({ id, content: 'save_local/saving_file_local', timeout: 2000 }));
  begin_save();
  await export_save(false);
  app_store.dispatch(hide_toast(id));
}
