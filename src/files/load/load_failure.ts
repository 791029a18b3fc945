import { was_told } from '#app/http/told_errors.ts';
import { app_store } from '#app/store/app_store.ts';
import { LoadErrorCode } from '#document/load_error_code.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { ask } from './ask.ts';
import { FetchErrorCode, load_error_code } from './load_error.ts';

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

/** What a notice says of them while the open project stays. */
const refusals: typeof reasons = {
  [FetchErrorCode.API_FETCH_URLS_BY_ID_PERMISSION_ERROR]: 'open_project_error/no_permission',
  [FetchErrorCode.API_FETCH_URL_BY_CODE]: 'open_project_error/no_permission',
};

export const has_open_project = () => project_doc_adapter.getDoc() !== null;

/** Says why a project or a package did not open. */
export async function tell_load_error(error: unknown, origin: ProjectOrigin = {}) {
  const code = load_error_code(error);
  const toast = toasts[code];
  if (toast) show_error_toast(toast);
  else if (code === LoadErrorCode.QUIB_FILE_ERROR) {
    const [title, content] = ['files/upload/quibfile_error_title', 'files/upload/quibfile_error_content'];
    app_store.dispatch(show_snackbar({ title, content, type: 'common' }));
  } else if (code === LoadErrorCode.TPX_VERSION_TOO_LOW) {
    await ask({
      title: 'tpx_dialog/version_too_low_header',
      tip: 'tpx_dialog/version_too_low_tip',
      right: ['tpx_dialog/ok', true],
    });
  } else if (!has_open_project()) {
    const tip = reasons[code] ?? 'open_project_error/open_default_dialog';
    await ask({ tip, right: ['open_project_error/confirm', true] });
  } else if (!was_told((error as Error).cause)) {
    const is_bad_file = code === LoadErrorCode.SYSTEM_THEATRE_ERROR && !origin.info;
    show_error_toast(
      refusals[code] ?? (is_bad_file ? 'upload_error/source_error' : 'open_project_error/operation_error'),
    );
  }
}
