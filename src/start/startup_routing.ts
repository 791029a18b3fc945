import { get_ipc_renderer, is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_url_params } from '#app/url/url_params.ts';
import { push_url_state } from '#app/utils/navigation.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { publish } from '#features/publishing/publish.ts';
import {
  action_fetch_tpx_by_code,
  action_fetch_tpx_by_url,
  action_fetch_tpx_urls_by_id,
} from '#files/load/project_fetch_actions.ts';
import { action_load_tpx_json } from '#files/load/project_load_actions.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { open_project_file } from './desktop_files.ts';
import { take_startup_file } from './desktop_messages.ts';

const INVITE_CODE_LENGTH = 6;

/** Whoever cannot join hears why, and gets a new project. */
async function join_by_invite(text: string) {
  const invite_code = text.slice(0, INVITE_CODE_LENGTH);
  push_url_state(`?invite_code=${invite_code}`);
  const { join_coll_work_by_invite } = await import('#features/realtime/coll_work.ts');
  if (!(await join_coll_work_by_invite(invite_code))) open_new_project();
  return true;
}

async function open_course(course_id: string) {
  const { open_course_by_id } = await import('#features/learning/courses/course_flow.tsx');
  return open_course_by_id(course_id);
}

async function open_guide(guide_id: string) {
  const { start_guide_v2 } = await import('#features/learning/guides/guide_v2_starter.ts');
  return start_guide_v2(guide_id);
}

const open_new_project = () => app_store.dispatch(action_load_tpx_json({ tpx_json: get_new_project_tpx() }));

/** `open` tells whether it has opened a project. The editor is never left without one. */
async function follow_link(open: () => Promise<boolean>) {
  try {
    if (await open()) return;
  } catch (error) {
    console.error(error);
  }
  app_store.dispatch(show_snackbar({ title: '', content: 'open_project_error/open_default_dialog', type: 'common' }));
  open_new_project();
}

/** The new project that opens when the work cannot be loaded is not in the cloud: there is nothing to publish. */
function publish_linked_work() {
  if (app_store.get_state().project_state.work_id) publish(true);
}

/**
 * Opens the file that the program was started with, or what the page's URL asks for, else a new project. Ends when a load
 * has begun.
 */
export async function route_startup_project() {
  const file = take_startup_file();
  // With a project to lose, the desktop window asks before it closes.
  if (is_desktop_app()) app_events.once('load_tpx_success', () => get_ipc_renderer()?.send('change-will-quit'));
  const { invite_code, location_work_id, publish, code, pid, course_id, guide_id, tpx_url } = get_url_params();
  if (file) open_project_file(file);
  else if (invite_code) await follow_link(() => join_by_invite(invite_code));
  else if (location_work_id) {
    if (publish === 'true') {
      app_events.once('load_tpx_success', publish_linked_work);
      push_url_state(`#${location_work_id}`);
    }
    app_store.dispatch(action_fetch_tpx_urls_by_id({ id: location_work_id }));
  } else if (code && pid) app_store.dispatch(action_fetch_tpx_by_code({ code, pid }));
  else if (course_id) await follow_link(() => open_course(course_id));
  else if (guide_id) await follow_link(() => open_guide(guide_id));
  else if (tpx_url) app_store.dispatch(action_fetch_tpx_by_url({ url: tpx_url }));
  else open_new_project();
}
