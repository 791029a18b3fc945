import { isAxiosError } from 'axios';
import { get_client_config } from '#app/config/client_config.ts';
import { is_online } from '#app/http/check_online.ts';
import { http_request } from '#app/http/http_client.ts';
import { app_store } from '#app/store/app_store.ts';
import { remove_toast, show_toast } from '#app/store/toast_state.ts';
import { data_url_to_blob } from '#app/utils/read_files.ts';
import { compress_image } from '#assets/images/compress_image.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { type FaceDetectResult, type FaceTrait, NO_FACE, NOT_RECOGNIZED } from '../face_detect_state.ts';

type Face = { age: number } & Partial<Record<FaceTrait, { type: string }>>;

const TOAST_ID = 'face detection';

async function upload_image(data_url: string, signal: AbortSignal) {
  const upload = new AbortController();
  const { image } = await compress_image(data_url_to_blob(data_url, 'image/png'), 'face_detect');
  return get_resource_manager().save_to_cdn(image, {
    prefix: 'tavlon/face_detect',
    file_type: 'jpg',
    bucket: 'ocean',
    file_url_real_time: true,
    on_upload_progress: () => is_online() || upload.abort(),
    // A program waits for it.
    signal: AbortSignal.any([signal, upload.signal, AbortSignal.timeout(10_000)]),
  });
}

async function request_face(image_url: string, signal: AbortSignal): Promise<FaceDetectResult | undefined> {
  const answer = await http_request<{ result?: { face_list?: Face[] } }>({
    method: 'POST',
    url: `${get_client_config().creation_api}/public-api/baidu-openapi/face_detect`,
    data: { image_url, face_field: 'age,emotion,face_shape,gender,glasses', max_face_num: 1, face_type: 'LIVE' },
    withCredentials: true,
    timeout: 8000,
    signal,
  });
  if (!answer) return undefined;
  const face = answer.result?.face_list?.[0];
  if (!face) {
    app_store.dispatch(show_toast({ content: 'face_detect/no_face', type: 'notice' }));
    return NO_FACE;
  }
  const type_of = (trait: FaceTrait) => face[trait]?.type || NOT_RECOGNIZED;
  const [emotion, face_shape] = [type_of('emotion'), type_of('face_shape')];
  return { age: face.age, emotion, face_shape, gender: type_of('gender'), glasses: type_of('glasses') };
}

/** What the service sees in the image; nothing when it has not answered, which the user has been told. */
export async function fetch_face_detect_result(data_url: string, signal: AbortSignal) {
  if (!is_online()) return show_error_toast('bad_network_notice');
  app_store.dispatch(show_toast({ id: TOAST_ID, content: 'face_detect/uploading', type: 'loading', timeout: false }));
  try {
    const image_url = await upload_image(data_url, signal).catch(() => {
      if (!signal.aborted) show_error_toast('upload_error/network_error');
    });
    return image_url ? await request_face(image_url, signal) : undefined;
  } catch (error) {
    if (isAxiosError(error) && error.response?.status === 403)
      show_error_toast('face_detect/no_face_detect_permission');
    return undefined;
  } finally {
    app_store.dispatch(remove_toast(TOAST_ID));
  }
}
