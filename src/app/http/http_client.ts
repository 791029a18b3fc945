import axios, { type AxiosError, type AxiosRequestConfig } from 'axios';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { hide_toast, show_toast } from '#app/store/toast_state.ts';
import { mark_as_told } from './told_errors.ts';

// No server asks for it, and every request would first wait for the browser's cookie store, which may be dead.
axios.defaults.xsrfCookieName = undefined;

type RequestOptions = {
  /** The caller has notices of its own for the answers that it is to judge. */
  caller_tells?: boolean;
};

/** The statuses that have a report of their own, with what the user sees of each. */
const statuses: Record<number, string | undefined> = {
  400: 'request_error/bad_request',
  401: undefined,
  403: undefined,
  422: undefined,
  500: 'request_error/server_error',
  502: 'request_error/server_connection_error',
};

/** Failures by the client's error code; every other one is an unknown error. */
const failures: Record<string, [code: string, toast: string] | undefined> = {
  ERR_NETWORK: ['REQUEST_NETWORK_ERROR', 'bad_network_notice'],
  ETIMEDOUT: ['REQUEST_TIMEOUT', 'request_error/timeout'],
};
const unknown_failure = ['REQUEST_UNKNOWN_ERROR', 'request_error/unknown_error'] as const;

function tell(code: string, error: AxiosError, toast?: string) {
  report_runtime_log(code, error);
  if (!toast) return;
  app_store.dispatch(show_toast({ content: toast, type: 'error' }));
  mark_as_told(error);
}

function tell_failure(error: AxiosError, { caller_tells }: RequestOptions) {
  const { status } = error.response ?? {};
  if (status && status in statuses) return tell(`REQUEST_${status}_ERROR`, error, statuses[status]);
  // Offline nobody expects the servers to answer, so nothing is said; nor of a request that the editor gave up.
  if ((status && caller_tells) || axios.isCancel(error) || is_desktop_offline_mode()) return;
  const [code, toast] = failures[error.code ?? ''] ?? unknown_failure;
  tell(code, error, toast);
}

/** Takes the notices of failed requests away, since the user tries again. */
export function hide_request_errors() {
  const texts = [...Object.values(statuses), ...[...Object.values(failures), unknown_failure].map((one) => one?.[1])];
  for (const { id, content } of app_store.get_state().toast_state.toasts)
    if (texts.includes(content)) app_store.dispatch(hide_toast(id));
}

/**
 * Sends a request and gives the answer's body. Every failure rejects, with the server's answer in the error; `was_told`
 * says whether the user has seen a notice of it.
 */
export async function http_request<T>(request: AxiosRequestConfig, options: RequestOptions = {}): Promise<T> {
  try {
    return (await axios.request<T>({ transitional: { clarifyTimeoutError: true }, ...request })).data;
  } catch (error) {
    tell_failure(error as AxiosError, options);
    throw error;
  }
}
