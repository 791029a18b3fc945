import { put, select } from 'typed-redux-saga';
import { embed_api } from '#app/embed/embed_api.ts';
import { capture_exception } from '#app/reports/error_tracker.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import type { RootState } from '#app/store/app_store.ts';
import { action_show_loader } from '#app/store/loader_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { is_in_iframe } from '#app/url/url_params.ts';
import { LoadErrorCode } from '#document/load_error_code.ts';
import { next_saved_copy } from '#document/project_info.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { ask, type Question } from '../question.ts';
import { FetchErrorCode, load_error_code } from './load_error.ts';
import { action_fetch_tpx_by_url } from './project_fetch_actions.ts';
import { action_load_tpx_json } from './project_load_actions.ts';
import type { ProjectOrigin } from './project_origin.ts';
import { running_load } from './running_load.ts';

/** The notices that need no answer, as toasts. */
const toasts: Partial<Record<LoadErrorCode | FetchErrorCode, string>> = {
  [LoadErrorCode.TPX_TYPE_ERROR]: 'open_project_error/bad_project_type',
  [LoadErrorCode.UNKNOWN_MIGRATE_ERROR]: 'open_project_error/project_failed_on_migrate',
  [LoadErrorCode.INVALID_BLOCKS]: 'open_project_error/invalid_blocks',
  [LoadErrorCode.DRAG_TPX_ERROR]: 'upload_error/source_error',
  [LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR]: 'upload_error/source_error',
  [LoadErrorCode.READ_FILE_FAILED]: 'open_project_error/unreadable_file',
  [LoadErrorCode.EMPTY_FILE]: 'open_project_error/empty_file',
  [FetchErrorCode.API_FETCH_URLS_BY_WORK_NO_EXIST]: 'open_project_error/work_not_exist',
  [FetchErrorCode.API_FETCH_URLS_BY_WORK_DELETE]: 'open_project_error/work_delete_error',
  [FetchErrorCode.API_FETCH_URLS_BY_OPERATION_ERROR]: 'open_project_error/operation_error',
  [FetchErrorCode.NETWORK_ERROR]: 'open_project_error/bad_network_notice',
};

/** What a dialog says before the new project opens, by code; else that opening failed. */
const reasons: Partial<Record<LoadErrorCode | FetchErrorCode, string>> = {
  [FetchErrorCode.API_FETCH_URLS_BY_ID_PERMISSION_ERROR]: 'open_project_error/no_project_permission',
  [FetchErrorCode.API_FETCH_URL_BY_CODE]: 'open_project_error/no_project_permission',
};

const has_open_project = () => project_doc_adapter.getDoc() !== null;

export function* tell_load_error(code: LoadErrorCode | FetchErrorCode, origin: ProjectOrigin = {}) {
  const toast = toasts[code];
  if (toast) yield* put(show_toast({ content: toast, type: 'error' }));
  else if (code === LoadErrorCode.QUIB_FILE_ERROR) {
    const [title, content] = ['files/upload/quibfile_error_title', 'files/upload/quibfile_error_content'];
    yield* put(show_snackbar({ title, content, type: 'common' }));
  } else if (code === LoadErrorCode.TPX_VERSION_TOO_LOW) {
    yield* ask({
      title: 'tpx_dialog/version_too_low_header',
      tip: 'tpx_dialog/version_too_low_tip',
      right: ['tpx_dialog/ok', true],
    });
  } else if (has_open_project()) {
    const is_bad_file = code === LoadErrorCode.SYSTEM_THEATRE_ERROR && !origin.info;
    const content = is_bad_file ? 'upload_error/source_error' : 'open_project_error/operation_error';
    yield* put(show_toast({ content, type: 'error' }));
  } else {
    const tip = reasons[code] ?? 'open_project_error/open_default_dialog';
    yield* ask({ tip, right: ['open_project_error/confirm', true] });
  }
}

const about_saved_copy: Question<boolean> = {
  tip: 'open_project_error/open_next_dialog',
  left: ['open_project_error/cancel', false],
  right: ['open_project_error/confirm', true],
};

/** Goes on with the project that is open, or that another load is about to open; without one the user gets a new one. */
export function* give_up_load() {
  const { is_cancel } = yield* select((state: RootState) => state.load_progress_state);
  embed_api.load_end({ status: 'error' });
  if (running_load.is_on()) return;
  if (has_open_project()) yield* put(action_show_loader({ is_show: false, type: 'loading_project' }));
  else {
    const tpx_json = is_cancel || is_in_iframe() ? get_blank_project_tpx() : get_new_project_tpx();
    yield* put(action_load_tpx_json({ tpx_json }));
  }
}

/**
 * Says why a project did not open. Of a cloud work the saved copies are tried, the newest first: one when the user wants
 * it, then the others at once.
 */
export function* end_failed_load(error: unknown, origin: ProjectOrigin = {}) {
  const { is_cancel } = yield* select((state: RootState) => state.load_progress_state);
  if (!is_cancel) {
    const code = load_error_code(error);
    console.error(error);
    capture_exception({ key: 'LOAD_TPX_FAIL', error, err_code: code });
    report_runtime_log(code, error);
    const copy = code === LoadErrorCode.SYSTEM_THEATRE_ERROR && origin.info && next_saved_copy(origin.info);
    if (!copy) yield* tell_load_error(code, origin);
    else if (copy.url_index > 1 || (yield* ask(about_saved_copy))) {
      yield* put(action_fetch_tpx_by_url({ url: copy.project_url ?? '', origin: { ...origin, info: copy } }));
      return;
    }
  }
  yield* give_up_load();
}
