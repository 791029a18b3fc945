import axios from 'axios';
import { v4 as new_id } from 'uuid';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { TOKEN_TIMEOUT, UPLOAD_PROJECT_NAME, UploadCode } from './cdn_upload_constants.ts';

/** `tokens` stand in the order of the files asked for. */
type QiniuTokenReply = {
  bucket_url: string;
  bucket?: string;
  tokens: { token: string; file_path: string }[];
};
type AliyunTokenReply = {
  access_key: string;
  /** Takes the uploads; stored files lie below it. */
  bucket_url: string;
  data: { filename: string; encoded_policy: string; token: string }[];
};

/** Base64 in the alphabet that URLs allow. */
export function encode_save_url(text: string): string {
  const bytes = String.fromCharCode(...new TextEncoder().encode(text));
  return btoa(bytes).replaceAll('+', '-').replaceAll('/', '_');
}

/** The names of new files, as the token service reads them: each is new, and tells what it is and whose. */
export function get_file_path(
  count: number,
  upload_code: UploadCode = UploadCode.PROJECT_RESOURCE,
  prefix = 'tavlon',
  file_type?: string,
): string {
  const { userinfo_state, project_state } = app_store.get_state();
  const base = `web_${upload_code}_${userinfo_state.user_id}_${project_state.work_id ?? 1}`;
  const extension = file_type ? `.${file_type.split('/').at(-1)}` : '';
  const file = () => `${prefix}/${encode_save_url(`${base}_${Date.now()}_${new_id().slice(0, 8)}`)}${extension}`;
  return Array.from({ length: count }, () => `filePaths=${file()}`).join('&');
}

export async function get_qiniu_token(file_paths: string, signal?: AbortSignal): Promise<QiniuTokenReply> {
  const url = `${get_client_config().open_service_api}/cdn/qi-niu/tokens/uploading`;
  const { data } = await axios.get(`${url}?${file_paths}&projectName=${UPLOAD_PROJECT_NAME}`, {
    withCredentials: true,
    timeout: TOKEN_TIMEOUT,
    signal,
  });
  return data;
}

export async function get_aliyun_token(
  count: number,
  file_type = '',
  prefix = 'tavlon',
  bucket_name: string,
  signal?: AbortSignal,
): Promise<AliyunTokenReply> {
  const { data } = await axios.get(`${get_client_config().open_service_api}/cdn/ali/token/${bucket_name}`, {
    params: { count, type: file_type || undefined, prefix: prefix || undefined },
    timeout: TOKEN_TIMEOUT,
    signal,
  });
  return data;
}
