import type { AxiosRequestConfig } from 'axios';
import { with_user } from '#app/ask_to_sign_in.ts';
import { http_request } from '#app/http/http_client.ts';
import type { CollRole } from '#coll';

export const PublishedStatus = { Published: 1, UnPublished: 2, All: 3 } as const;
export const WorkVersionFilter = { ALL: 1, TV4: 4, TV3: 3 } as const;

export type WorkListItem = {
  id: string | number;
  name: string;
  preview_url: string;
  cover_url?: string;
  /** One of `WorkOrientation`. */
  orientation: number;
  /** "Today", "Yesterday", "TDBY" or anything else. */
  date_desc: string;
  /** In seconds. */
  updated_time: number;
  published_status: number;
  /** Empty for a work of the editor before this one. */
  version?: string;
  is_coll_work: boolean;
  role: CollRole;
};

export type WorkFilter = { published_status: number; version_no: number; name?: string };

/** Gives nothing for every failure, whether or not the HTTP client has told of it. */
const send = <T>(request: AxiosRequestConfig) =>
  with_user(() => http_request<T>({ ...request, withCredentials: true })).catch(() => undefined);

export const fetch_work_page = (url: string, filter: WorkFilter, offset: number, limit: number) =>
  send<{ items: WorkListItem[]; total: number }>({ url, params: { ...filter, offset, limit } });

/** Tells whether the server has done it. */
export const change_work = async (method: string, url: string) => (await send({ method, url })) !== undefined;
