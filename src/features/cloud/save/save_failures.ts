import { isAxiosError } from 'axios';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { CANCEL_MESSAGE } from '#assets/resources/upload_cancel_registry.ts';
import { get_remembered_file } from '#files/save/export_save.ts';
import type { SaveRequest } from '#files/save/save_actions.ts';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';

const toast = (content: string, type?: string) => () => app_store.dispatch(show_toast({ content, type }));

const dialog = (tip: string) => () => {
  show_confirm({ tip, btn_right: { text: 'save_fail/confirm', callback: close_confirm } });
};

/** The failures that have a meaning of their own, with what the user sees of each. */
const NOTICES = {
  VIDEO_CONVERTING: toast('wechat_video_save/converting', 'error'),
  PERMISSION_DENY: dialog('save_fail/no_permission'),
  WORK_ABNORMAL_ERROR: dialog('save_fail/work_abnormal'),
  OPERATION_ABNORMAL_ERROR: dialog('save_fail/operation_abnormal'),
  CLOUD_VAR_CHECK: toast('cloud_variable/invalid_save', 'error'),
  SYNC_CLOUD_VARIABLE_LIMIT_ERROR: toast('cloud_variable/invalid_sync', 'error'),
  SYNC_CLOUD_VARIABLE_ERROR: toast('cloud_variable/sync_cloud_variable_error'),
  USER_CANCEL: () => {},
  /** The session has ended meanwhile, and the sign-in dialog is open already. */
  SIGNED_OUT: () => {},
};
type Reason = keyof typeof NOTICES;

export class SaveFailure extends Error {
  readonly reason: Reason;

  constructor(reason: Reason) {
    super(reason);
    this.reason = reason;
  }
}

/** By the `error_code` with which the work service refuses a name or a work. */
const REFUSALS: Record<string, Reason | undefined> = {
  40100003: 'PERMISSION_DENY',
  40204003: 'PERMISSION_DENY',
  40204008: 'WORK_ABNORMAL_ERROR',
  40204009: 'WORK_ABNORMAL_ERROR',
  40204010: 'WORK_ABNORMAL_ERROR',
  40204011: 'WORK_ABNORMAL_ERROR',
  40204012: 'OPERATION_ABNORMAL_ERROR',
  40204014: 'OPERATION_ABNORMAL_ERROR',
};

/** Nothing for a failure without a meaning of its own. */
export function failure_reason(error: unknown) {
  if (error instanceof SaveFailure) return error.reason;
  if (isAxiosError(error) && error.response?.status === 401) return 'SIGNED_OUT';
  if (isAxiosError(error)) return REFUSALS[error.response?.data?.error_code];
  return error instanceof Error && error.message === CANCEL_MESSAGE ? 'USER_CANCEL' : undefined;
}

export function tell_save_failure(error: unknown, { is_timed_task, entry }: SaveRequest) {
  const reason = failure_reason(error);
  if (reason) return void NOTICES[reason]();
  // Whoever has written the project's file as well tells of both in one notice.
  const is_in_file = is_desktop_app() && entry && get_remembered_file();
  if (is_timed_task) {
    const content = 'save_snackbar/timed_auto_save_fail';
    app_store.dispatch(show_snackbar({ title: '', content, timeout: false, type: 'save' }));
  } else if (!is_in_file) app_store.dispatch(show_dialog({ dialog_type: 'save_fail' }));
  report_runtime_log('SAVING_ERROR', error);
}
