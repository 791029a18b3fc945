import { randomUUID } from 'node:crypto';
import { type Database, migrate } from '../database.ts';
import { raise_counter } from '../id_counters.ts';
import { refusal } from '../input.ts';

export type Work = {
  id: number;
  user_id: number;
  name: string;
  preview: string;
  orientation: number;
  sample_id: string;
  version: string;
  work_source_label: number;
  parent_id: string | null;
  published_status: number;
  /** In milliseconds, as all times in the tables. */
  updated_at: number;
  /** Set while the work is in the recycle bin. */
  deleted_at: number | null;
};

/** Lower ids belong to the samples. */
const FIRST_ID = 100_000;

export function create_work_tables(db: Database) {
  migrate(db, 'works', [
    `create table works(
       id integer primary key autoincrement,
       user_id integer not null references users(id),
       name text not null default '',
       preview text not null default '',
       orientation integer not null default 1,
       sample_id text not null default '',
       version text not null default '',
       work_source_label integer not null default 0,
       parent_id text,
       published_status integer not null default 0,
       updated_at integer not null default 0,
       deleted_at integer
     );
     create index works_by_user on works(user_id, updated_at);
     -- Lower ids belong to the samples.
     insert into sqlite_sequence values('works', 100000);
     create table work_versions(
       id integer primary key autoincrement,
       work_id integer not null references works(id),
       user_id integer not null references users(id),
       code text unique not null,
       url text not null,
       name text not null,
       version text not null,
       save_type integer not null,
       created_at integer not null
     );
     create index versions_by_work on work_versions(work_id)`,
  ]);
  raise_counter(db, 'works', FIRST_ID);
}

type NewVersion = { work_id: number; user_id: number; url: string; name: string; version: string; save_type: number };

/** A save in the work's history. */
export const add_version = (db: Database, { work_id, user_id, url, name, version, save_type }: NewVersion) =>
  db.run(
    'insert into work_versions(work_id, user_id, code, url, name, version, save_type, created_at) values(?, ?, ?, ?, ?, ?, ?, ?)',
    [work_id, user_id, randomUUID(), url, name, version, save_type, Date.now()],
  );

/** The work, also one in the recycle bin. Refuses the request unless it is this user's; by 401 the editor asks who it is. */
export function own_work(db: Database, work_id: string | number, user_id: number | undefined) {
  const work = db.get('select * from works where id = ?', work_id) as Work | null;
  if (!work) throw refusal(422, '40204002');
  if (work.user_id !== user_id) throw refusal(user_id ? 403 : 401, '40204003');
  return work;
}

export const in_seconds = (time: number) => Math.floor(time / 1000);

/** "Today", "Yesterday", "TDBY" for the day before yesterday, else "Earlier". */
export function date_desc(time: number) {
  const midnight = (date: Date) => date.setHours(0, 0, 0, 0);
  const days_ago = Math.round((midnight(new Date()) - midnight(new Date(time))) / (24 * 3600_000));
  return ['Today', 'Yesterday', 'TDBY'][days_ago] ?? 'Earlier';
}
