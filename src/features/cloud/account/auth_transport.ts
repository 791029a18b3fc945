import { auth_config } from './auth_config.ts';
import { current_environment, sdk_config } from './environments.ts';
import { is_sdk_error, sdk_error } from './errors.ts';
import { PUBLIC_HEADERS } from './paths.ts';
import { type RequestOptions, type SdkResponse, VelmoraRequest } from './request.ts';
import { TokenManager } from './token_manager.ts';

/** Whether a token may go there: to the hosts of the environment, and wherever the token cookies go. */
function is_own_host(url: string) {
  if (!URL.canParse(url)) return false;
  const { host, domain } = current_environment;
  const { origin, protocol, hostname } = new URL(url);
  if (Object.values(host).some((own) => new URL(own).origin === origin)) return true;
  return domain !== '' && protocol === 'https:' && `.${hostname}`.endsWith(`.${domain.replace(/^\./, '')}`);
}

/** Sends the account calls, with a token where one is needed. */
export class AuthTransport {
  readonly request: VelmoraRequest;
  readonly token: TokenManager;

  constructor() {
    const { product_code, pid, platform } = auth_config;
    const public_headers = { 'Product-Code': product_code, Platform: platform, ...PUBLIC_HEADERS };
    this.token = new TokenManager(new VelmoraRequest({ public_headers }));
    this.request = new VelmoraRequest({ public_headers: { pid, ...public_headers, ...sdk_config.custom_headers } });
  }

  /** A call whose token is refused is sent once more, after a refresh. */
  async dispatch_request<T>(options: RequestOptions): Promise<SdkResponse<T>> {
    if (!options.with_token || !sdk_config.auth_version) return this.request.dispatch_request(options);
    if (options.without_base_url && !is_own_host(options.url))
      throw sdk_error('ILLEGAL_OPERATION', 'Tokens go only to the hosts of the environment.');
    const send = (Authorization: string) =>
      this.request.dispatch_request<T>({ ...options, headers: { ...options.headers, Authorization } });
    return send(await this.token.get_access()).catch(async (error) => {
      if (!is_sdk_error(error, 'TOKEN_INVALID')) throw error;
      await this.token.refresh();
      return send(this.token.get_complete_access_token());
    });
  }

  get_access_token(old_token?: string) {
    return this.token.get_access(old_token);
  }

  /** For other services of the maker, by their whole URL. */
  request_with_token<T>(options: RequestOptions) {
    return this.dispatch_request<T>({ ...options, with_token: true, without_base_url: true });
  }
}
