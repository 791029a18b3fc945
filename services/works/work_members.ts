import { CollRole, type CollUser } from '#coll';
import { avatar_of } from '../accounts/characters.ts';
import { type Database, migrate } from '../database.ts';
import { own_work, type Work } from './work_store.ts';

/** A work is co-edited when it has rows here; its author has one too. */
export const create_member_table = (db: Database) =>
  migrate(db, 'work_members', [
    `create table work_members(
       work_id integer not null references works(id),
       user_id integer not null references users(id),
       unique(work_id, user_id)
     );
     create index members_by_user on work_members(user_id)`,
  ]);

export const is_member = (db: Database, work_id: string | number, user_id = 0) =>
  db.get('select 1 from work_members where work_id = ? and user_id = ?', [work_id, user_id]) !== null;

/** As `own_work`, but a collaborator is admitted too. */
export const member_work = (db: Database, work_id: string | number, user_id: number | undefined) =>
  is_member(db, work_id, user_id)
    ? (db.get('select * from works where id = ?', work_id) as Work)
    : own_work(db, work_id, user_id);

/** How a work stands to a user who may open it. */
export const membership = (db: Database, work: Work, user_id: number | undefined) => ({
  is_coll_work: is_member(db, work.id, user_id),
  role: work.user_id === user_id ? CollRole.Author : CollRole.Collaborator,
});

/** In the order in which they came: the author first. */
export function members_of(db: Database, work_id: number) {
  const members = db.all(
    `select m.user_id as coll_user_id, nickname, iif(m.user_id = works.user_id, ?, ?) as role
     from work_members m join users on users.id = m.user_id join works on works.id = work_id
     where work_id = ? order by m.rowid`,
    [CollRole.Author, CollRole.Collaborator, work_id],
  ) as Omit<CollUser, 'avatar_url'>[];
  return members.map((member): CollUser => ({ ...member, avatar_url: avatar_of(member.coll_user_id) }));
}
