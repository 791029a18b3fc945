import { io } from 'socket.io-client';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { start_test_services, type TestServices } from '../testing.ts';

const phone_number = '13812345678';
afterEach(() => void vi.useRealTimers());

/** Keeps its cookie as a browser does. Each call gives the answer's body, or its error code. */
function create_client({ url }: TestServices, language = 'en') {
  let cookie = '';
  return async (path: string, body?: object, method = body ? 'POST' : 'GET') => {
    const headers = { cookie, 'content-type': 'application/json', 'accept-language': language };
    const response = await fetch(`${url}/tarsk/v3/web/accounts/${path}`, {
      method,
      headers,
      body: JSON.stringify(body),
    });
    // A cookie that the server takes back is kept, as a thief would.
    if (path !== 'logout') cookie = response.headers.get('set-cookie')?.split(';')[0] ?? cookie;
    const answer = await response.json().catch(() => ({}));
    return answer.error_code ?? answer;
  };
}

async function register(services: TestServices, language?: string) {
  const call = create_client(services, language);
  await call('captcha/register/phone/with-agreement', { phone_number });
  const captcha = services.codes.get(phone_number);
  await call('register/phone/with-agreement', { phone_number, captcha, password: 'first-one' });
  return call;
}

test.each([
  ['zh', '粉色小猫'],
  ['zh-Hant', '粉色小貓'],
  ['fr', 'Pink Cat'],
])('a new user whose editor speaks %s is called %s', async (language, nickname) => {
  await using services = await start_test_services([]);
  const call = await register(services, language);
  expect(await call('profile')).toMatchObject({ nickname });
});

test('a nickname signs in as the phone number does, unless two users have it', async () => {
  let rename = (_: string) => {};
  await using services = await start_test_services([], ({ db }) => {
    rename = (nickname) => void db.run('update users set nickname = ? where id = 2', nickname);
  });
  await register(services);
  services.add_user();
  const sign_in = (identity: string, password = 'first-one') =>
    create_client(services)('login', { identity, password });
  expect(await sign_in(' pink cat')).toMatchObject({ user_info: { id: 1 } });
  expect([await sign_in('Pink Cat', 'second1'), await sign_in('')]).toEqual(['AC3_2', 'AC3_2']);
  rename('Pink Cat');
  expect(await sign_in('Pink Cat')).toBe('AC3_2');
});

test('signing out and resetting the password end sessions; only the new password signs in', async () => {
  await using services = await start_test_services([]);
  const first = await register(services);
  expect(await first('captcha/register/phone/with-agreement', { phone_number })).toBe('AC3_0');

  const second = create_client(services);
  await second('login', { identity: phone_number, password: 'first-one' });
  await second('logout', {});
  expect([await second('profile'), (await first('profile')).id]).toEqual(['E_0', 1]);

  await second('captcha/password/reset', { phone_number });
  const { ticket } = await second('captcha/password/check', {
    phone_number,
    captcha: services.codes.get(phone_number),
  });
  const reset = (password: string) =>
    second('password/reset', { ticket, password, confirm_password: password }, 'PATCH');
  expect([await reset('second1'), await reset('third11')]).toEqual([{}, 'AC3_27']);
  expect(await first('profile')).toBe('E_0');
  expect(await second('login', { identity: phone_number, password: 'first-one' })).toBe('AC3_2');
  expect(await second('login', { identity: phone_number, password: 'second1' })).toHaveProperty('user_info');
});

test('a reset password ends the connections of whoever was signed in', async () => {
  await using services = await start_test_services([], ({ open_socket }) => {
    open_socket('/who').on('connection', (socket) => socket.emit('user', socket.data.user_id ?? 'nobody'));
  });
  const user = services.add_user();
  const others = services.add_user();
  const heard = [user, others].map(({ headers }) => {
    const options = { path: '/who', transports: ['websocket'], forceNew: true, extraHeaders: headers };
    const socket = io(services.url, options);
    onTestFinished(() => void socket.close());
    const users: unknown[] = [];
    socket.on('user', (id) => users.push(id));
    return users;
  });
  await expect.poll(() => heard).toEqual([[user.id], [others.id]]);

  const call = create_client(services);
  const { phone_number } = user;
  await call('captcha/password/reset', { phone_number });
  const captcha = services.codes.get(phone_number);
  const { ticket } = await call('captcha/password/check', { phone_number, captcha });
  await call('password/reset', { ticket, password: 'second1', confirm_password: 'second1' }, 'PATCH');
  await expect.poll(() => heard).toEqual([[user.id, 'nobody'], [others.id]]);
});

test('a code serves one purpose, once, for five tries and ten minutes', async () => {
  await using services = await start_test_services([]);
  const call = await register(services);
  vi.useFakeTimers({ toFake: ['performance'] });
  const send = async () => (await call('captcha/login/post-process', { phone_number })) as unknown;
  const sign_in = (captcha = services.codes.get(phone_number)) =>
    call('phone/login/post-process', { phone_number, captcha });

  expect(await call('captcha/login/post-process', { phone_number: '13000000000' })).toBe('AC3_1');
  expect([await send(), await send()]).toEqual([{}, 'AC3_23']);
  expect(await call('captcha/password/check', { phone_number, captcha: services.codes.get(phone_number) })).toBe(
    'AC3_13',
  );
  expect(await sign_in()).toHaveProperty('user_info');
  expect(await sign_in()).toBe('AC3_13');

  await send();
  for (let wrong = 0; wrong < 5; wrong++) await sign_in('wrong');
  expect(await sign_in()).toBe('AC3_13');

  vi.advanceTimersByTime(60_000);
  expect(await send()).toEqual({});
  vi.advanceTimersByTime(600_000);
  expect(await sign_in()).toBe('AC3_13');
});
