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

async function ask<T>(path: string, request?: AxiosRequestConfig) {
  const url = url_of(path);
  const options = { url, withCredentials: true, timeout: REQUEST_TIMEOUT, ...request };
  return (await http_request<{ data?: T }>(options)).data;
}

/** How many conversions the user may still start; none after a failure. */
export async function fetch_pack_limit() {
  type Limit = { amount_nums?: number; queuing_task_nums?: number };
  const limit = await with_user(() => ask<Limit>('/limit')).catch(() => undefined);
  return Math.max((limit?.amount_nums ?? 0) - (limit?.queuing_task_nums ?? 0), 0);
}

export const request_pack = async (data: PackRequest) =>
  (await with_user(() => ask<{ task_id?: TaskId }>('', { method: 'POST', data })))?.task_id;

/** Gives nothing after a failure. */
export const fetch_pack_status = (task_id: TaskId) =>
  ask<PackStatus>('/status', { params: { task_id } }).catch(() => undefined);

export const stop_pack = (task_id: TaskId) =>
  send_quietly({ method: 'PUT', url: url_of('/stop'), params: { task_id } });

export function track_pack_queue(event_type: 'queue_len' | 'queue_time', value: number) {
  const user_id = Number(app_store.get_state().userinfo_state.user_id);
  const url = `${get_client_config().creation_api}/data-center/tracking`;
  send_quietly({ url, data: { event_id: 'zentrova_queue', user_id, event_type, value } });
}
