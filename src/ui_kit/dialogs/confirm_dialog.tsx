import './confirm_dialog.css';
import { type ComponentType, useLayoutEffect } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import { DialogActions, DialogFrame, Icon } from '../ui_kit_index.ts';
import { useText } from '../use_text.ts';
import type { DialogAction } from './dialog_actions.tsx';

type ConfirmButton = {
  /** Message id. */
  text: string;
  /** Does what was asked, and closes the dialog. */
  callback: () => void;
  /** It leaves everything as it is: Escape gives this answer too. */
  is_cancel?: boolean;
  type?: string;
  data_report?: string;
};

export type ConfirmDialogSetting = {
  /** Message id of the heading; `intl_title` is a finished text instead. */
  title?: string;
  intl_title?: string;
  /** Message ids, or finished texts with `disable_intl`. */
  tip?: string;
  tip_center?: string;
  disable_intl?: boolean;
  type?: 'success';
  child_component?: ComponentType;
  btn_left?: ConfirmButton;
  btn_mid?: ConfirmButton;
  btn_right?: ConfirmButton;
  /** What the Enter key answers, if not the right button or the only one. */
  on_enter?: () => void;
  disable_close_btn?: boolean;
  /** Runs when the dialog is closed without an answer. */
  close_btn_cb?: () => void;
};

/** The usual question, asked by `show_confirm`. The next one takes its place. */
export function ConfirmDialog() {
  const setting = useAppSelector((state) => state.dialog_state.setting.confirm_dialog_setting);
  const are_texts_finished = useAppSelector((state) => state.dialog_state.disable_intl);
  const dispatch = useDispatch();
  const text = useText();

  // At once, or it would take away the next question.
  useLayoutEffect(() => () => void dispatch(set_dialog_props({ confirm_dialog_setting: undefined })), [dispatch]);

  if (!setting) return null;
  const own_text = (given?: string) => (setting.disable_intl || are_texts_finished ? given : text(given));
  const { btn_left, btn_mid, btn_right } = setting;
  const buttons = [btn_left, btn_mid, btn_right].filter((button) => button !== undefined);
  const main = btn_right ?? (buttons.length === 1 ? buttons[0] : undefined);
  const action = (button?: ConfirmButton): DialogAction | undefined =>
    button && {
      label: are_texts_finished ? button.text : text(button.text),
      type: button.type,
      data_report: button.data_report,
      on_click: button.callback,
    };
  return (
    <DialogFrame
      class_name="confirm-dialog"
      title={text(setting.title) || (setting.intl_title ?? text('confirm_dialog/hint'))}
      close_btn={!setting.disable_close_btn}
      is_editor_clear
      on_cancel={setting.close_btn_cb}
      on_enter={setting.on_enter ?? main?.callback}
      on_escape={buttons.find(({ is_cancel }) => is_cancel)?.callback}
      on_request_close={() => setting.disable_close_btn || dispatch(close_dialog({ dialog_type: 'confirm' }))}
    >
      {setting.child_component && <setting.child_component />}
      {setting.type === 'success' && <Icon id="#iconchenggong" size={80} margin="0 auto 20px" />}
      {setting.tip && <p>{own_text(setting.tip)}</p>}
      {setting.tip_center && <p className="centred">{own_text(setting.tip_center)}</p>}
      <DialogActions back={action(btn_left)} other={action(btn_mid)} action={action(btn_right)} />
    </DialogFrame>
  );
}

declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    confirm_dialog_setting?: ConfirmDialogSetting;
  }
}
