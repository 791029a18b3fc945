import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { migrate, transaction } from './database.ts';
import { bad_input, json, paging, query, refusal } from './input.ts';
import type { Service } from './service.ts';
import { is_uploaded } from './uploads/uploads.ts';

const GROUPS = '/web/backpacks/groups';
const MATERIALS = '/web/backpacks/materials';
const MAX_GROUPS = 50;

const name = z.string().min(1).max(100);

/** The actors that a user has collected, in groups. */
export const backpack: Service = ({ app, db, url, signed_in: require_user }) => {
  migrate(db, 'backpack', [
    `create table backpack_groups(
       id text primary key,
       user_id integer not null references users(id),
       name text not null,
       is_default integer not null,
       created_at integer not null,
       content_updated_at integer not null
     );
     create table backpack_materials(
       id text primary key,
       group_id text not null references backpack_groups(id) on delete cascade,
       name text not null,
       preview_url text not null,
       resource_url text not null,
       updated_at integer not null
     );
     create index materials_by_group on backpack_materials(group_id, updated_at)`,
  ]);

  /** The backpack has a code of its own for "not signed in". */
  const signed_in: typeof require_user = (c, next) =>
    require_user(c, next).catch(() => {
      throw refusal(401, 'User-Not-Authentication@User-Authorization');
    });

  function add_group(user_id: number, name: string, is_default: boolean) {
    const [id, now] = [randomUUID(), Date.now()];
    db.run('insert into backpack_groups values(?, ?, ?, ?, ?, ?)', [id, user_id, name, is_default, now, now]);
    return id;
  }
  function default_group(user_id: number) {
    const group = db.get('select id from backpack_groups where user_id = ? and is_default', user_id);
    return group ? String(group.id) : add_group(user_id, '', true);
  }
  function own_group(id: string, user_id: number) {
    const group = db.get('select is_default from backpack_groups where id = ? and user_id = ?', [id, user_id]);
    if (!group) throw refusal(404, 'Group-Not-Found');
    return { id, is_default: Boolean(group.is_default) };
  }
  function editable_group(id: string, user_id: number) {
    if (own_group(id, user_id).is_default) throw bad_input();
    return id;
  }
  function own_material(id: string, user_id: number) {
    const sql =
      'select 1 from backpack_materials m join backpack_groups g on g.id = group_id where m.id = ? and user_id = ?';
    if (!db.get(sql, [id, user_id])) throw refusal(404, 'Material-Not-Found');
    return id;
  }
  function check_name_is_free(name: string, user_id: number, group_id = '') {
    if (db.get('select 1 from backpack_groups where user_id = ? and name = ? and id != ?', [user_id, name, group_id]))
      throw refusal(422, 'Group-Name-Repeat@Zoduvezar-IZA');
  }
  const touch_group = (id: string) =>
    db.run('update backpack_groups set content_updated_at = ? where id = ?', [Date.now(), id]);

  app.get(GROUPS, signed_in, (c) => {
    default_group(c.var.user_id);
    const sql = 'select id, name, is_default, created_at, content_updated_at from backpack_groups where user_id = ?';
    return c.json(db.all(sql, c.var.user_id).map((group) => ({ ...group, is_default: Boolean(group.is_default) })));
  });

  app.post(GROUPS, signed_in, json({ name }), (c) => {
    const [{ name }, { user_id }] = [c.req.valid('json'), c.var];
    const count = Number(db.get('select count(*) as n from backpack_groups where user_id = ?', user_id)?.n);
    if (count >= MAX_GROUPS) throw refusal(422, 'Group-Number-Limit@Zoduvezar-IZA');
    check_name_is_free(name, user_id);
    return c.json({ id: add_group(user_id, name, false), name });
  });

  app.put(`${GROUPS}/:id`, signed_in, json({ name }), (c) => {
    const [{ name }, id] = [c.req.valid('json'), editable_group(c.req.param('id'), c.var.user_id)];
    check_name_is_free(name, c.var.user_id, id);
    db.run('update backpack_groups set name = ? where id = ?', [name, id]);
    return c.json({});
  });

  app.delete(`${GROUPS}/:id`, signed_in, (c) => {
    const id = editable_group(c.req.param('id'), c.var.user_id);
    transaction(db, () => {
      db.run('delete from backpack_materials where group_id = ?', id);
      db.run('delete from backpack_groups where id = ?', id);
    });
    return c.json({});
  });

  app.get('/web/v4/backpacks/materials/:id/materials', signed_in, query(paging), (c) => {
    const { offset, limit } = c.req.valid('query');
    const items = db.all(
      `select id, group_id, name, preview_url, resource_url from backpack_materials
       where group_id = ? order by updated_at desc, rowid desc limit ? offset ?`,
      [own_group(c.req.param('id'), c.var.user_id).id, limit, offset],
    );
    return c.json({ items });
  });

  app.post(MATERIALS, signed_in, json({ name, preview_url: z.string(), resource_url: z.string() }), (c) => {
    const { name, preview_url, resource_url } = c.req.valid('json');
    if (!is_uploaded(db, url, resource_url)) throw bad_input();
    const id = randomUUID();
    transaction(db, () => {
      const group_id = default_group(c.var.user_id);
      const values = [id, group_id, name, preview_url, resource_url, Date.now()];
      db.run('insert into backpack_materials values(?, ?, ?, ?, ?, ?)', values);
      touch_group(group_id);
    });
    return c.json({ id });
  });

  app.put(`${MATERIALS}/:id`, signed_in, query({ name: name.optional(), group_id: z.string().optional() }), (c) => {
    const [{ name, group_id }, id] = [c.req.valid('query'), own_material(c.req.param('id'), c.var.user_id)];
    transaction(db, () => {
      if (name) db.run('update backpack_materials set name = ? where id = ?', [name, id]);
      if (!group_id) return;
      touch_group(own_group(group_id, c.var.user_id).id);
      db.run('update backpack_materials set group_id = ?, updated_at = ? where id = ?', [group_id, Date.now(), id]);
    });
    return c.json({});
  });

  app.delete(`${MATERIALS}/:id`, signed_in, (c) => {
    db.run('delete from backpack_materials where id = ?', own_material(c.req.param('id'), c.var.user_id));
    return c.body(null, 204);
  });
};
