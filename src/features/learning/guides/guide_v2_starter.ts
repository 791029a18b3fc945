/** A guide's life outside its steps: opening its project, and the reminder to save after the run. */
import { get_client_config } from '#app/config/client_config.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { open_project } from '#files/load/open_project.ts';
import { set_tutorial_state } from '../tutorial_state.ts';
import { report_guide, set_current_guide_id } from './current_guide.ts';
import { guide_v2_projects } from './guide_projects.ts';

const GUIDE_SAVE_TIP_DELAY = 15_000;

let save_tip_timer: ReturnType<typeof setTimeout> | undefined;

export const guide_url = (path: string) => get_client_config().tv_path + path;

/** False for an unknown id. A load that fails says so itself, and opens a new project. */
export async function start_guide_v2(guide_id: string) {
  const guide_v2 = guide_v2_projects.get(guide_id);
  if (!guide_v2) return false;
  if (await open_project({ url: guide_url(guide_v2.tpx_url) })) {
    set_current_guide_id(guide_id);
    app_store.dispatch(set_tutorial_state({ guide_v2 }));
    app_events.once('load_tpx_success', leave_guide);
  }
  return true;
}

/** The program runs: the editor is the user's now. */
export function finish_guide() {
  app_store.dispatch(set_tutorial_state({ guide_v2: undefined }));
  const remind = () => app_store.dispatch(set_tutorial_state({ show_save_tip: true }));
  save_tip_timer = setTimeout(remind, GUIDE_SAVE_TIP_DELAY);
  app_events.once('save_success', follow_save);
  app_events.once('sign_in_success', report_sign_in);
}

function follow_save(entry?: string) {
  report_guide('成功保存');
  clearTimeout(save_tip_timer);
  const show_save_success_tip = entry === 'save_btn' || undefined;
  app_store.dispatch(set_tutorial_state({ show_save_tip: undefined, show_save_success_tip }));
}

const report_sign_in = () => report_guide('成功登陆');

/** Another project has opened. */
function leave_guide() {
  clearTimeout(save_tip_timer);
  set_current_guide_id(undefined);
  app_events.off('save_success', follow_save);
  app_events.off('sign_in_success', report_sign_in);
  app_store.dispatch(set_tutorial_state({ guide_v2: undefined }));
}
