// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { auth, captcha, ERROR, init, U, VelmoraRequest } from './account_sdk.ts';
import { tencent_widget } from './testing/tencent_widget.ts';

const host = { tarsk: 'https://accounts.example', platform: 'https://open.example' };
/**
 * Without `refresh` the refresh token is undefined, as in an answer that brings only a new access
 * token.
 */
const tokens = (access: string, refresh?: string) => ({
  access: { token: access, type: 'Bearer', expires_in: 60 },
  refresh: { token: refresh, expires_in: 600 },
});

/**
 * The calls in the order they were made. The array is emptied in place before each test.
 */
const sent: { path?: string; authorization: string | null; body?: Record<string, unknown> }[] = [];
/** The service gives these answers, one after the other. */
function answer_with(...answers: [status: number, body: unknown][]) {
  vi.stubGlobal('fetch', async (url: string, { headers, body }: { headers: Headers; body?: string }) => {
    sent.push({
      path: url.split('/').at(-1),
      authorization: headers.get('authorization'),
      body: body && JSON.parse(body),
    });
    // Status 0, or a call beyond the prepared answers, fails the way fetch does without a network.
    const [status, data] = answers.shift() ?? [];
    if (!status) throw new TypeError('Failed to fetch');
    return Response.json(data, { status });
  });
}

function start(config: Parameters<typeof init>[0] = {}) {
  // The environment is set first, so that it is in place when `auth.init` builds its instance.
  init({ env: 'api-test', domain: '', host, ...config });
  return auth.init({ pid: 'editor', product_code: 'tavlon', platform: 'web' });
}

beforeEach(() => {
  sent.length = 0;
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // A map per test replaces the page's cookies, so no token leaks from one test into the next.
  const jar = new Map<string, string>();
  const get = () => [...jar].map((pair) => pair.join('=')).join('; ');
  function set(text: string) {
    // The first two parts are the name and the value: "a=b; path=/" gives "a" and "b". A value
    // with "=" in it would be cut short.
    const [name = '', value = ''] = text.split(/[=;]/);
    // A negative max-age deletes the cookie, as it does in a browser.
    if (text.includes('max-age=-')) jar.delete(name);
    else jar.set(name, value);
  }
  Object.defineProperty(document, 'cookie', { configurable: true, get, set });
});

// Text codes pass through, the number 10000000 turns into 43 with a message of its own, and
// `catastrophe.error` arrives as `error_body`. The last row has no answer at all.
test.each([
  [{ error_code: 'AC3_23' }, { error_code: ERROR.SEND_CAPTCHA_TOO_FRUQUENTLY }],
  [{ error_code: 10000000 }, { error_code: 43, message: 'Access token is invalid.' }],
  [
    { error_code: 'E_0', catastrophe: { error: 'why' } },
    { error_code: 'E_0', error_body: 'why' },
  ],
  [undefined, { error_code: ERROR.REQUEST_ERROR }],
])('the refusal %o becomes the error %o', async (body, error) => {
  answer_with(body ? [403, body] : [0, undefined]);
  await expect(start().get_profile()).rejects.toMatchObject(error);
});

test('a refused token is refreshed once, and a missing refresh token leaves the old one', async () => {
  // Without `auth_version` the transport would send the calls with neither a token nor a retry.
  const calls = start({ auth_version: '1' });
  const refused: [number, unknown] = [401, { error_code: 10000000 }];
  // The answers serve, in order, the login, the refused profile, the refresh and the second
  // profile, which is refused again. That last refusal has to reach the caller instead of starting
  // another refresh.
  answer_with([200, { auth: { token: tokens('old', 'lasting') } }], refused, [200, tokens('new')], refused);
  await calls.login_account('child', 'secret');
  await expect(calls.get_profile()).rejects.toMatchObject({ error_code: ERROR.TOKEN_INVALID });
  // The login is skipped. An array must match in length too, so this also proves that nothing was
  // sent after the second profile call.
  expect(sent.slice(1)).toMatchObject([
    { path: 'profile', authorization: 'Bearer old' },
    { path: 'refresh', body: { refresh_token: 'lasting' } },
    { path: 'profile', authorization: 'Bearer new' },
  ]);
  expect(U.get_cookie('api-test-refresh-token')).toBe('lasting');
});

// Code 10000001 on a refresh discards the tokens, while a 401 without a code keeps them.
test.each([
  [{ error_code: 10000001 }, 'NO_TOKEN'],
  [{}, 'ACCESS_EXIST'],
])('after a refresh that fails with %o the tokens are: %s', async (body, state) => {
  const { token } = start();
  token.set(tokens('a', 'r'));
  answer_with([401, body]);
  await expect(token.refresh()).rejects.toThrow();
  expect(token.check()).toBe(state);
});

test('a token goes to the maker’s hosts alone, and values in URLs are encoded', async () => {
  const calls = start({ auth_version: '1', domain: '.maker.example' });
  calls.token.set(tokens('a', 'r'));
  answer_with([200, {}], [200, {}]);
  const get = (url: string) => calls.request_with_token({ method: 'GET', url });
  // Each address fails for another reason: the first merely begins like an own origin, the second
  // ends in the domain's letters without a dot before them, and the third is not https.
  for (const foreign of [
    'https://accounts.example.evil.example/',
    'https://evilmaker.example/',
    'http://maker.example/',
  ])
    await expect(get(foreign)).rejects.toMatchObject({ error_code: ERROR.ILLEGAL_OPERATION });
  await get(`${host.platform}/own`);
  await get('https://works.maker.example/works');
  // Two entries in all: the refused addresses never got as far as fetch.
  expect(sent).toMatchObject(['own', 'works'].map((path) => ({ path, authorization: 'Bearer a' })));
  expect(new VelmoraRequest().get_complete_url('/a', { q: 'x&y=1', empty: '' })).toBe(`${host.tarsk}/a?q=x%26y%3D1`);
});

test.each([
  ['check_phone_number', '19123456789', '12123456789'],
  ['check_password', 'a"[]\\-_1', "secret'1"],
  ['check_username', 'a12345', 'a1234'],
  ['check_nickname', '字'.repeat(20), 'a☁'],
  ['check_fullname', 'Al Bob', 'Al  Bob'],
  ['validate_email_address', 'a@b.co.uk', 'a@B.com'],
] as const)('%s takes %s and refuses %s', (check, good, bad) => {
  U[check](good);
  // For a password only the start of the message is compared; the other checks must quote the
  // refused value.
  expect(() => U[check](bad)).toThrow(check === 'check_password' ? /^Invalid password, / : `"${bad}"`);
});

test.each([
  [{ ret: 0, ticket: 'vendor', randstr: 'r' }, 'success_callback', ['ours', 'app']],
  [{ ret: 1 }, 'fail_callback', []],
  [{ ret: 2 }, 'close_callback', []],
] as const)('a vendor’s captcha that ends with %o calls %s', async (result, called, args) => {
  start();
  // The first answer is the rule that selects the vendor, the second the ticket from the exchange.
  // The caller must receive "ours", not the widget's own "vendor".
  answer_with([200, { rule: 'TENCENT', appid: 'app' }], [200, { ticket: 'ours' }]);
  vi.stubGlobal('TencentCaptcha', tencent_widget(result));
  const callbacks = { success_callback: vi.fn(), fail_callback: vi.fn(), close_callback: vi.fn() };
  const widget = await new captcha.VelmoraCaptcha({ pid: 'editor' }).get_captcha({ identity: 'child', ...callbacks });
  await widget?.init();
  widget?.show();
  await vi.waitFor(() => expect(callbacks[called]).toHaveBeenCalledWith(...args));
  // Counts over all three callbacks, so a second one firing beside the expected one fails the
  // test.
  expect(Object.values(callbacks).flatMap(({ mock }) => mock.calls)).toHaveLength(1);
});
