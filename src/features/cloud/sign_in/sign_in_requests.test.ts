// @vitest-environment page
import { readFileSync } from 'node:fs';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { load_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { tencent_widget } from '../account/testing/tencent_widget.ts';
import { check_login, logout } from '../account_session.ts';
import { action_set_user_info_state } from '../userinfo_state.ts';
import { login_by_password, send_sms_code } from './sign_in_requests.ts';
import { start_third_party_login } from './third_party_login.ts';

const PHONE = '13812345678';
const asked: string[] = [];
/** By the last part of the path; an answer with an `error_code` is a refusal. */
let answers: Record<string, object> = {};

beforeAll(async () => {
  await load_client_config(JSON.parse(readFileSync('resources/client_config.json', 'utf8')));
  vi.stubGlobal('fetch', async (url: string) => {
    const name = url.split('/').at(-1) ?? '';
    asked.push(name);
    const answer = answers[name] ?? {};
    return Response.json(answer, { status: 'error_code' in answer ? 401 : 200 });
  });
});
beforeEach(() => {
  asked.length = 0;
});

test('a login check before the start has ended asks the service all the same', async () => {
  answers = { profile: { error_code: 'E_0' } };
  const is_known = check_login();
  await vi.waitFor(() => expect(app_store.get_state().dialog_state.display.sign_in).toBe(true));
  app_store.dispatch(close_dialog({ dialog_type: 'sign_in' }));
  expect(await is_known).toBe(false);
});

test.each([
  ['no captcha', { rule: 'DEFAULT', ticket: 't' }, 0, ['v3', 'login']],
  ['an empty ticket', { rule: 'DEFAULT', ticket: '' }, 0, ['v3']],
  ['a solved captcha', { rule: 'TENCENT', appid: 'a' }, 0, ['v3', 'tencent', 'security']],
  ['a closed captcha', { rule: 'TENCENT', appid: 'a' }, 2, ['v3']],
])('signing in and sending a code with %s', async (_case, rule, ret, requests) => {
  answers = { v3: rule, tencent: { ticket: 't' } };
  vi.stubGlobal('TencentCaptcha', tencent_widget({ ret }));
  await login_by_password(PHONE, 'secret');
  expect(asked).toEqual(requests);
  expect(await send_sms_code(PHONE, 'login')).toBe(requests.length > 1);
});

test('a login message counts only from the opened window, at the community’s origin', async () => {
  answers = { profile: { id: 7 } };
  const popup = {} as Window;
  vi.spyOn(window, 'open').mockReturnValue(popup);
  const on_success = vi.fn();
  start_third_party_login('qq', on_success);
  const post = (source: Window, origin: string) =>
    window.dispatchEvent(new MessageEvent('message', { source, origin, data: '{"oauth_ticket":"t"}' }));
  post(window, 'https://community.tavlon.example');
  post(popup, 'https://stranger.example');
  post(popup, 'https://community.tavlon.example');
  await vi.waitFor(() => expect(on_success).toHaveBeenCalledWith({ id: 7 }));
  expect(asked).toEqual(['third-party', 'profile']);
});

test.each([
  [10000000, false],
  ['E_DOWN', true],
])('after a sign-out that is refused with %s the user is signed in: %s', async (error_code, is_login) => {
  answers = { logout: { error_code } };
  app_store.dispatch(action_set_user_info_state({ is_login: true }));
  await logout();
  expect(app_store.get_state().userinfo_state.is_login).toBe(is_login);
});
