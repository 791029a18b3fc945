import { z } from 'zod';
import { avatar_of } from '../accounts/characters.ts';
import { find_user_id } from '../accounts/sessions.ts';
import { json, query, refusal } from '../input.ts';
import type { Service } from '../service.ts';
import { save_work, saved_work, work_id, work_name } from './save_work.ts';
import { member_work, membership } from './work_members.ts';
import { create_work_tables, date_desc, in_seconds } from './work_store.ts';

/** The editor falls back to older documents when the newest cannot be opened. */
const SOURCE_URLS = 10;

/** Saving and opening works. Every save stays as a version in the work's history. */
export const works: Service = ({ app, db, url, signed_in }) => {
  create_work_tables(db);

  app.get('/tavlon/work/checkname', signed_in, query({ name: work_name, work_id: work_id.optional() }), (c) => {
    const { name, work_id = '' } = c.req.valid('query');
    const owner = db.get('select user_id from works where id = ?', work_id)?.user_id;
    if (owner && owner !== c.var.user_id) throw refusal(403, '40100003');
    const others = db.all('select name from works where user_id = ? and id != ? and deleted_at is null', [
      c.var.user_id,
      work_id,
    ]);
    const taken = new Set(others.map((work) => work.name));
    let free = name;
    for (let n = 1; taken.has(free); n++) free = `${name.replace(/\(\d+\)$/, '')}(${n})`;
    return c.json({ name: free });
  });

  app.post('/tavlon/r2/work', signed_in, json(saved_work), (c) =>
    c.json(save_work({ db, url }, c.var.user_id, c.req.valid('json'))),
  );

  app.get('/tavlon/work/ide/load/:id', (c) => {
    const user_id = find_user_id(db, c.req.header('cookie'));
    const work = member_work(db, c.req.param('id'), user_id);
    if (work.deleted_at) throw refusal(422, '40204007');
    const versions = db.all('select url from work_versions where work_id = ? order by id desc limit ?', [
      work.id,
      SOURCE_URLS,
    ]);
    const { name, preview, published_status, work_source_label, parent_id, sample_id } = work;
    return c.json({
      name,
      preview,
      published_status,
      work_source_label,
      parent_id: parent_id ?? undefined,
      sample_id,
      source_urls: versions.map((version) => version.url),
      ide_type: 'TAVLON',
      updated_time: in_seconds(work.updated_at),
      ...membership(db, work, user_id),
    });
  });

  app.get('/tavlon/work/archive/:id', signed_in, (c) => {
    const work = member_work(db, c.req.param('id'), c.var.user_id);
    const versions = db.all(
      `select v.id as archive_id, code, version, save_type, name as work_name, user_id, nickname, created_at
       from work_versions v join users on users.id = user_id where work_id = ? order by v.id desc`,
      work.id,
    );
    return c.json(
      versions.map(({ created_at, ...version }) => ({
        ...version,
        avatual_url: avatar_of(Number(version.user_id)),
        ceation_at: in_seconds(Number(created_at)),
        date_desc: date_desc(Number(created_at)),
      })),
    );
  });

  app.post('/tavlon/work/tpx/decode', json({ code: z.string() }), (c) => {
    const version = db.get('select work_id, url from work_versions where code = ?', c.req.valid('json').code);
    if (!version) throw refusal(422, '40204002');
    member_work(db, Number(version.work_id), find_user_id(db, c.req.header('cookie')));
    return c.json({ tpx_url: version.url });
  });
};
