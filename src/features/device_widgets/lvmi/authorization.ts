/** The user authorizes the smart-home service on the vendor's page, which hands a token back to the editor. */

import axios from 'axios';
import { get_client_config } from '#app/config/client_config.ts';
import { get_ipc_renderer } from '#app/desktop/desktop_bridge.ts';
import { open_url } from '#app/utils/navigation.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { sleep } from '#app/utils/sleep.ts';

const TOKEN_KEY = 'lvmi-token';
const HEADER_PREFIXES: Record<string, string> = { production: '', staging: 'staging-' };
const CHECK_LIMIT = 10_000;
const CHECK_INTERVAL = 3000;
const MOST_CHECKS = 60;

export class ServiceUnreachable extends Error {}

export async function read_lvmi_token() {
  const desktop = get_ipc_renderer();
  return (desktop ? await desktop.invoke('get_lvmi_token') : page_storage.get(TOKEN_KEY)) ?? '';
}

export function forget_lvmi_token() {
  page_storage.set(TOKEN_KEY, 'none');
  get_ipc_renderer()?.send('forget_lvmi_token');
}

/** Not by the editor's HTTP client, which tells of each failure and hides what kind it was. */
async function check_lvmi_authorization() {
  const { env, lvmi_service_host } = get_client_config();
  try {
    const { data } = await axios.get<{ code?: number } | null>(`${lvmi_service_host}/api/tavlon/lvmi/auth`, {
      headers: { [`${HEADER_PREFIXES[env] ?? 'dev-'}lvmi-authorization`]: await read_lvmi_token() },
      timeout: CHECK_LIMIT,
      validateStatus: (status) => status < 500 && status !== 404,
    });
    return data?.code === 200;
  } catch (cause) {
    throw new ServiceUnreachable('The smart-home service cannot be reached.', { cause });
  }
}

function open_lvmi_authorization() {
  const { lvmi_authorization, lvmi_appid, tavlon4 } = get_client_config();
  const is_desktop = Boolean(get_ipc_renderer());
  const query = new URLSearchParams({
    redirect_uri: new URL('lvmi/authorization', is_desktop ? tavlon4 : location.origin).href,
    client_id: lvmi_appid,
    response_type: 'code',
    state: is_desktop ? 'client' : 'browser',
  });
  open_url(`${lvmi_authorization}?${query}`);
}

async function wait_for_lvmi_authorization() {
  for (let check = 0; check < MOST_CHECKS; check += 1) {
    if (await check_lvmi_authorization().catch(console.warn)) return;
    await sleep(CHECK_INTERVAL);
  }
  throw new Error('timeout');
}

/** Resolves once the service accepts the token. Nobody is sent to the vendor's page while the service is away. */
export async function authorize() {
  if (await check_lvmi_authorization()) return;
  open_lvmi_authorization();
  await wait_for_lvmi_authorization();
}
