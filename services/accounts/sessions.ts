import { createHash, randomBytes } from 'node:crypto';
import { parse } from 'hono/utils/cookie';
import { type Database, migrate } from '../database.ts';
import { refusal } from '../input.ts';
import type { ServiceContext } from '../service.ts';

export const SESSION_COOKIE = 'tavlon_session';
/** In seconds. */
export const SESSION_AGE = 180 * 24 * 3600;

const digest = (token: string) => createHash('sha256').update(token).digest('hex');

/** Made before any service starts, so that each can refer to `users(id)`. */
export const create_account_tables = (db: Database) =>
  migrate(db, 'accounts', [
    `create table users(
       id integer primary key autoincrement,
       phone_number text unique not null,
       nickname text not null,
       password_hash text
     );
     create table sessions(
       token_hash text primary key,
       user_id integer not null references users(id),
       expires_at integer not null
     )`,
    'alter table users add has_signed integer not null default 0',
    // Of an account on a damaged page, a database without mirrors keeps only the number.
    `update users set nickname = 'Player ' || id where nickname = ''`,
  ]);

/** Gives the new session's token, of which only a digest is kept. */
export function create_session(db: Database, user_id: number) {
  const token = randomBytes(32).toString('base64url');
  db.run('insert into sessions values(?, ?, ?)', [digest(token), user_id, Date.now() + SESSION_AGE * 1000]);
  return token;
}

export const end_session = (db: Database, token: string) =>
  db.run('delete from sessions where token_hash = ?', digest(token));

/** Who is signed in, by a request's Cookie header. */
export function find_user_id(db: Database, cookies = '') {
  const token_hash = digest(parse(cookies)[SESSION_COOKIE] ?? '');
  const row = db.get('select user_id from sessions where token_hash = ? and expires_at > ?', [token_hash, Date.now()]);
  return row ? Number(row.user_id) : undefined;
}

export const require_user =
  (db: Database): ServiceContext['signed_in'] =>
  async (c, next) => {
    const user_id = find_user_id(db, c.req.header('cookie'));
    if (!user_id) throw refusal(401, 'E_0');
    c.set('user_id', user_id);
    await next();
  };
