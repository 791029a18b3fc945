import { all, call, fork, put, race, take, takeEvery, takeLatest } from 'typed-redux-saga';
import { get_file_path, get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { app_events } from '#app/events/app_events.ts';
import { report_click } from '#app/reports/analytics.ts';
import { action_show_loader } from '#app/store/loader_state.ts';
import { LoadErrorCode } from '#document/load_error_code.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { reset_project_info } from '#document/project_info.ts';
import { check_tpx, is_tpx } from './check_tpx.ts';
import { LoadError, load_error_code } from './load_error.ts';
import { end_failed_load, give_up_load } from './load_failure.ts';
import { action_set_cancel_resource_state } from './load_progress_state.ts';
import { end_load } from './load_success.ts';
import { open_tpx } from './open_tpx.ts';
import { is_of_earlier_editor, prepare_tpx } from './prepare_tpx.ts';
import {
  action_load_tpx,
  action_load_tpx_by_file,
  action_load_tpx_by_path,
  action_load_tpx_json,
} from './project_load_actions.ts';
import { get_requested_origin } from './project_origin.ts';
import { running_load } from './running_load.ts';
import { ask_about_version } from './version_questions.ts';

const show_loader = () => action_show_loader({ is_show: true, type: 'loading_project' });

/** Every document is checked, and every question asked, while the project before it is still open. */
function* load_from_json({ payload }: ReturnType<typeof action_load_tpx_json>) {
  const origin = get_requested_origin(payload);
  yield* put(show_loader());
  try {
    const tpx = check_tpx(payload.tpx_json);
    const wanted = yield* ask_about_version(tpx, origin);
    if (wanted) yield* put(action_load_tpx({ tpx_json: tpx, origin: wanted }));
    else yield* give_up_load();
  } catch (error) {
    yield* end_failed_load(error, origin);
  }
}

function parse_tpx(text: string, code: LoadErrorCode): unknown {
  if (!text.trim()) throw new LoadError(LoadErrorCode.EMPTY_FILE);
  try {
    return JSON.parse(text);
  } catch (error) {
    throw new LoadError(code, error);
  }
}

function* load_from_text(read: () => string | Promise<string>, code: LoadErrorCode, file_path?: string) {
  yield* put(show_loader());
  try {
    const text = yield* call(async () => {
      try {
        return await read();
      } catch (error) {
        throw new LoadError(LoadErrorCode.READ_FILE_FAILED, error);
      }
    });
    const tpx_json = parse_tpx(text, code);
    if (is_tpx(tpx_json) && is_of_earlier_editor(tpx_json.version)) report_click('tpx兼容-本地打开tpx');
    yield* put(action_load_tpx_json({ tpx_json, origin: { file_path } }));
  } catch (error) {
    yield* end_failed_load(error);
  }
}

const load_by_file = ({ payload: { file, is_drag } }: ReturnType<typeof action_load_tpx_by_file>) =>
  load_from_text(
    () => file.text(),
    is_drag ? LoadErrorCode.DRAG_TPX_ERROR : LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR,
    get_file_path(file),
  );

const load_by_path = ({ payload: { path } }: ReturnType<typeof action_load_tpx_by_path>) =>
  load_from_text(() => get_fs_helper()?.read_file(path) ?? '', LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR, path);

function* load_tpx({ payload }: ReturnType<typeof action_load_tpx>) {
  const { tpx_json, origin = {}, is_from_scratch } = payload;
  try {
    const { tpx, notices } = origin.is_shared
      ? { tpx: tpx_json as ProjectDocument, notices: [] }
      : prepare_tpx(tpx_json);
    // Only one that can be opened takes over from another that is still being built.
    running_load.cancel();
    const replace = function* () {
      try {
        const { is_cancelled } = yield* race({
          is_open: call(open_tpx, tpx, origin),
          is_cancelled: take(action_set_cancel_resource_state.match),
        });
        if (is_cancelled) throw new LoadError(LoadErrorCode.USER_CANCEL_ERROR);
      } catch (error) {
        running_load.end();
        reset_project_info();
        app_events.emit('load_tpx_error', load_error_code(error));
        yield* end_failed_load(error, origin);
        return;
      }
      running_load.end();
      yield* end_load(origin, notices);
      if (is_from_scratch) report_click('Scratch文件-导入成功');
    };
    running_load.replace_by(yield* fork(replace));
  } catch (error) {
    yield* end_failed_load(error, origin);
  }
}

/** Opens projects, wherever they come from. */
export function* project_load_sagas() {
  yield* all([
    takeLatest(action_load_tpx_json.match, load_from_json),
    takeLatest(action_load_tpx_by_file.match, load_by_file),
    takeLatest(action_load_tpx_by_path.match, load_by_path),
    takeEvery(action_load_tpx.match, load_tpx),
  ]);
}
