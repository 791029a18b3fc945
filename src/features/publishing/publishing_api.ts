import axios, { type AxiosRequestConfig } from 'axios';
import { with_user } from '#app/ask_to_sign_in.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { was_told } from '#app/http/told_errors.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import type { CoverType, PublishCollaborator } from '#document/project_state.ts';

export const REQUEST_TIMEOUT = 20_000;

export const CoverSource = { recent: 0, screen_shot: 1, default: 2 } as const;

/** Its two texts are HTML-escaped. A work that was never published has only the time 0. */
type WorkDetail = {
  name: string;
  cover_url: string;
  work_labels: string[];
  fork_enable: number;
  work_introduction: string;
  operation_description: string;
  if_default_cover: CoverType;
  /** In seconds. */
  published_time: number;
};

/** `name` is by language code. */
export type WorkLabel = { id: number; name: Record<string, string> };

export type PublishPayload = {
  work_id: string;
  name: string;
  description: string;
  operation: string;
  labels: string[];
  cover_url: string;
  fork_enable: number;
  cover_type: (typeof CoverSource)[keyof typeof CoverSource];
  version: string;
  user_labels: { id: PublishCollaborator['id']; label: number }[];
  tpxc_url: string;
  work_url: string;
  if_default_cover: CoverType;
};

/** The user has been told of every failure. */
async function ask<T>(path: string, request?: AxiosRequestConfig) {
  const url = get_client_config().creation_api + path;
  try {
    return await with_user(() => http_request<T>({ url, withCredentials: true, timeout: REQUEST_TIMEOUT, ...request }));
  } catch (error) {
    if (!was_told(error)) app_store.dispatch(show_toast({ content: 'disconnect_tips', type: 'error', timeout: 2000 }));
    throw error;
  }
}

const ask_for_covers = async (path: string) =>
  (await ask<{ items?: string[] }>(`/tavlon/work/cover/${path}`)).items ?? [];

export const fetch_work_detail = (work_id: string) => ask<WorkDetail>(`/tavlon/work/detail/${work_id}`);
export const fetch_work_labels = async () => (await ask<WorkLabel[]>('/tavlon/work/labels')) || [];
export const fetch_default_covers = () => ask_for_covers('defaultCovers');
export const fetch_recent_covers = (work_id: string) => ask_for_covers(`${work_id}/recentCovers`);
export const fetch_publish_collaborators = async (work_id: string) =>
  (await ask<PublishCollaborator[]>(`/collaboration/user/${work_id}`)) || [];

/** Publishes a work, or updates a published one. */
export const publish_work = (data: PublishPayload) =>
  ask(`/tavlon/r2/work/${data.work_id}/publish`, { method: 'PUT', data });

/** For requests that the user need not know of, not even when they fail. */
export const send_quietly = (request: AxiosRequestConfig) =>
  void axios.request({ method: 'POST', withCredentials: true, ...request }).catch(() => {});

export const recommend_work_invite = (id: string) =>
  send_quietly({ url: `${get_client_config().api.host}/web/works/invite/recommend/${id}`, data: { id } });
