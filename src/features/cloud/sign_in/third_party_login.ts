/*
 * Signs a user in through a window of another service. The login address is built from the account
 * settings, the window is opened, and a listener waits for the message that leads to an account,
 * which goes to on_success. The module-wide controller keeps one listener alive at a time, since a
 * new start ends the earlier wait.
 */
import type { AccountInfo } from '../account/velmora_auth.ts';
import { get_account_env_config } from '../account_env_config.ts';
import { get_auth_service } from '../auth_service.ts';

export type ThirdParty = 'wechat' | 'qq';

const POPUP =
  'height=580, width=600, top=200, left=300, toolbar=no,menubar=no, scrollbars=no, resizable=no,location=no, status=no';

export function has_third_party_login() {
  const { wechatAppId, qqAppId } = get_account_env_config();
  return Boolean(wechatAppId && qqAppId);
}

function popup_url(kind: ThirdParty) {
  const { thirdPartyLoginPrefix, redirectUrl, wechatAppId, qqAppId } = get_account_env_config();
  const [page, own] =
    kind === 'qq'
      ? ['get-qq-code', { appid: qqAppId }]
      : ['get-weixin-code', { appid: wechatAppId, scope: 'snsapi_login', state: String(Date.now()) }];
  const redirect_uri = `${redirectUrl}/static/third_login-v3.html?product_code=tavlon+from=${location.origin}`;
  // URLSearchParams escapes the nested address, so its own question mark and equals sign stay
  // inside redirect_uri.
  const query = new URLSearchParams(Object.entries({ ...own, pid: get_auth_service().getPid(), redirect_uri }));
  return `${thirdPartyLoginPrefix}/${page}.html?${query}`;
}

function parse_message(data: unknown): { existed?: boolean; oauth_ticket?: string } | undefined {
  try {
    // A JSON null becomes undefined, as does text that cannot be parsed, so the caller has one
    // falsy case to test.
    return JSON.parse(data as string) ?? undefined;
  } catch {
    return undefined;
  }
}

let waiting = new AbortController();

/** Opens the WeChat or QQ page, and waits for the message that its last page posts. A failure leaves it waiting. */
export function start_third_party_login(kind: ThirdParty, on_success: (account: AccountInfo) => void) {
  // Both kinds share one window, whose message would sign in twice.
  waiting.abort();
  const wait = new AbortController();
  waiting = wait;
  const popup = window.open(popup_url(kind), 'newwindow', POPUP);
  const { origin } = new URL(get_account_env_config().redirectUrl);
  const service = get_auth_service();

  async function on_message(event: MessageEvent) {
    // A blocked window gives null, and then no message passes. Otherwise it must come from this
    // very window and from the origin of redirectUrl.
    const message = popup && event.source === popup && event.origin === origin && parse_message(event.data);
    if (!message) return;
    if (!message.existed && !message.oauth_ticket) return wait.abort();
    try {
      // An account that exists skips the creation; a new one has to be created before its profile
      // can be read.
      if (!message.existed) await service.getAuth().create_user_for_third_party(String(message.oauth_ticket));
      on_success((await service.getProfile()).data);
      wait.abort();
    } catch (error) {
      console.info('The sign-in through another service failed:', service.getErrorName(error));
    }
  }
  window.addEventListener('message', on_message, { signal: wait.signal });
}
