/*
 * Shows the camera in a window and hands the video to the decoder as soon as it plays. A text that
 * was read, the close button and a camera failure all end in `close_with`, which stores the result
 * and hides the window.
 */
import { useEffect } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { show_function_notice } from '#runtime/functions/messages.ts';
import { useText } from '#ui_kit/use_text.ts';
import { set_qrscan_result, set_show_scanner } from '../camera_state.ts';
import { CameraMask, CameraWindow } from '../camera_window.tsx';
import { useCamera } from '../use_camera.ts';
import { start_decoding } from './qr_decoder.ts';

function close_with(text: string) {
  // An unread scan stores the empty text, so an earlier result does not linger.
  app_store.dispatch(set_qrscan_result(text));
  app_store.dispatch(set_show_scanner(false));
}

function give_up() {
  show_function_notice('camera_device_error', 'notice');
  close_with('');
}

/** Shows the camera until it has read a QR code. */
export function QrcodeScannerComponent() {
  const text = useText();
  const { video, status } = useCamera(give_up);
  useEffect(() => {
    // The returned function becomes the effect's cleanup, which stops the timer and the worker on
    // unmount.
    if (status === 'ready' && video.current) return start_decoding(video.current, close_with);
  }, [status, video]);
  return (
    <CameraWindow title="qrscan/scan_qrcode" on_close={() => close_with('')}>
      <div className="camera-view">
        <video ref={video} muted />
        {status === 'ready' ? (
          <div className="scan-bar" />
        ) : (
          <CameraMask icon="#icon_qrcode_scan">{text('qrscan/qrcode_camera_loading')}</CameraMask>
        )}
      </div>
    </CameraWindow>
  );
}
