import { app_store } from '#app/store/app_store.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { after_unsaved_question } from '../save/after_unsaved_question.ts';
import { is_save_running } from '../save/unsaved_question.ts';
import { action_load_tpx_by_file } from './project_load_actions.ts';

/** Lets the user choose a project of this computer. `on_chosen` runs before it is opened. */
export function choose_project_file(on_chosen: () => void) {
  function open([file]: File[]) {
    if (!file) return;
    if (/\.tpx4?$/i.test(file.name)) {
      on_chosen();
      after_unsaved_question(() => app_store.dispatch(action_load_tpx_by_file({ file })));
    } else show_error_toast('tpx_type_error');
  }
  if (!is_save_running()) choose_files('.tpx, .tpx4', open, false);
}
