/*
 * Shows a card with the assistant's name, version and size above a download button, or a short
 * note where the assistant is built in. `has_downloads` makes that choice from the client
 * configuration. The button only starts the download, so the dialog stays open until the user
 * closes it.
 */
import './hardware_dialogs.css';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import computer from '../images/computer.svg';
import { download_hardware_assistant, has_downloads } from './downloads.ts';

/** Offers the installer of the hardware assistant. */
export function DownloadHardwareDialogComponent({ type: dialog_type }: { type: string }) {
  const text = useText();
  // The version and the size in the card are fixed text, not read from the installer, so they have
  // to be changed by hand along with it.
  return (
    <DialogFrame
      class_name="board-dialog"
      title={text('hardware/title')}
      close_btn
      on_request_close={() => app_store.dispatch(close_dialog({ dialog_type }))}
    >
      {has_downloads() ? (
        <>
          <div className="assistant-card">
            <img src={computer} alt="" />
            <div>
              <b>{text('hardware/app_name')}</b>
              <small>{text('hardware/version')} : 1.3.1</small>
              <small>{text('hardware/size')} : 114MB</small>
            </div>
          </div>
          <DialogActions
            action={{
              label: text('hardware/short_download'),
              data_report: '硬件助手-下载',
              on_click: download_hardware_assistant,
            }}
          />
        </>
      ) : (
        <p className="assistant-note">{text('hardware/built_in')}</p>
      )}
    </DialogFrame>
  );
}
