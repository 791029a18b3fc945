import { type CloudValue, CV_TYPE_DICT, type CVType, type ListAction, update_list_by_action } from '#cloud_data';
import { exact_arithmetic } from '#vorn/exact_arithmetic';
import { avatar_of } from '../accounts/characters.ts';
import { type Database, transaction } from '../database.ts';
import { account_figures } from './cv_store.ts';

/** A list is read and written whole at each change, while everybody else waits. */
const MAX_LIST_ITEMS = 2000;

const has_room = (list: unknown[], { action, nth }: ListAction) =>
  list.length < MAX_LIST_ITEMS || action === 'delete' || (action === 'replace' && !(Number(nth) > list.length));

type Update = { cvid: string; value: CloudValue | null; action?: 'set' | 'inc' };

/** The values of one work as one player reads and writes them. An unknown cvid, or one of another type, is skipped. */
export function player_values(db: Database, work_id: number, user_id: number) {
  function read(cvid: string, type: CVType): unknown {
    const row = db.get('select value from cloud_variables where work_id = ? and cvid = ? and type = ?', [
      work_id,
      cvid,
      CV_TYPE_DICT[type],
    ]);
    return row ? JSON.parse(String(row.value)) : undefined;
  }

  const write = (cvid: string, value: unknown) =>
    db.run('update cloud_variables set value = ? where work_id = ? and cvid = ?', [
      JSON.stringify(value),
      work_id,
      cvid,
    ]);

  /** Once the author's capacity is used up, only those who have played before are kept. */
  function has_capacity() {
    if (db.get('select 1 from private_values where work_id = ? and user_id = ?', [work_id, user_id])) return true;
    const author = Number(db.get('select user_id from works where id = ?', work_id)?.user_id);
    const { n_used, total_capacity } = account_figures(db, author);
    return n_used < total_capacity;
  }

  return {
    list: () =>
      db
        .all(
          `select v.cvid, coalesce(p.value, v.value) as value from cloud_variables v
           left join private_values p on p.work_id = v.work_id and p.cvid = v.cvid and p.user_id = ?
           where v.work_id = ?`,
          [user_id, work_id],
        )
        .map(({ cvid, value }) => ({ cvid, value: JSON.parse(String(value)) })),

    /** Gives the new values. */
    update_public: (updates: Update[]) =>
      transaction(db, () =>
        updates.flatMap(({ cvid, value: given, action }) => {
          const before = read(cvid, 'public');
          if (before === undefined) return [];
          const sum = () => exact_arithmetic(Number(before ?? Number.NaN), Number(given ?? Number.NaN), 'ADD');
          const value = action === 'inc' ? sum() : given;
          write(cvid, value);
          return { cvid, value };
        }),
      ),

    /** Tells whether all were stored. */
    update_private(updates: Update[]) {
      if (!has_capacity()) return false;
      const known = updates.filter(({ cvid }) => read(cvid, 'private') !== undefined);
      transaction(db, () => {
        for (const { cvid, value } of known)
          db.run('insert or replace into private_values values(?, ?, ?, ?)', [
            work_id,
            cvid,
            user_id,
            JSON.stringify(value),
          ]);
      });
      return known.length === updates.length;
    },

    /** Gives the actions that were applied. */
    update_lists(actions_by_cvid: Record<string, ListAction[]>) {
      const applied = transaction(db, () =>
        Object.entries(actions_by_cvid).flatMap(([cvid, actions]) => {
          const list = read(cvid, 'public_list');
          if (!Array.isArray(list)) return [];
          const fitting = actions.filter((action) => {
            const is_applied = has_room(list, action);
            if (is_applied) update_list_by_action(list, action);
            return is_applied;
          });
          write(cvid, list);
          return [[cvid, fitting] as const];
        }),
      );
      return Object.fromEntries(applied);
    },

    /** The players whose value is a number, the highest first; of equal ones, who got there first. */
    ranking: (cvid: string, limit: number) =>
      db
        .all(
          `select cast(user_id as text) as identifier, nickname, cast(value as real) as value
         from private_values p join users on users.id = user_id
         where work_id = ? and cvid = ? and json_type(p.value) in ('integer', 'real')
         order by 3 desc, p.rowid limit ?`,
          [work_id, cvid, limit],
        )
        .map((player) => ({ ...player, avatar_url: avatar_of(Number(player.identifier)) })),
  };
}
