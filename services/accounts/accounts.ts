import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { z } from 'zod';
import { has_seen_a_course } from '../courses.ts';
import { transaction } from '../database.ts';
import { json, refusal } from '../input.ts';
import { plain_text } from '../plain_text.ts';
import type { Service } from '../service.ts';
import { avatar_of, first_nickname } from './characters.ts';
import { limit_tries } from './limit_tries.ts';
import { hash_password, is_password } from './passwords.ts';
import { create_session, end_session, find_user_id, SESSION_AGE, SESSION_COOKIE } from './sessions.ts';
import { CODE_LIFETIME, create_verification_codes, type Purpose } from './verification_codes.ts';

type User = { id: number; nickname: string; password_hash: string | null; has_signed: number };

const AT = '/tarsk/v3/web/accounts';
const phone_number = z.string().regex(/^1[3-9]\d{9}$/);
/** The account service calls the verification code a captcha. */
const captcha = z.string();
const password = z.string().min(6).max(20);

const SEND_PATHS: Record<Purpose, string> = {
  login: 'captcha/login/post-process',
  register: 'captcha/register/phone/with-agreement',
  reset: 'captcha/password/reset',
};

const user_info = ({ id, nickname }: User) => ({ id, nickname, avatar_url: avatar_of(id) });

/** Registration, sign-in and password reset. A phone number is only an account's name here: no message goes to it. */
export const accounts: Service = ({ app, db, url, signed_in, deliver_code, end_connections }) => {
  const codes = create_verification_codes(deliver_code);
  const limited = limit_tries();
  const reset_tickets = new Map<string, { user_id: number; expires_at: number }>();

  const by_id = (id: number) => db.get('select * from users where id = ?', id) as User;
  const by_phone = (phone: string) => db.get('select * from users where phone_number = ?', phone) as User | null;
  /** Early accounts can share a nickname: it then names none of them. */
  function by_nickname(name: string) {
    const [user, other] = db.all('select * from users where plain(nickname) = ? limit 2', plain_text(name));
    return other ? undefined : (user as User | undefined);
  }
  function registered(phone: string) {
    const user = by_phone(phone);
    if (!user) throw refusal(403, 'AC3_1');
    return user;
  }
  function check_unregistered(phone: string) {
    if (by_phone(phone)) throw refusal(403, 'AC3_0');
  }

  function set_session_cookie(c: Context, token: string, maxAge: number) {
    // To the desktop window this server is another site.
    const is_same_site = new URL(c.req.header('origin') ?? url).hostname === new URL(url).hostname;
    const reach = is_same_site ? ({ sameSite: 'Strict' } as const) : ({ sameSite: 'None', secure: true } as const);
    setCookie(c, SESSION_COOKIE, token, { httpOnly: true, path: '/', maxAge, ...reach });
  }
  function sign_in(c: Context, user: User) {
    set_session_cookie(c, create_session(db, user.id), SESSION_AGE);
    return c.json({ user_info: user_info(user) });
  }

  // Whoever tries too often is refused, so there is no captcha to solve.
  app.post('/captcha/rule/v3', (c) => c.json({ rule: 'DEFAULT', appid: '', ticket: 'none' }));
  app.get(`${AT}/agreements`, (c) => c.json([{ id: 1 }]));

  for (const [purpose, path] of Object.entries(SEND_PATHS))
    app.post(`${AT}/${path}`, limit_tries(), json({ phone_number }), (c) => {
      const { phone_number } = c.req.valid('json');
      if (purpose === 'register') check_unregistered(phone_number);
      else registered(phone_number);
      codes.send(phone_number, purpose as Purpose);
      return c.body(null, 204);
    });

  app.post(`${AT}/register/phone/with-agreement`, limited, json({ phone_number, captcha, password }), async (c) => {
    const { phone_number, captcha, password } = c.req.valid('json');
    codes.redeem(phone_number, 'register', captcha);
    const hash = await hash_password(password);
    check_unregistered(phone_number);
    const tag = c.req.header('accept-language');
    const language = tag === 'zh-Hant' ? 'tw' : tag?.startsWith('zh') ? 'zh' : 'en';
    transaction(db, () => {
      const insert = 'insert into users(phone_number, nickname, password_hash) values(?, ?, ?)';
      const id = Number(db.run(insert, [phone_number, '', hash]).lastInsertRowid);
      db.run('update users set nickname = ? where id = ?', [first_nickname(id, language), id]);
    });
    return sign_in(c, registered(phone_number));
  });

  app.post(`${AT}/phone/login/post-process`, limited, json({ phone_number, captcha }), (c) => {
    const { phone_number, captcha } = c.req.valid('json');
    const user = registered(phone_number);
    codes.redeem(phone_number, 'login', captcha);
    return sign_in(c, user);
  });

  app.post(`${AT}/login`, limited, json({ identity: z.string(), password: z.string().max(100) }), async (c) => {
    const { identity, password } = c.req.valid('json');
    const user = by_phone(identity.trim()) ?? by_nickname(identity.trim());
    if (!user?.password_hash || !(await is_password(password, user.password_hash))) throw refusal(403, 'AC3_2');
    return sign_in(c, user);
  });

  app.post(`${AT}/logout`, (c) => {
    end_session(db, getCookie(c, SESSION_COOKIE) ?? '');
    set_session_cookie(c, '', 0);
    return c.body(null, 204);
  });

  app.post(`${AT}/captcha/password/check`, limited, json({ phone_number, captcha }), (c) => {
    const { phone_number, captcha } = c.req.valid('json');
    const user = registered(phone_number);
    codes.redeem(phone_number, 'reset', captcha);
    const ticket = randomUUID();
    reset_tickets.set(ticket, { user_id: user.id, expires_at: Date.now() + CODE_LIFETIME });
    return c.json({ ticket });
  });

  app.patch(`${AT}/password/reset`, json({ ticket: z.string(), password, confirm_password: password }), async (c) => {
    const { ticket, password, confirm_password } = c.req.valid('json');
    if (password !== confirm_password) throw refusal(422, 'AC3_10');
    const reset = reset_tickets.get(ticket);
    reset_tickets.delete(ticket);
    if (!reset || reset.expires_at < Date.now()) throw refusal(403, 'AC3_27');
    const hash = await hash_password(password);
    transaction(db, () => {
      db.run('update users set password_hash = ? where id = ?', [hash, reset.user_id]);
      // Whoever knew the old password is signed out.
      db.run('delete from sessions where user_id = ?', reset.user_id);
    });
    end_connections(reset.user_id);
    return c.body(null, 204);
  });

  app.get(`${AT}/profile`, signed_in, (c) => c.json(user_info(by_id(c.var.user_id))));

  // Every start of the editor asks, so being signed out is an answer here and no error.
  app.get('/web/users/details', (c) => {
    const id = find_user_id(db, c.req.header('cookie'));
    if (!id) return c.body(null, 204);
    const user = by_id(id);
    const has_seen_primary_course = has_seen_a_course(db, id);
    return c.json({ ...user_info(user), has_signed: Boolean(user.has_signed), has_seen_primary_course });
  });

  app.post('/orlin/v3/user/level/signature', signed_in, (c) => {
    db.run('update users set has_signed = 1 where id = ?', c.var.user_id);
    return c.json({});
  });
};
