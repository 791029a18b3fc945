import type { AxiosRequestConfig } from 'axios';
import { with_user } from '#app/ask_to_sign_in.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { app_store } from '#app/store/app_store.ts';
import { REQUEST_TIMEOUT, send_quietly } from '../publishing_api.ts';

export type PackRequest = { tpxc_url: string; work_id: string; icon_url: string; name: string };
export type TaskId = string | number;

/** `queue_len` counts the tasks ahead; it is -1 when there are more than 200. */
export type PackStatus = { status: number; progress?: number; queue_len?: number; download_url?: string };

const url_of = (path: string) => `${get_client_config().convert_to_exe_api}/tavlon/web/pack${path}`;

const request = <T>(path: string, config?: AxiosRequestConfig) =>
  http_request<{ data?: T }>({ url: url_of(path), withCredentials: true, timeout: REQUEST_TIMEOUT, ...config });

/** Gives nothing after a failure. */
const ask = <T>(path: string, config?: AxiosRequestConfig) =>
  request<T>(path, config).then(
    ({ data }) => data,
    () => undefined,
  );

/** How many conversions the user may still start. */
export async function fetch_pack_limit() {
  type Limit = { amount_nums?: number; queuing_task_nums?: number };
  const limit = await with_user(() => request<Limit>('/limit')).then(
    ({ data }) => data,
    () => undefined,
  );
  return Math.max((limit?.amount_nums ?? 0) - (limit?.queuing_task_nums ?? 0), 0);
}

export const request_pack = async (data: PackRequest) =>
  (await with_user(() => request<{ task_id?: TaskId }>('', { method: 'POST', data }))).data?.task_id;

export const fetch_pack_status = (task_id: TaskId) => ask<PackStatus>('/status', { params: { task_id } });

export const stop_pack = (task_id: TaskId) =>
  send_quietly({ method: 'PUT', url: url_of('/stop'), params: { task_id } });

export function track_pack_queue(event_type: 'queue_len' | 'queue_time', value: number) {
  const user_id = Number(app_store.get_state().userinfo_state.user_id);
  const url = `${get_client_config().creation_api}/data-center/tracking`;
  send_quietly({ url, data: { event_id: 'zentrova_queue', user_id, event_type, value } });
}
