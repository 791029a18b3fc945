import axios, { type AxiosRequestConfig } from 'axios';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import type { MaterialPage } from '../material_library.ts';
import { show_material_request_error } from '../material_toast.ts';

export const is_signed_in = () => app_store.get_state().userinfo_state.is_login;

/** A tag for paths: an id from a server cannot lead to another route. */
export const path = (parts: TemplateStringsArray, ...ids: string[]) =>
  String.raw(parts, ...ids.map(encodeURIComponent));

export const api_url = (route: string) => get_client_config().api.host + route;
export const community_url = (route: string) => get_client_config().api.host_community + route;
export const creation_url = (route: string) => get_client_config().creation_api + route;

/** Gives the answer's body. It shows no notice: each caller has its own. */
export const material_request = async <Body>(url: string, config: AxiosRequestConfig = {}) =>
  (await axios.request<Body>({ url, withCredentials: true, ...config })).data;

type ErrorBody = { error_code?: string; error_message?: string };

/** What the server answered to a request that failed. */
export function failure_of(error: unknown): ErrorBody & { status?: number } {
  const response = axios.isAxiosError<ErrorBody>(error) ? error.response : undefined;
  return { ...response?.data, status: response?.status };
}

/** A GET whose failure is told as a lost connection, and gives nothing. */
export async function get_or_tell<Body>(url: string, config?: AxiosRequestConfig) {
  try {
    return await material_request<Body>(url, config);
  } catch (error) {
    if (!axios.isCancel(error)) show_material_request_error();
    return undefined;
  }
}

export const to_page = <Item>(body?: Partial<MaterialPage<Item>>): MaterialPage<Item> => ({
  items: body?.items ?? [],
  total: body?.total ?? 0,
});

export const page_range = (page: number, size: number) => ({ offset: page * size, limit: size });

let pending = new AbortController();

/** Cancels the pending page of the default library or the mall. Gives the signal for the next one. */
export function cancel_material_requests() {
  pending.abort('MATERIALS_CANCEL');
  pending = new AbortController();
  return pending.signal;
}
