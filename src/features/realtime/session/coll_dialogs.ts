/** What the user is told and asked when the collaboration ends or fails. */

import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { settles } from '#app/store/when.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { action_load_tpx_json } from '#files/load/project_load_actions.ts';
import { export_save } from '#files/save/export_save.ts';
import type { ConfirmDialogSetting } from '#ui_kit/dialogs/confirm_dialog.tsx';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { ZuiDialog } from '#ui_kit/dialogs/zui_dialog.tsx';

const text = (id: string) =>
  get_intl().formatMessage({ id }, { project_name: app_store.get_state().project_state.work_name });

export const open_new_project = () =>
  app_store.dispatch(action_load_tpx_json({ tpx_json: get_new_project_tpx(), origin: { keeps_drafts: true } }));

/** A button of the confirm dialog that closes it first. */
export const answer = (text: string, then: () => unknown = () => {}) => ({
  text,
  callback() {
    close_confirm();
    then();
  },
});

/** `tip` is a message id, and may name the project. */
export function confirm({ tip = '', ...setting }: ConfirmDialogSetting) {
  show_confirm({ ...setting, tip: text(tip), disable_intl: true });
}

/** This user has opened the work somewhere else. */
export const disconnectConfirm = (rejoin: () => void, leave: () => void) =>
  confirm({
    title: 'coll/join_coll_again',
    tip: 'coll/coll_disconnect/join_again',
    btn_left: answer('coll/cancel', leave),
    btn_right: answer('coll/join', rejoin),
    close_btn_cb: leave,
  });

export const eliminatedConfirm = (tip: string) =>
  confirm({
    tip,
    btn_mid: { ...answer('coll/ok', open_new_project), type: 'primary' },
    close_btn_cb: open_new_project,
  });

/**
 * Resolves with true when the user wants to see it. Another question may take its place, as when they are about to close
 * the window: then with false, when that is answered.
 */
export async function tell_restored_version() {
  let is_wanted = false;
  const open = () => {
    is_wanted = true;
  };
  confirm({
    title: 'restore_history_version/confirm_dialog/title',
    tip: 'restore_history_version/confirm_dialog/tip',
    disable_close_btn: true,
    btn_mid: { ...answer('restore_history_version/confirm_dialog/btn_text', open), type: 'primary' },
  });
  // The answer may lead to the next question, or to another project.
  await settles(() => !app_store.get_state().dialog_state.display.confirm);
  return is_wanted;
}

let asked: Promise<void> | undefined;

/** While the user is asked about a copy of their changes, nothing may take the place of the document that has them. */
export const local_save_is_settled = () => asked;

/**
 * Resolves when the user has saved the open project to a file, or has let it go: one question, however many wait for the
 * answer. `reason` is a message id.
 */
export function offer_local_save(reason = 'coll/unsent_changes/tip') {
  asked ??= new Promise<void>((go_on) => {
    const close = ZuiDialog.warning({
      title: text('coll/unsent_changes/title'),
      content: text(reason),
      cancelText: text('coll/unsent_changes/discard'),
      okText: text('header/save_to_local'),
      okType: 'primary',
      onCancel: end,
      onOk: async () => {
        if (!(await export_save(false))) return;
        // The next save, of the document without these changes, would write over their only copy.
        get_fs_helper()?.clear_path();
        end();
      },
    });
    function end() {
      close();
      asked = undefined;
      go_on();
    }
  });
  return asked;
}

/** `other` is the way on without the collaboration. */
export function warn_of_failure(content: string, reconnect: () => void, other: [text: string, then?: () => void]) {
  const choose = (then?: () => void) => () => {
    close();
    then?.();
  };
  const close = ZuiDialog.warning({
    title: text('coll/socket_error'),
    content: text(content),
    okText: text('coll/socket_reconnect'),
    okType: 'primary',
    cancelText: text(other[0]),
    onOk: choose(reconnect),
    onCancel: choose(other[1]),
  });
}
