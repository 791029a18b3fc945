/*
 * Shows a dialog with two ways on: publish now, or close and publish later. The close button and
 * the "later" action do the same thing.
 */
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { publish } from '#features/publishing/publish.ts';
import cheer from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** After the first save of a course's work: an invitation to publish it. */
export function TutorialSaveTipsComponent({ type: dialog_type }: { type: string }) {
  const text = useText();
  const close = () => app_store.dispatch(close_dialog({ dialog_type }));
  // The dialog is closed first, so it is not left standing while publishing goes on. The promise
  // from `publish` is not awaited, and its result is not used here.
  function close_and_publish() {
    close();
    void publish(true);
  }
  return (
    <DialogFrame image={<img src={cheer} alt="" />} title={text('tutorial/saved')} close_btn on_request_close={close}>
      <p>{text('tutorial/saved_tip')}</p>
      <DialogActions
        back={{ label: text('tutorial/publish_later'), on_click: close }}
        action={{ label: text('tutorial/publish'), on_click: close_and_publish }}
      />
    </DialogFrame>
  );
}
