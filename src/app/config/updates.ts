import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';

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

/** True for versions "x.y.z" from 4 on, when `a` is newer than `b`. */
export function is_newer_version(a: string, b: string) {
  const [left, right] = [a.split('.').map(Number), b.split('.').map(Number)];
  const is_version = (parts: number[]) => parts.length === 3 && (parts[0] ?? 0) >= 4;
  if (!is_version(left) || !is_version(right)) return false;
  const differing = left.findIndex((part, i) => part !== right[i]);
  return differing >= 0 && (left[differing] ?? 0) > (right[differing] ?? 0);
}
