import { CV_TYPE_DICT, CvErrorCode, LIST_SIZE } from '#cloud_data';
import { type Database, migrate } from '../database.ts';
import { refusal } from '../input.ts';

/** `type` is a code of `CV_TYPE_DICT`. */
type Variable = { cvid: string; type: number; name: string };

const FIRST_CAPACITY = 3000;

/** Values are JSON texts. A cvid is unique within its work only: "Save as" gives the copy the same ones. */
export const create_cv_tables = (db: Database) =>
  migrate(db, 'cloud_variables', [
    `create table cloud_variables(
       work_id integer not null references works(id),
       cvid text not null,
       type integer not null,
       name text not null,
       value text not null,
       primary key(work_id, cvid)
     );
     create table private_values(
       work_id integer not null,
       cvid text not null,
       user_id integer not null references users(id),
       value text not null,
       primary key(work_id, cvid, user_id)
     );
     create table cloud_capacities(user_id integer primary key references users(id), capacity integer not null)`,
    `create table left_out_values(
       work_id integer not null,
       cvid text not null,
       type integer not null,
       value text not null,
       primary key(work_id, cvid, type)
     )`,
  ]);

/** Gives the work's id. Only its author manages a work's cloud data. */
export function managed_work(db: Database, work_id: string | number, user_id: number) {
  const work = db.get('select id from works where id = ? and user_id = ?', [work_id, user_id]);
  if (!work) throw refusal(403, CvErrorCode.NO_PERMISSION);
  return Number(work.id);
}

export const variables_of = (db: Database, work_id: number) =>
  db.all('select cvid, type, name from cloud_variables where work_id = ?', work_id) as Variable[];

/** One that was left out has its value again. */
export function add_variable(db: Database, work_id: number, { cvid, type, name }: Variable) {
  const earlier = 'select value from left_out_values where work_id = ? and cvid = ? and type = ?';
  const value = db.get(earlier, [work_id, cvid, type])?.value ?? (type === CV_TYPE_DICT.public_list ? '[]' : '0');
  db.run('insert into cloud_variables values(?, ?, ?, ?, ?) on conflict do update set name = excluded.name', [
    work_id,
    cvid,
    type,
    name,
    value,
  ]);
}

/** The work does without the variable. Another version may bring it back, with what the players have reached. */
export function leave_out_variable(db: Database, work_id: number, cvid: string) {
  const which = 'from cloud_variables where work_id = ? and cvid = ?';
  db.run(`insert or replace into left_out_values select work_id, cvid, type, value ${which}`, [work_id, cvid]);
  db.run(`delete ${which}`, [work_id, cvid]);
}

/** For one that comes back with another type. */
export function remove_variable(db: Database, work_id: number, cvid: string) {
  db.run('delete from left_out_values where work_id = ? and cvid = ?', [work_id, cvid]);
  db.run('delete from private_values where work_id = ? and cvid = ?', [work_id, cvid]);
  db.run('delete from cloud_variables where work_id = ? and cvid = ?', [work_id, cvid]);
}

/** What a work keeps. `n_variables` is the capacity that it takes. */
export function work_figures(db: Database, work_id: number) {
  const variables = variables_of(db, work_id);
  const count = (code: number) => variables.filter(({ type }) => type === code).length;
  const stored = db.get(
    `select count(distinct user_id) as n_players, count(*) as total_private_variables
     from private_values join cloud_variables using(work_id, cvid) where work_id = ?`,
    work_id,
  ) as { n_players: number; total_private_variables: number };
  const n_public_variables = count(CV_TYPE_DICT.public);
  const n_private_variables = count(CV_TYPE_DICT.private);
  const n_public_lists = count(CV_TYPE_DICT.public_list);
  const n_variables = n_public_variables + n_private_variables * (1 + stored.n_players) + n_public_lists * LIST_SIZE;
  return { n_variables, n_public_variables, n_private_variables, n_public_lists, ...stored };
}

/** The latest first. */
export const works_with_cloud_data = (db: Database, user_id: number) =>
  db.all(
    `select id, name, preview from works
     where user_id = ? and deleted_at is null and id in (select work_id from cloud_variables)
     order by updated_at desc, id desc`,
    user_id,
  ) as { id: number; name: string; preview: string }[];

export function account_figures(db: Database, user_id: number) {
  const works = works_with_cloud_data(db, user_id).map(({ id }) => work_figures(db, id));
  const sum = (key: keyof (typeof works)[number]) => works.reduce((total, work) => total + work[key], 0);
  const expanded = db.get('select capacity from cloud_capacities where user_id = ?', user_id);
  return {
    n_works: works.length,
    n_public_variables: sum('n_public_variables'),
    n_private_variable: sum('n_private_variables'),
    n_public_lists: sum('n_public_lists'),
    n_used: sum('n_variables'),
    total_capacity: Number(expanded?.capacity ?? FIRST_CAPACITY),
  };
}
