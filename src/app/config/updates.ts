import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { compare_versions } from '#app/utils/versions.ts';

export type UpdateInfo = {
  /** "x.y.z" */
  new_version: string;
  update_url: string;
  details_url?: string;
  feature?: string[];
};

/** What the maker says of the newest version of the desktop application. */
export function fetch_update_info() {
  const url = `${get_client_config().cdn_path}/tavlon4/application/tavlon4_update_info.json`;
  return http_request<UpdateInfo>({ url, params: { time: Date.now() } });
}

const is_version = (text: string) => /^\d+\.\d+\.\d+$/.test(text) && Number.parseInt(text, 10) >= 4;

/** True for versions "x.y.z" from 4 on, when `a` is newer than `b`. */
export const is_newer_version = (a: string, b: string) =>
  is_version(a) && is_version(b) && compare_versions(a, b) === 1;
