import './courses.css';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { publish } from '#features/publishing/publish.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import cheer from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';

/** After the first save of a course's work: an invitation to publish it. */
export function TutorialSaveTipsComponent({ type: dialog_type }: { type: string }) {
  const close = () => app_store.dispatch(close_dialog({ dialog_type }));
  function close_and_publish() {
    close();
    void publish(true);
  }
  return (
    <DialogFrame class_name="course-save-tips" close_btn on_request_close={close}>
      <img src={cheer} alt="" width={120} height={134} />
      <h2>作品保存成功</h2>
      <p>赶快发布作品让更多人看到吧！</p>
      <footer>
        <ZuiButton type="secondary" width={120} onClick={close}>
          暂不发布
        </ZuiButton>
        <ZuiButton width={120} onClick={close_and_publish}>
          去发布
        </ZuiButton>
      </footer>
    </DialogFrame>
  );
}
