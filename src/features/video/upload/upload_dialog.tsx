import '#ui_kit/dialogs/confirm_dialog.css';
import { useEffect } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { cancel_video_upload } from './running_upload.ts';

/** The progress of an upload, or its failure. */
export function VideoUploadDialogComponent({ type }: { type: string }) {
  const setting = useAppSelector((state) => state.dialog_state.setting.video_upload_dialog_setting);
  const { upload_progress = 100, is_error = false } = setting ?? {};
  const dispatch = useDispatch();
  const text = useText();
  useEffect(() => () => void dispatch(set_dialog_props({ video_upload_dialog_setting: undefined })), [dispatch]);

  const close = () => dispatch(close_dialog({ dialog_type: type }));
  return (
    <DialogFrame
      class_name="confirm-dialog"
      title={text(is_error ? 'video_dialog/video_upload_error' : 'video_dialog/video_uploading')}
      close_btn
      on_cancel={cancel_video_upload}
      on_request_close={close}
    >
      <p>
        {is_error ? text('video_dialog/video_upload_error_notice') : <progress max={100} value={upload_progress} />}
      </p>
      <DialogActions
        back={{
          label: text(is_error ? 'video_dialog/cancel' : 'video_dialog/cancel_upload_file'),
          on_click: is_error ? close : cancel_video_upload,
        }}
      />
    </DialogFrame>
  );
}

declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    video_upload_dialog_setting?: { upload_progress: number; is_error?: boolean };
  }
}
