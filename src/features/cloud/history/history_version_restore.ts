import { with_user } from '#app/ask_to_sign_in.ts';
import { app_store } from '#app/store/app_store.ts';
import { DocBusinessType } from '#coll';
import { editor_parts } from '#document/editor_parts.ts';
import { get_project_info, get_work_source, open_project_signal } from '#document/project_info.ts';
import { open_project } from '#files/load/open_project.ts';
import { decode_share_code, fetch_project_json } from '#files/load/project_load_api.ts';
import { has_unsaved_changes, set_saved_mark } from '#files/save/saved_mark.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { action_show_restore_history_page } from '../restore_history_list_state.ts';
import { save_to_cloud } from '../save/save_to_cloud.ts';

/** On a slow line the user may go back to the project, or choose another version. */
const is_chosen = (code: string) => code === app_store.get_state().restore_history_list_state.code;

/** The work keeps its id and its name. Gives false when it stays as it is, as the user wants or knows. */
async function load_version(code: string) {
  const project = open_project_signal();
  // What was changed while the history opened is in no version yet. Of a shared work the service makes one.
  const is_in_no_version = !app_store.get_state().project_state.is_coll_work && has_unsaved_changes();
  if (is_in_no_version && !(await save_to_cloud())) return false;
  const project_url = await with_user(() => decode_share_code(code));
  if (!project_url) throw new Error('The version has no document.');
  const tpx_json = await fetch_project_json(project_url);
  project.throwIfAborted();
  if (!is_chosen(code)) return false;
  const open = get_project_info();
  const info = { ...open, project_url, url_index: open.urls.length };
  if (!(await open_project({ tpx_json, origin: { info, work_source: get_work_source() } })))
    throw new Error('The version did not load.');
  return true;
}

/** Loads an older version and saves it as the newest. After a failure the history page stays. */
export async function restore_history_version({ code }: { code: string }) {
  try {
    if (!(await load_version(code))) return;
  } catch (error) {
    console.error('The version could not be restored', (error as Error).message);
    if (is_chosen(code)) show_error_toast('restore_history_version/restore_failed');
    return;
  }
  app_store.dispatch(action_show_restore_history_page(false));
  if (app_store.get_state().project_state.is_coll_work)
    editor_parts.replace_shared_doc(DocBusinessType.RESTORE_HISTORY_VERSION);
  // After the turn in which a loaded project is marked as saved: this one is not, until the cloud has it.
  setTimeout(() => {
    set_saved_mark(undefined);
    void save_to_cloud();
  });
}
