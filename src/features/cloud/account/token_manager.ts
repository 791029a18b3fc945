import { clear_cookie, get_cookie, get_cookie_name, is_cookie_exist, set_cookie } from './cookies.ts';
import { current_environment, sdk_config } from './environments.ts';
import { is_sdk_error, sdk_error } from './errors.ts';
import { TARSK_TOKEN_API } from './paths.ts';
import type { RequestOptions, VelmoraRequest } from './request.ts';

/** `expires_in` is in seconds. */
export type TokenRecord = {
  access?: { token?: string; type?: string; expires_in?: number };
  refresh?: { token?: string; expires_in?: number };
};

const read = (kind: string) => get_cookie(get_cookie_name(kind));
const has = (kind: string) => is_cookie_exist(read(kind));
const remove = (kind: string) => clear_cookie(get_cookie_name(kind), current_environment.domain);
const write = (kind: string, value: string, max_age?: number) =>
  set_cookie({ name: get_cookie_name(kind), value, max_age, domain: current_environment.domain });
const no_token = () => sdk_error('NO_TOKEN', 'NO Token. Please login.');

/** The user's tokens, which live in three cookies and nowhere else. */
export class TokenManager {
  readonly request: VelmoraRequest;

  constructor(request: VelmoraRequest) {
    this.request = request;
  }

  check() {
    if (has('access') && has('token_type')) return 'ACCESS_EXIST';
    return has('refresh') ? 'REFRESH_EXIST' : 'NO_TOKEN';
  }

  /** The value of an Authorization header. */
  get_complete_access_token() {
    if (this.check() === 'ACCESS_EXIST') return `${read('token_type')} ${read('access')}`;
    for (const kind of ['access', 'token_type']) remove(kind);
    throw sdk_error('NO_TOKEN', 'NO Token(cookie might have been expired). Please login.');
  }

  /** As `get_complete_access_token`, after refreshing or converting an older sign-in where needed. */
  async get_access(old_token?: string) {
    const state = this.check();
    if (state === 'REFRESH_EXIST') await this.refresh();
    if (state !== 'NO_TOKEN') return this.get_complete_access_token();
    try {
      this.set((await this.convert_cookie_to_token(old_token)).data);
      return this.get_complete_access_token();
    } catch {
      this.clear();
      throw no_token();
    }
  }

  convert_cookie_to_token(old_token?: string) {
    const headers = old_token ? { Authorization: `Bearer ${old_token}` } : {};
    return this.dispatch_request({ method: 'POST', url: TARSK_TOKEN_API.GET_TOKEN_FROM_OLD_COOKIE, headers });
  }

  get_refresh() {
    if (sdk_config.auth_version && this.check() === 'NO_TOKEN') throw no_token();
    return read('refresh');
  }

  /** A part that is incomplete leaves its cookies as they are. */
  set({ access, refresh }: TokenRecord) {
    if (access?.token && access.type && access.expires_in) {
      write('access', access.token, access.expires_in);
      write('token_type', access.type, access.expires_in);
    } else console.warn('Unexpected access token response from back-end: ', Object.keys(access ?? {}));
    if (refresh && !(refresh.token && refresh.expires_in))
      console.warn('Unexpected refresh token response from back-end: ', Object.keys(refresh));
    if (refresh?.token) write('refresh', refresh.token, refresh.expires_in);
  }

  async refresh_token() {
    const data = { refresh_token: this.get_refresh() };
    return this.dispatch_request({ method: 'PUT', url: TARSK_TOKEN_API.REFRESH_TOKEN, data });
  }

  async refresh() {
    try {
      this.set((await this.refresh_token()).data);
    } catch (error) {
      if (is_sdk_error(error, 'REFRESH_TOKEN_INVALID')) this.clear();
      throw error;
    }
  }

  clear() {
    for (const kind of ['access', 'token_type', 'refresh']) remove(kind);
  }

  dispatch_request(options: RequestOptions) {
    return this.request.dispatch_request<TokenRecord>(options);
  }
}
