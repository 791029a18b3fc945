import '#ui_kit/dialogs/confirm_dialog.css';
import { useDispatch } from 'react-redux';
import { report_click } from '#app/reports/analytics.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { convert_pending_video } from './video_converter.ts';

/** Asks whether the clip that was just added is to be converted for phones. */
export function VideoConvertWechatDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const answer = (confirm: boolean) => {
    if (!confirm) report_click('视频-取消转换视频');
    void convert_pending_video(confirm);
    close();
  };
  return (
    <DialogFrame
      class_name="confirm-dialog"
      title={text('video_wechat/title')}
      close_btn
      is_editor_clear
      on_cancel={() => answer(false)}
      on_request_close={close}
    >
      <p>
        {text('video_wechat/subtitle_1')}
        <br />
        {text('video_wechat/subtitle_2')}
      </p>
      <DialogActions
        back={{ label: text('video_wechat/cancel'), on_click: () => answer(false) }}
        action={{ label: text('video_wechat/convert'), data_report: '视频-视频转换', on_click: () => answer(true) }}
      />
    </DialogFrame>
  );
}
