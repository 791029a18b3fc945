import './file_dialogs.css';
import { useLayoutEffect } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { action_set_restore_history_open_v3_dialog } from './restore_history_open_v3_dialog_state.ts';

/** Asks with which editor to open an old version from a work's history. */
export function RestoreHistoryOpenV3Component({ type }: { type: string }) {
  const state = useAppSelector((root) => root.restore_history_open_v3_dialog_state);
  const dispatch = useDispatch();
  const translate = useText();
  const text = (name: string) => translate(`restore_history_version/open_tv3_dialog/${name}`);
  useLayoutEffect(() => () => void dispatch(action_set_restore_history_open_v3_dialog({})), [dispatch]);
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const answer = (callback?: () => void) => () => {
    close();
    callback?.();
  };
  return (
    <DialogFrame title={text('title')} close_btn={false} on_escape={close} on_request_close={close}>
      <p>
        {text('update_text')}{' '}
        <span className="file-dialog-mark" title={text('tips')}>
          ?
        </span>
      </p>
      <p>{text('open_v3_text')}</p>
      <DialogActions
        back={{ label: text('cancel'), data_report: '还原历史版本预览-取消', on_click: close }}
        other={{
          label: text('open_with_tv3'),
          data_report: '还原历史版本预览-旧版本打开',
          on_click: answer(state.open_old_callback),
        }}
        action={{
          label: text('open_with_tv4'),
          data_report: '还原历史版本预览-直接打开',
          on_click: answer(state.open_callback),
        }}
      />
    </DialogFrame>
  );
}
