import { get_language_tag } from '#app/i18n/i18n_core.ts';
import { current_environment, type HostType, sdk_config } from './environments.ts';
import { ERROR, SERVER_ERROR_MAP, sdk_error, VelmoraError } from './errors.ts';

type HeaderMap = Record<string, unknown>;

export type RequestOptions = {
  /** A path on the host; a whole URL with `without_base_url`. */
  url: string;
  method: string;
  data?: object;
  params?: Record<string, unknown>;
  headers?: HeaderMap;
  without_base_url?: boolean;
  /** Read by `VelmoraAuth`. */
  with_token?: boolean;
};

/** `data` is null for an empty body. */
export type SdkResponse<T = unknown> = { status: number; statusText: string; data: T };

type ErrorBody = { error_code?: string | number; catastrophe?: { error?: unknown } } | null;

function to_headers(map: HeaderMap) {
  try {
    return new Headers(Object.entries(map).map(([name, value]): [string, string] => [name, String(value)]));
  } catch {
    // The browser's own error may quote a value.
    console.error('A request header cannot be set', Object.keys(map));
    throw new Error('Yrra Error: 设置请求头时出错，请检查请求头，不能含有中文');
  }
}

function server_error(url: string, body: ErrorBody) {
  const known = Object.hasOwn(SERVER_ERROR_MAP, String(body?.error_code)) && SERVER_ERROR_MAP[String(body?.error_code)];
  const details = known
    ? { error_code: ERROR[known[0]], message: known[1] }
    : { error_code: body?.error_code, error_body: body?.catastrophe?.error ?? body, message: `Get error from ${url}.` };
  return new VelmoraError({ ...details, error_origin_response: body });
}

export class VelmoraRequest {
  readonly hostType: HostType;
  readonly timeout: number;
  readonly public_headers: HeaderMap;

  constructor(settings: { hostType?: HostType; timeout?: number; public_headers?: HeaderMap } = {}) {
    this.hostType = settings.hostType ?? 'tarsk';
    this.timeout = settings.timeout ?? 20_000;
    this.public_headers = settings.public_headers ?? {};
  }

  /** Empty values are left out. */
  get_complete_url(path: string, params: Record<string, unknown> = {}) {
    const url = current_environment.host[this.hostType] + path;
    const pairs = Object.entries(params);
    if (pairs.length === 0) return url;
    return `${url}?${pairs.flatMap(([key, value]) => (value ? `${key}=${encodeURIComponent(String(value))}` : [])).join('&')}`;
  }

  async dispatch_request<T>(options: RequestOptions): Promise<SdkResponse<T>> {
    const { auth_version, client_id, requestTimeout } = sdk_config;
    const language = get_language_tag();
    const headers = to_headers({
      ...(language && { 'Accept-Language': language }),
      ...this.public_headers,
      ...options.headers,
      ...(auth_version && { 'Auth-Version': auth_version }),
      ...(client_id && { 'Client-ID': client_id }),
      ...(options.data && { 'Content-Type': 'application/json;charset=utf-8' }),
    });
    const url = options.without_base_url ? options.url : this.get_complete_url(options.url, options.params);
    const timeout = requestTimeout || this.timeout;
    const signal = AbortSignal.timeout(timeout);
    const no_answer = (): never => {
      throw signal.aborted
        ? sdk_error('REQUEST_TIMEOUT', `ECONNABORTED:timeout of ${timeout} ms exceeded.`)
        : sdk_error('REQUEST_ERROR', 'Network error.');
    };
    const [method, body] = [options.method.toUpperCase(), JSON.stringify(options.data)];
    const response = await fetch(url, { method, headers, body, signal, credentials: 'include' }).catch(no_answer);
    const data = JSON.parse((await response.text().catch(no_answer)) || 'null');
    const { status, statusText } = response;
    if (status < 200 || status > 300) throw server_error(url, data);
    return { status, statusText, data };
  }
}
