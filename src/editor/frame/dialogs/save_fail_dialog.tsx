import '#ui_kit/dialogs/confirm_dialog.css';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { CollRole } from '#coll';
import type { SaveRequest } from '#document/save_request.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { export_save } from '#files/save/export_save.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Tells that the work could not be saved to the cloud, and what can be done. */
export function SaveFailDialog() {
  const is_author = useAppSelector((state) => state.project_state.role === CollRole.Author);
  const request = useAppSelector((state) => state.dialog_state.setting.save_fail_dialog_setting);
  const dispatch = useDispatch();
  const text = useText();
  const close = () => dispatch(close_dialog({ dialog_type: 'save_fail' }));
  const retry = () => {
    void save_to_cloud({ ...request, show_toast_on_success: true });
    close();
  };
  return (
    <DialogFrame
      class_name="confirm-dialog save-failure"
      title={text('save_fail_dialog/error')}
      close_btn
      is_editor_clear
      on_enter={retry}
      on_request_close={close}
    >
      {is_author ? (
        <p>
          {text('save_fail_dialog/tip')}{' '}
          <button type="button" className="dialog-link" onClick={() => void export_save()}>
            {text('save_fail_dialog/save_local_tip')}
          </button>
        </p>
      ) : (
        <p>{text('save_fail_dialog/cooperation_tip')}</p>
      )}
      <DialogActions
        back={{ label: text('save_fail/cancel'), on_click: close }}
        action={{ label: text('save_fail/retry'), on_click: retry }}
      />
    </DialogFrame>
  );
}

declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    /** What to try again: a copy must not become a version of its original. */
    save_fail_dialog_setting?: Pick<SaveRequest, 'is_save_as'>;
  }
}
