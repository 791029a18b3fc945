import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { publish } from '#features/publishing/publish.ts';
import cheer from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';

/** After the first save of a course's work: an invitation to publish it. */
export function TutorialSaveTipsComponent({ type: dialog_type }: { type: string }) {
  const close = () => app_store.dispatch(close_dialog({ dialog_type }));
  function close_and_publish() {
    close();
    void publish(true);
  }
  return (
    <DialogFrame image={<img src={cheer} alt="" />} title="作品保存成功" close_btn on_request_close={close}>
      <p>赶快发布作品让更多人看到吧！</p>
      <DialogActions
        back={{ label: '暂不发布', on_click: close }}
        action={{ label: '去发布', on_click: close_and_publish }}
      />
    </DialogFrame>
  );
}
