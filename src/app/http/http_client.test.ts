import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { ui_config_variants } from '#app/config/ui_config_variants.ts';
import { app_store } from '#app/store/app_store.ts';
import { init_ui_config } from '#app/store/common_state.ts';
import { remove_toast } from '#app/store/toast_state.ts';
import { http_request } from './http_client.ts';
import { was_told } from './told_errors.ts';

const reports = vi.hoisted(() => [] as string[]);
vi.mock('#app/reports/runtime_log.ts', () => ({ report_runtime_log: (code: string) => reports.push(code) }));

const toasts = () => app_store.get_state().toast_state.toasts;
beforeEach(() => {
  reports.length = 0;
  for (const { id } of toasts()) app_store.dispatch(remove_toast(id));
  app_store.dispatch(init_ui_config(ui_config_variants.tavlon4 as never));
  vi.stubGlobal('navigator', { userAgent: 'electron_for_tavlon4' });
});

/** Sends a request whose answer has the status, or whose connection ends with the client's error code. */
function send(outcome: number | string, options = {}) {
  const adapter = async (config: never) => {
    const response = { status: Number(outcome), data: { error_code: 'x' }, statusText: '', headers: {}, config };
    if (outcome === 200) return response;
    throw typeof outcome === 'string' ? new AxiosError('', outcome) : new AxiosError('', '', config, null, response);
  };
  return http_request({ url: 'https://api.example/a', adapter: adapter as never }, options).then(
    () => 'the body',
    (error) => (was_told(error) ? 'a told error' : 'an error'),
  );
}

test.each([
  [200, {}, 'the body', undefined, undefined],
  [400, {}, 'a told error', 'REQUEST_400_ERROR', 'request_error/bad_request'],
  [401, {}, 'an error', 'REQUEST_401_ERROR', undefined],
  [403, {}, 'an error', 'REQUEST_403_ERROR', undefined],
  [404, {}, 'a told error', 'REQUEST_UNKNOWN_ERROR', 'request_error/unknown_error'],
  [404, { caller_tells: true }, 'an error', undefined, undefined],
  [422, {}, 'an error', 'REQUEST_422_ERROR', undefined],
  [500, {}, 'a told error', 'REQUEST_500_ERROR', 'request_error/server_error'],
  [502, {}, 'a told error', 'REQUEST_502_ERROR', 'request_error/server_connection_error'],
  ['ERR_NETWORK', {}, 'a told error', 'REQUEST_NETWORK_ERROR', 'bad_network_notice'],
  ['ETIMEDOUT', {}, 'a told error', 'REQUEST_TIMEOUT', 'request_error/timeout'],
  ['ERR_OTHER', {}, 'a told error', 'REQUEST_UNKNOWN_ERROR', 'request_error/unknown_error'],
])('%s with %o gives the caller %s, reports %s and shows %s', async (outcome, options, result, code, toast) => {
  expect(await send(outcome, options)).toBe(result);
  expect(reports).toEqual(code ? [code] : []);
  expect(toasts().map(({ content }) => content)).toEqual(toast ? [toast] : []);
});

test.each(['ETIMEDOUT', 404])('in offline mode %s is not talked about', async (outcome) => {
  app_store.dispatch(init_ui_config(ui_config_variants.tavlon4_desktop_offline as never));
  expect(await send(outcome)).toBe('an error');
  expect([...reports, ...toasts()]).toEqual([]);
});
