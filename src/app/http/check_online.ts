import { get_api_origin } from '#app/config/client_config.ts';

/** What the browser says of the network; true does not promise that a server answers. */
export const is_online = () => navigator.onLine;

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
