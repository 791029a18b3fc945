import { call, race, take } from 'typed-redux-saga';
import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_load_tpx_json, action_load_tpxp_jsons } from '#files/load/project_load_actions.ts';
import { show_toast } from '#ui_kit/notices/toast_state.ts';

export const is_project_path = (path: string) => /\.tpx4?$/.test(path);
export const is_package_path = (path: string) => /\.tpxp4?$/.test(path);

const next_load = () =>
  new Promise<boolean>((done) => {
    app_events.once('load_tpx_success', () => done(true));
    app_events.once('load_tpx_error', () => done(false));
  });

/** Saving writes to the remembered path, so a file's path is remembered only once that file is what the user sees. */
function* remember_path_once_loaded(path: string) {
  const { is_loaded } = yield* race({ is_loaded: call(next_load), other_load: take(action_load_tpx_json.match) });
  if (is_loaded) get_fs_helper()?.set_path(path);
}

/** The file's content; nothing when it cannot be read or is no JSON, which the user is told. */
function read_file(path: string, notice: string) {
  try {
    return get_fs_helper()?.get_file_json(path);
  } catch (error) {
    console.error(error);
    app_store.dispatch(show_toast({ content: notice, type: 'error' }));
  }
}

/** Tells whether the file is being loaded. */
export function open_project_file(path: string, notice = 'open_project_error/bad_project_type') {
  const tpx_json = read_file(path, notice);
  if (!tpx_json) return false;
  app_store.dispatch(action_load_tpx_json({ tpx_json }));
  app_store.run_flow(remember_path_once_loaded, path);
  return true;
}

/** Adds the package's actors and scenes to the open project, whose own path stays remembered. */
export function add_package_file(path: string) {
  const tpxp_json = read_file(path, 'open_project_error/bad_project_type');
  if (tpxp_json) app_store.dispatch(action_load_tpxp_jsons({ tpxp_jsons: [tpxp_json] }));
}
