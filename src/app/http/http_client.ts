import axios, { type AxiosError, type AxiosRequestConfig } from 'axios';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { show_sign_in } from '#app/show_sign_in.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

type RequestOptions = {
  /** Lets the user sign in when the server asks for it. */
  show_sign_in_dialog?: boolean;
  /** Rejects when the server asks to sign in. */
  throw_error?: boolean;
  /** The caller has notices of its own for the answers that it is to judge. */
  caller_tells?: boolean;
};

/** Answers that the user is told of; the caller gets nothing. */
const told_statuses: Record<number, string | undefined> = {
  400: 'request_error/bad_request',
  500: 'request_error/server_error',
  502: 'request_error/server_connection_error',
};

/** Failures by the client's error code; every other one is an unknown error. */
const failures: Record<string, [code: string, toast: string] | undefined> = {
  ERR_NETWORK: ['REQUEST_NETWORK_ERROR', 'bad_network_notice'],
  ETIMEDOUT: ['REQUEST_TIMEOUT', 'request_error/timeout'],
};

function tell(code: string, error: AxiosError, toast: string) {
  report_runtime_log(code, error);
  app_store.dispatch(show_toast({ content: toast, type: 'error' }));
}

/** Offline nobody expects the servers to answer, so nothing is said; nor of a request that the editor gave up. */
function tell_failure(error: AxiosError) {
  if (axios.isCancel(error) || is_desktop_offline_mode()) return;
  const [code, toast] = failures[error.code ?? ''] ?? ['REQUEST_UNKNOWN_ERROR', 'request_error/unknown_error'];
  tell(code, error, toast);
}

/**
 * Sends a request and gives the answer's body. A failure that the user has been told of gives nothing; a failure that
 * only the caller can judge rejects, with the server's answer in the error.
 */
export async function http_request<T>(
  request: AxiosRequestConfig,
  options: RequestOptions = {},
): Promise<T | undefined> {
  try {
    return (await axios.request<T>({ transitional: { clarifyTimeoutError: true }, ...request })).data;
  } catch (thrown) {
    const error = thrown as AxiosError;
    const status = error.response?.status;
    if (!status) {
      tell_failure(error);
      return undefined;
    }
    const toast = told_statuses[status];
    if (toast) {
      tell(`REQUEST_${status}_ERROR`, error, toast);
      return undefined;
    }
    if (status === 401) {
      report_runtime_log('REQUEST_401_ERROR', error);
      if (options.show_sign_in_dialog) show_sign_in();
      if (!options.throw_error) return undefined;
    } else if (status === 403 || status === 422) report_runtime_log(`REQUEST_${status}_ERROR`, error);
    else if (!options.caller_tells) tell_failure(error);
    throw error;
  }
}
