import { useEffect, useState } from 'react';
import { is_online } from '#app/http/check_online.ts';
import { app_store } from '#app/store/app_store.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { create_snapshot_context, draw_middle_square } from '../camera_stream.ts';
import { CameraMask, CameraWindow } from '../camera_window.tsx';
import { confirm_face_image, set_show_face_detecter } from '../face_detect_state.ts';
import { useCamera } from '../use_camera.ts';

const IMAGE_SIZE = 256;
const FILE_TYPES = ['image/png', 'image/jpeg', 'image/jpg', 'image/bmp'];
const BUTTON = { width: '100%', height: 36 };

const { dispatch } = app_store;

function tell_camera_failure({ name }: Error) {
  const is_refused = name === 'NotAllowedError' || name === 'PermissionDeniedError';
  show_error_toast(is_refused ? 'face_detect/camera_permission_error' : 'face_detect/camera_device_error');
}

function middle_square(source: HTMLVideoElement | ImageBitmap) {
  const context = create_snapshot_context(IMAGE_SIZE);
  draw_middle_square(context, source);
  return context.canvas.toDataURL();
}

/** Lets the user take or choose the image of a face. */
export function FaceDetecterComponent() {
  const text = useText();
  const { video, status } = useCamera(tell_camera_failure);
  /** A snapshot is shown mirrored, as the camera was; what is sent is not. */
  const [image, set_image] = useState<{ url: string; is_snapshot: boolean }>();
  useEffect(() => {
    if (!is_online()) show_error_toast('bad_network_notice');
  }, []);

  const capture = () => video.current && set_image({ url: middle_square(video.current), is_snapshot: true });
  const take_file = async ([file]: File[]) => {
    if (!file) return;
    const bitmap = FILE_TYPES.includes(file.type) && (await createImageBitmap(file).catch(() => undefined));
    if (!bitmap) return show_error_toast('face_detect/file_limit');
    set_image({ url: middle_square(bitmap), is_snapshot: false });
    bitmap.close();
  };
  return (
    <CameraWindow title="face_detect/title" on_close={() => dispatch(set_show_face_detecter(false))}>
      <div className="camera-view">
        <video ref={video} muted />
        {status === 'ready' && <div className="face-outline" />}
        {status === 'starting' && <CameraMask icon="#icon_faceID">{text('face_detect/loading')}</CameraMask>}
        {status === 'failed' && (
          <CameraMask icon="#icon_camera_disable">
            {text('face_detect/camera_unavailable')}
            <br />
            {text('face_detect/upload_img_tips')}
          </CameraMask>
        )}
        {image && <img src={image.url} alt="" className={image.is_snapshot ? 'mirrored' : undefined} />}
      </div>
      {image ? (
        <footer>
          <LegacyButton key="cancel" type="primary-outline" {...BUTTON} on_click={() => set_image(undefined)}>
            {text('face_detect/cancel')}
          </LegacyButton>
          <LegacyButton
            key="confirm"
            type="primary"
            {...BUTTON}
            on_click={() => dispatch(confirm_face_image(image.url))}
          >
            {text('face_detect/confirm')}
          </LegacyButton>
        </footer>
      ) : (
        <footer>
          <LegacyButton
            type="primary-outline"
            {...BUTTON}
            tooltip="face_detect/upload_img"
            on_click={() => choose_files(FILE_TYPES.join(), take_file, false)}
          >
            <Icon id="#iconicon_tupianshangchuan" size={22} />
          </LegacyButton>
          <LegacyButton
            type="primary"
            {...BUTTON}
            tooltip="face_detect/capture"
            disable={status !== 'ready'}
            on_click={capture}
          >
            <Icon id={status === 'failed' ? '#icon_camera_unavailable' : '#iconicon_paizhao'} size={22} />
          </LegacyButton>
        </footer>
      )}
    </CameraWindow>
  );
}
