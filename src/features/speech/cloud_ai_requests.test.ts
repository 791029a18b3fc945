import axios, { AxiosError, type AxiosResponse } from 'axios';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { dialog_state } from '#app/store/dialog_state.ts';
import { remove_toast, toast_state } from '#app/store/toast_state.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { get_text2audio_url, recognize_speech } from './cloud_ai_requests.ts';
import { translate_text } from './translation.ts';

vi.mock('#runtime/control/run_control.ts', () => ({ stop_if_running: vi.fn() }));
vi.mock('#app/reports/runtime_log.ts');
vi.mock('#app/desktop/desktop_bridge.ts');
vi.mock('#app/config/client_config.ts', () => ({ get_client_config: () => ({ creation_api: '' }) }));

app_store.install({ toast_state, dialog_state });
const request = vi.spyOn(axios, 'request');
const toasts = () => app_store.get_state().toast_state.toasts;
const refuse = (status: number, error_code?: string) =>
  request.mockRejectedValue(new AxiosError('', '', undefined, null, { status, data: { error_code } } as AxiosResponse));

beforeEach(() => {
  for (const { id } of toasts()) app_store.dispatch(remove_toast(id));
});

test.each([
  ['zh', '今天，天气很好。', '今天天气很好'],
  ['zh', '你好', '你好'],
  ['zh', '一，二，三！', '一二，三'],
  ['en', 'Yes, please.', 'Yes please.'],
])('in %s, "%s" is recognised as "%s"', async (language, heard, text) => {
  request.mockResolvedValue({ data: { err_msg: 'success.', result: [heard] } });
  expect(await recognize_speech('data:audio/wav;base64,AAAA', 3, language)).toBe(text);
  expect(request.mock.lastCall?.[0].data).toMatchObject({ speech: 'AAAA', lan: language });
});

test.each([
  [501, 'E_NOT_IMPLEMENTED', 'request_error/no_voice'],
  [503, '40203001', 'request_error/speech_service_fail'],
  [403, '40201002', 'request_error/speech_times_reach_limit'],
  [404, undefined, 'block_no_network'],
  [500, undefined, 'request_error/server_error'],
])('a refusal %i %s gives one notice, and no speech', async (status, code, notice) => {
  refuse(status, code);
  expect(await get_text2audio_url('hello')).toBe('');
  expect(toasts()).toMatchObject([{ content: notice }]);
});

test.each([
  ['a voice', () => get_text2audio_url('hello'), ''],
  ['a translation', () => translate_text('hello', 'french'), undefined],
])('whoever waits for %s goes on when no answer comes', async (_, ask, nothing) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const fail_after = (timeout = Number.POSITIVE_INFINITY) =>
    new Promise((_, fail) => timeout < 60_000 && setTimeout(fail, timeout, new AxiosError('', 'ETIMEDOUT')));
  request.mockImplementation(({ timeout }) => fail_after(timeout));
  const on_answer = vi.fn();
  ask().then(on_answer);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(on_answer).toHaveBeenCalledExactlyOnceWith(nothing);
  expect(toasts()).toMatchObject([{ content: 'request_error/timeout' }]);
});

test('a user who is signed out is asked to sign in, and the program stops', async () => {
  refuse(401, '40201001');
  await expect(recognize_speech('AAAA', 3, 'zh')).rejects.toThrow();
  expect(stop_if_running).toHaveBeenCalled();
  expect(app_store.get_state().dialog_state.display.sign_in).toBe(true);
});

test.each([
  ['学而时习之', 'wyw'],
  ['hello 你好', 'auto'],
])('"%s" is translated into Chinese from %s; an answer without a text is no translation', async (text, from) => {
  request.mockResolvedValue({ data: {} });
  expect(await translate_text(text, 'chinese')).toBeUndefined();
  expect(request.mock.lastCall?.[0].data).toEqual({ q: text, from, to: 'zh' });
  expect(toasts()).toMatchObject([{ content: 'request_error/translate_fail' }]);
});
