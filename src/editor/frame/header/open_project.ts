import { app_store } from '#app/store/app_store.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { stop_running } from '#editor/frame/stop_running.ts';
import { action_load_tpx_by_file, action_load_tpx_json } from '#files/load/project_load_actions.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { is_save_running } from '#files/save/unsaved_changes.ts';
import { show_toast } from '#ui_kit/notices/toast_state.ts';

export function open_new_project() {
  stop_running();
  after_unsaved_question(() => app_store.dispatch(action_load_tpx_json({ tpx_json: get_new_project_tpx() })));
}

/** Lets the user choose a project of this computer. */
export function choose_project_file() {
  stop_running();
  if (is_save_running()) return;
  // A chooser of its own for each time: the same file can be chosen twice in a row.
  const chooser = Object.assign(document.createElement('input'), {
    type: 'file',
    name: 'local_project_file',
    accept: '.tpx, .tpx4',
  });
  chooser.addEventListener('change', () => chooser.files?.[0] && open_project_file(chooser.files[0]));
  chooser.click();
}

function open_project_file(file: File) {
  stop_running();
  if (/\.tpx4?$/i.test(file.name)) after_unsaved_question(() => app_store.dispatch(action_load_tpx_by_file({ file })));
  else app_store.dispatch(show_toast({ content: 'tpx_type_error', type: 'error' }));
}
