import { get_client_config } from '#app/config/client_config.ts';
import type * as AccountSdk from './account/account_sdk.ts';
import type { CaptchaOptions } from './account/captcha/captcha_base.ts';
import type { VelmoraCaptcha } from './account/captcha/velmora_captcha.ts';
import type { VelmoraAuth } from './account/velmora_auth.ts';
import { get_account_env_config } from './account_env_config.ts';

export const NOT_LOGIN = 'NOT_LOGIN';
const NETWORK_ERROR = 'NETWORK_ERROR';

function initialized<T>(part: T | undefined, name = 'Yrra') {
  if (!part) throw new Error(`${name} is not initialized.`);
  return part;
}

/** Loads the account SDK on demand, and is its only user. */
class AuthService {
  private yrra?: typeof AccountSdk;
  private velmoraAuth?: VelmoraAuth;
  private velmoraCaptcha?: VelmoraCaptcha;
  private pid = '';

  async init() {
    this.yrra = await import('./account/account_sdk.ts');
  }

  initYrra(pid: string, product_code: string, platform = 'web', oversea = false) {
    const sdk = initialized(this.yrra);
    const { yrraEnv: env, yrra } = get_account_env_config();
    const { cookie_domain, captcha } = get_client_config().account;
    sdk.init({
      env,
      captcha,
      domain: env === 'dev' ? '' : cookie_domain,
      host: oversea ? yrra.overseaHost : yrra.host,
    });
    this.pid = pid;
    this.velmoraAuth = sdk.auth.init({ pid, product_code, platform, appid: '' });
    this.velmoraCaptcha = new sdk.captcha.VelmoraCaptcha({ pid });
  }

  getAuth() {
    return initialized(this.velmoraAuth);
  }

  getPid() {
    return this.pid;
  }

  /** Shows the captcha that the account service asks for; `on_ticket` is told whether there was one to solve. */
  async getCaptcha(
    identity: string,
    on_ticket: (ticket: string, was_asked: boolean) => void,
    on_no_ticket: CaptchaOptions['close_callback'],
  ) {
    const captcha = await initialized(this.velmoraCaptcha, 'velmoraCaptcha').get_captcha({
      identity,
      dom_id: '',
      success_callback: (ticket) => (ticket ? on_ticket(ticket, was_asked) : on_no_ticket()),
      fail_callback: on_no_ticket,
      close_callback: on_no_ticket,
      init_options: { product: 'bind', https: true },
    });
    if (!captcha) throw new Error('The account service asks for a captcha that cannot be shown.');
    const was_asked: boolean = !(captcha instanceof initialized(this.yrra).captcha.DisableCaptcha);
    await captcha.init();
    captcha.show();
  }

  /** The name in the SDK's `ERROR` table, or the server's own code. */
  getErrorName(error: unknown) {
    const code = (error as AccountSdk.VelmoraError | undefined)?.error_code;
    return (typeof code === 'number' && this.yrra?.ERROR[code]) || String(code);
  }

  private means_signed_out(error: unknown) {
    return ['NO_TOKEN', 'TOKEN_INVALID', 'REFRESH_TOKEN_INVALID', 'E_0'].includes(this.getErrorName(error));
  }

  /** Also ends well when the service no longer knows the session. */
  async logout() {
    const auth = this.getAuth();
    await auth.logout().catch((error) => {
      if (!this.means_signed_out(error)) throw error;
      auth.token.clear();
    });
  }

  getProfile() {
    return this.getAuth().get_profile();
  }

  /** Rejects with NOT_LOGIN or NETWORK_ERROR. */
  checkAuthLogin() {
    return this.getProfile().catch((error) => {
      throw new Error(this.means_signed_out(error) ? NOT_LOGIN : NETWORK_ERROR);
    });
  }

  async getAgreements() {
    const { data } = await this.getAuth().get_agreements();
    return Array.isArray(data) ? data.map(({ id }) => id) : [];
  }
}

const service = new AuthService();

export const get_auth_service = () => service;
