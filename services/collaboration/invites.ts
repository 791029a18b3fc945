import { randomInt } from 'node:crypto';
import { type Database, migrate } from '../database.ts';

/** Without those that look alike: children type codes off a friend's screen. */
const ALPHABET = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';
const CODE_LENGTH = 6;
const LIFETIME = 24 * 3600_000;

export const create_invite_tables = (db: Database) =>
  migrate(db, 'invites', [
    `create table invites(
       work_id integer primary key references works(id),
       code text unique not null,
       expires_at integer not null
     );
     create table barred_invitees(code text not null, user_id integer not null)`,
    `create table invite_codes(code text primary key, work_id integer not null references works(id), expires_at integer not null);
     insert into invite_codes select code, work_id, expires_at from invites;
     drop table invites`,
  ]);

export function delete_invite(db: Database, work_id: number) {
  db.run('delete from barred_invitees where code in (select code from invite_codes where work_id = ?)', work_id);
  db.run('delete from invite_codes where work_id = ?', work_id);
}

/** The work's code, good for a day from now on; a new one when it has none that admits everybody. */
export function invite_code_of(db: Database, work_id: number) {
  db.run('delete from invite_codes where expires_at <= ?', Date.now());
  db.run('delete from barred_invitees where code not in (select code from invite_codes)');
  const valid = db.get(
    `update invite_codes set expires_at = ?
     where work_id = ? and code not in (select code from barred_invitees) returning code`,
    [Date.now() + LIFETIME, work_id],
  );
  if (valid) return String(valid.code);
  for (;;) {
    const code = Array.from({ length: CODE_LENGTH }, () => ALPHABET[randomInt(ALPHABET.length)]).join('');
    if (db.run('insert or ignore into invite_codes values(?, ?, ?)', [code, work_id, Date.now() + LIFETIME]).changes)
      return code;
  }
}

/** Whoever was removed cannot come back with a code that they know; it goes on working for the others. */
export const bar_from_invite = (db: Database, work_id: number, user_id: number) =>
  db.run('insert into barred_invitees select code, ? from invite_codes where work_id = ?', [user_id, work_id]);

/** The id of the work to which this code admits this user. */
export function invited_work(db: Database, code: string, user_id: number) {
  const invite = db.get(
    `select work_id from invite_codes join works on works.id = work_id
     where code = :code and expires_at > :now and deleted_at is null
       and not exists (select 1 from barred_invitees where code = :code and user_id = :user)`,
    { ':code': code, ':now': Date.now(), ':user': user_id },
  );
  return invite ? Number(invite.work_id) : undefined;
}
