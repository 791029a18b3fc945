import './common_input_dialog.css';
import { useLayoutEffect, useState } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import { to_usual_width } from '#app/utils/texts.ts';
import type { IntlInputProps } from '../inputs/intl_input.tsx';
import { DialogActions, DialogFrame, IntlInput } from '../ui_kit_index.ts';
import { useText } from '../use_text.ts';

type CommonInputDialogSetting = {
  /** Message ids; the fields beginning with "intl_" are finished texts instead. */
  title?: string;
  intl_title?: string;
  label?: string;
  default_value?: string;
  /** Laid over the input's own settings. */
  input_props?: IntlInputProps;
  /** Message id of what is wrong with the text, or nothing. */
  validator?: (text: string) => string | undefined;
  /** The callbacks close the dialog. */
  btn_left?: { text: string; callback: () => void };
  btn_right?: { text: string; callback: (value: string) => void };
  bottom_tips?: string;
  intl_bottom_tips?: string;
};

/** Asks for a name, as `common_input_dialog_setting` describes. */
export function CommonInputDialogComponent({ type }: { type: string }) {
  const setting = useAppSelector((state) => state.dialog_state.setting.common_input_dialog_setting) ?? {};
  const { default_value = '', validator, btn_left, btn_right } = setting;
  const dispatch = useDispatch();
  const text = useText();
  const [value, set_value] = useState(default_value);
  const [error, set_error] = useState<string>();
  useLayoutEffect(() => () => void dispatch(set_dialog_props({ common_input_dialog_setting: undefined })), [dispatch]);

  /** Tells whether it can be used. */
  function take(typed: string) {
    const name = typed === default_value ? typed : to_usual_width(typed);
    const error = name === default_value ? undefined : validator?.(name);
    set_value(name);
    set_error(error);
    return !error && name !== '';
  }
  const title = setting.intl_title ?? text(setting.title);
  const is_ready = !error && value !== '';
  // A co-editor may have taken the name since it was typed.
  const confirm = () => take(value) && btn_right?.callback(value);
  return (
    <DialogFrame
      class_name="common-input-dialog"
      title={title}
      close_btn={false}
      on_escape={btn_left?.callback}
      on_request_close={() => dispatch(close_dialog({ dialog_type: type }))}
    >
      {setting.label && <span className="common-input-dialog-label">{text(setting.label)}</span>}
      <IntlInput
        value={value}
        autofocus
        aria-label={text(setting.label) || title}
        width="100%"
        is_error={Boolean(error)}
        on_change={(event) => take(event.currentTarget.value)}
        on_blur={(event) => take(event.currentTarget.value)}
        on_enter_down={confirm}
        {...setting.input_props}
      />
      <span className="common-input-dialog-error" role="alert">
        {text(error)}
      </span>
      <DialogActions
        back={{ label: text(btn_left?.text), on_click: btn_left?.callback }}
        action={{ label: text(btn_right?.text), disable: !is_ready, on_click: confirm }}
      />
      <small>{setting.intl_bottom_tips ?? text(setting.bottom_tips)}</small>
    </DialogFrame>
  );
}

declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    common_input_dialog_setting?: CommonInputDialogSetting;
  }
}
