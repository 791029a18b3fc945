import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { embed_api } from '#app/embed/embed_api.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_show_loader } from '#app/store/loader_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { has_code_and_pid, has_course_or_guide } from '#app/url/url_params.ts';
import { push_url_state } from '#app/utils/navigation.ts';
import { get_project_info } from '#document/project_info.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { hide_timed_auto_save_snackbar, init_timed_save } from '../save/timed_auto_save.ts';
import type { OpenNotice } from './prepare_tpx.ts';

function tell_open_notices(notices: OpenNotice[]) {
  for (const notice of notices) app_store.dispatch(show_toast({ content: `project_open_notice/${notice}` }));
}

/** Hands the opened project over to the user, and tells everybody. */
export function end_load(origin: ProjectOrigin, notices: OpenNotice[]) {
  const { project_id } = get_project_info();
  if (origin.file_path) get_fs_helper()?.set_path(origin.file_path);
  embed_api.load_end({ status: 'success' });
  app_store.dispatch(action_show_loader({ is_show: false, type: 'loading_project' }));
  hide_timed_auto_save_snackbar(true);
  // What the parts of the editor still put right at once belongs to the project as it was opened.
  setTimeout(() => init_timed_save(true));
  tell_open_notices(notices);
  app_events.emit('load_tpx_success');
  if (!has_course_or_guide() && !has_code_and_pid()) push_url_state(project_id ? `#${project_id}` : '');
}
