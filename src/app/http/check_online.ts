import { get_api_origin } from '#app/config/client_config.ts';
import { is_loopback_url } from '#app/utils/urls.ts';

/** Whether a server can be reached: this computer's own needs no network. True does not promise that it answers. */
export const is_online = (server?: string) => navigator.onLine || is_loopback_url(server ?? get_api_origin());

const TIMEOUT = 10_000;

/** Whether the maker's server answers; without `check` it is taken for granted. */
export async function check_online(check = false) {
  if (!check) return true;
  const signal = AbortSignal.timeout(TIMEOUT);
  return fetch(`${get_api_origin()}/tarsk/online/check`, { signal, cache: 'no-store' }).then(
    ({ status }) => status === 204,
    () => false,
  );
}
