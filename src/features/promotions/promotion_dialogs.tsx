import './promotion_dialogs.css';
import { useDispatch } from 'react-redux';
import { get_client_config } from '#app/config/client_config.ts';
import { report_click } from '#app/reports/analytics.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import mascot from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import chat from './chat.svg';
import phone from './phone.svg';

const CLOSE_BUTTON = { icon_id: '#iconicon_close' };

/** Advertises the maker's app for phones. */
export function OrlinPromotionDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  return (
    <DialogFrame
      class_name="promotion-dialog"
      close_btn={CLOSE_BUTTON}
      on_cancel={() => report_click('维莫拉Orlin弹窗-关闭')}
      on_request_close={() => dispatch(close_dialog({ dialog_type: type }))}
    >
      <button
        type="button"
        className="promotion"
        data-report-click="维莫拉Orlin弹窗-点击图片"
        onClick={() => open_url(get_client_config().orlin)}
      >
        <img src={mascot} alt="" />
        <img src={phone} alt="" />
        <strong>{text('header/orlin')}</strong>
      </button>
    </DialogFrame>
  );
}

/** Advertises the users' chat group. Nothing in the editor opens it. */
export function QqGroupPromotionDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  return (
    <DialogFrame
      class_name="promotion-dialog"
      close_btn={CLOSE_BUTTON}
      on_request_close={() => dispatch(close_dialog({ dialog_type: type }))}
    >
      <div className="promotion">
        <img src={mascot} alt="" />
        <img src={chat} alt="" />
      </div>
    </DialogFrame>
  );
}
