import { randomUUID } from 'node:crypto';
import { type Database, migrate, transaction } from '../database.ts';
import { bad_input, refusal } from '../input.ts';
import type { Material, MaterialType } from './catalogue.ts';

/** The page knows the default group by this name. */
const DEFAULT_NAME = '我的分组';
const MAX_GROUPS = 100;

type Group = { id: string; name: string };

/** `mall_id` is that of a collected copy's original. */
type Kept = { group_id: string; type: MaterialType; mall_id: string | null; material: Material };

/** The users' material groups and what is in them. Whatever belongs to another user is not found. */
export function open_group_store(db: Database) {
  migrate(db, 'materials', [
    `create table material_groups(
       id text primary key,
       user_id integer not null references users(id),
       name text not null,
       ordinal integer not null,
       updated_at integer not null
     );
     create table group_materials(
       id text primary key,
       group_id text not null references material_groups(id) on delete cascade,
       type text not null,
       mall_id text,
       material text not null
     );
     create index group_materials_by_group on group_materials(group_id)`,
    // What deleted groups have left behind: without foreign keys `on delete cascade` does nothing.
    'delete from group_materials where group_id not in (select id from material_groups)',
  ]);

  /** Later than every change before it, also within one millisecond. */
  const NOW = '(select coalesce(max(updated_at), 0) + 1 from material_groups)';
  const touch = (id: string) => db.run(`update material_groups set updated_at = ${NOW} where id = ?`, id);

  function insert_group(user_id: number, name: string) {
    const id = randomUUID();
    db.run(`insert into material_groups values(?, ?, ?, 0, ${NOW})`, [id, user_id, name]);
    return id;
  }

  /** The default group is made when it is first asked for. In the user's order it is always the first. */
  function groups_of(user_id: number, sort: 'ORDINAL' | 'UPDATED' = 'ORDINAL'): Group[] {
    if (!db.get('select 1 from material_groups where user_id = ?', user_id)) insert_group(user_id, DEFAULT_NAME);
    const order = sort === 'ORDINAL' ? 'ordinal' : 'updated_at desc';
    return db.all(`select id, name from material_groups where user_id = ? order by ${order}`, user_id) as Group[];
  }

  function own_group(user_id: number, id: string) {
    const group = groups_of(user_id).find((one) => one.id === id);
    if (!group) throw refusal(404, 'Group-Not-Found');
    return group;
  }

  function editable_group(user_id: number, id: string) {
    if (own_group(user_id, id).name === DEFAULT_NAME) throw bad_input();
    return id;
  }

  function check_name_is_free(user_id: number, name: string, own_id?: string) {
    if (groups_of(user_id).some((group) => group.name === name && group.id !== own_id))
      throw refusal(422, 'Group-Name-Repeat');
  }

  function place(others: Group[], id: string, index: number) {
    const ids = others.map((group) => group.id).toSpliced(Math.max(index, 1), 0, id);
    for (const [ordinal, one] of ids.entries())
      db.run('update material_groups set ordinal = ? where id = ?', [ordinal, one]);
  }

  /** Newest first. */
  function materials_of(user_id: number): Kept[] {
    const sql = `select group_id, type, mall_id, material from group_materials m
      join material_groups g on g.id = group_id where user_id = ? order by m.rowid desc`;
    return db.all(sql, user_id).map((row) => ({ ...row, material: JSON.parse(String(row.material)) }) as Kept);
  }

  function own_material(user_id: number, id: string) {
    const kept = materials_of(user_id).find(({ material }) => material.id === id);
    if (!kept) throw refusal(404, 'Material-Not-Found');
    return kept;
  }

  return {
    groups_of,
    own_group,
    materials_of,
    own_material,

    /** It comes right after the default group. */
    add_group: (user_id: number, name: string) =>
      transaction(db, () => {
        const others = groups_of(user_id);
        if (others.length >= MAX_GROUPS) throw refusal(422, 'Group-Number-Limit');
        check_name_is_free(user_id, name);
        const id = insert_group(user_id, name);
        place(others, id, 1);
        return id;
      }),

    rename_group(user_id: number, id: string, name: string) {
      check_name_is_free(user_id, name, editable_group(user_id, id));
      db.run('update material_groups set name = ? where id = ?', [name, id]);
    },

    sort_group(user_id: number, id: string, index: number) {
      const others = groups_of(user_id).filter((group) => group.id !== id);
      transaction(db, () => place(others, editable_group(user_id, id), index));
    },

    delete_group(user_id: number, id: string) {
      editable_group(user_id, id);
      transaction(db, () => {
        db.run('delete from group_materials where group_id = ?', id);
        db.run('delete from material_groups where id = ?', id);
      });
    },

    /** The group's copy has an id of its own. */
    add_material(group: Group, type: MaterialType, fields: Omit<Material, 'id'>, mall_id: string | null = null) {
      const material = { ...fields, id: randomUUID() };
      transaction(db, () => {
        db.run('insert into group_materials values(?, ?, ?, ?, ?)', [
          material.id,
          group.id,
          type,
          mall_id,
          JSON.stringify(material),
        ]);
        touch(group.id);
      });
      return material;
    },

    move_material: ({ material }: Kept, group: Group) =>
      transaction(db, () => {
        db.run('update group_materials set group_id = ? where id = ?', [group.id, material.id]);
        touch(group.id);
      }),

    delete_material: ({ material }: Kept) => db.run('delete from group_materials where id = ?', material.id),

    /** By mall material, over all users. */
    count_collections() {
      const rows = db.all(
        'select mall_id, count(*) as count from group_materials where mall_id is not null group by mall_id',
      );
      return new Map(rows.map(({ mall_id, count }) => [String(mall_id), Number(count)]));
    },
  };
}
