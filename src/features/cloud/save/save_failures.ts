import { isAxiosError, isCancel } from 'axios';
import { is_signed_out } from '#app/ask_to_sign_in.ts';
import { was_told } from '#app/http/told_errors.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { CANCEL_MESSAGE } from '#assets/resources/cdn_upload_constants.ts';
import type { SaveRequest } from '#document/save_request.ts';
import { tell } from '#files/save/failure_notices.ts';
import { action_send_save_request } from '#files/save/save_actions.ts';
import { has_unsaved_changes } from '#files/save/saved_mark.ts';
import { hide_timed_auto_save_snackbar, show_timed_auto_save_snackbar } from '#files/save/timed_auto_save.ts';
import { is_at_work } from '#runtime/control/run_control.ts';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';

const toast = (content: string, type?: string) => () => tell({ content, type });
/** The clock may come in the middle of a game, and then opens none. */
const dialog = (tip: string) => (is_over_game?: boolean) => {
  if (is_over_game) tell({ content: tip, type: 'error' });
  else show_confirm({ tip, btn_right: { text: 'save_fail/confirm', callback: close_confirm } });
};

/** It is somebody else's work, perhaps since another user has signed in. A co-edited one is not to be copied. */
function offer_save_as(is_over_game?: boolean) {
  if (is_over_game || app_store.get_state().project_state.is_coll_work)
    return dialog('save_fail/no_permission')(is_over_game);
  show_confirm({
    tip: 'save_fail/no_permission',
    btn_left: { text: 'save_fail/cancel', is_cancel: true, callback: close_confirm },
    btn_right: {
      text: 'header/save_as',
      callback() {
        close_confirm();
        app_store.dispatch(action_send_save_request({ is_save_as: true, show_toast_on_success: true }));
      },
    },
  });
}

/** A file of this computer may hold the work already. */
function tell_unsaved() {
  if (has_unsaved_changes()) tell({ content: 'save_fail/signed_out', timeout: 8000 });
}

/** The failures that have a meaning of their own, with what the user sees of each. */
const NOTICES = {
  VIDEO_CONVERTING: toast('wechat_video_save/converting', 'error'),
  PERMISSION_DENY: offer_save_as,
  WORK_ABNORMAL_ERROR: dialog('save_fail/work_abnormal'),
  OPERATION_ABNORMAL_ERROR: dialog('save_fail/operation_abnormal'),
  /** By its author, while somebody else edits it. */
  WORK_DELETED: toast('open_project_error/work_delete_error', 'error'),
  CLOUD_VAR_CHECK: toast('cloud_variable/invalid_save', 'error'),
  SYNC_CLOUD_VARIABLE_LIMIT_ERROR: toast('cloud_variable/invalid_sync', 'error'),
  SYNC_CLOUD_VARIABLE_ERROR: toast('cloud_variable/sync_cloud_variable_error'),
  USER_CANCEL: () => {},
  /** The user would not sign in. */
  SIGNED_OUT: tell_unsaved,
};
type Reason = keyof typeof NOTICES;

export class SaveFailure extends Error {
  readonly reason: Reason;

  constructor(reason: Reason) {
    super(reason);
    this.reason = reason;
  }
}

/** The `error_code` with which the work service refuses a version of a shared work that is in the recycle bin. */
export const WORK_DELETED = '40204007';

/** By the `error_code` with which the work service refuses a name or a work. */
const REFUSALS: Record<string, Reason | undefined> = {
  [WORK_DELETED]: 'WORK_DELETED',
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
function failure_reason(error: unknown) {
  if (error instanceof SaveFailure) return error.reason;
  if (is_signed_out(error) && was_told(error)) return 'SIGNED_OUT';
  if (isCancel(error)) return 'USER_CANCEL';
  if (isAxiosError(error)) return REFUSALS[error.response?.data?.error_code];
  return error instanceof Error && error.message === CANCEL_MESSAGE ? 'USER_CANCEL' : undefined;
}

const warning = { size: 20, id: '#iconalert_warningx' };

/** Of a file that was written as well, the same notice tells. */
export function tell_save_failure(error: unknown, { is_timed_task, is_save_as, written_file }: SaveRequest) {
  const reason = failure_reason(error);
  if (written_file !== undefined) {
    const notice = { content: 'project/client/failed_save_cloud_and_save', type: 'custom', vxicon_props: warning };
    tell({ ...notice, content_value: { location: written_file } });
  }
  if (reason) return void NOTICES[reason](is_timed_task && is_at_work());
  if (is_timed_task) {
    // The service asks another editor for a version of a shared work, or makes one itself.
    if (!app_store.get_state().project_state.is_coll_work) {
      if (is_signed_out(error)) tell_unsaved();
      else show_timed_auto_save_snackbar('save_snackbar/timed_auto_save_fail');
    }
  } else if (written_file === undefined) {
    app_store.dispatch(set_dialog_props({ save_fail_dialog_setting: { is_save_as } }));
    app_store.dispatch(show_dialog({ dialog_type: 'save_fail' }));
  }
  report_runtime_log('SAVING_ERROR', error);
}

export function tell_save_success({ show_toast_on_success, written_file }: SaveRequest) {
  hide_timed_auto_save_snackbar();
  // The clock may have saved what the user could not. A copy is still to be made.
  if (!app_store.get_state().dialog_state.setting.save_fail_dialog_setting?.is_save_as)
    app_store.dispatch(close_dialog({ dialog_type: 'save_fail' }));
  if (written_file !== undefined) {
    const content_value = { location: written_file };
    app_store.dispatch(
      show_toast({ content: 'project/client/success_save_cloud_and_save', content_value, type: 'success' }),
    );
  } else if (show_toast_on_success)
    app_store.dispatch(show_toast({ content: 'project/save_success', type: 'success' }));
}
