import { z } from 'zod';
import { find_user_id } from '../accounts/sessions.ts';
import { transaction } from '../database.ts';
import { json, query, refusal } from '../input.ts';
import type { Service } from '../service.ts';
import { is_uploaded } from '../uploads/uploads.ts';
import { is_member, member_work, membership } from './work_members.ts';
import { add_version, create_work_tables, date_desc, in_seconds } from './work_store.ts';

/** The editor falls back to older documents when the newest cannot be opened. */
const SOURCE_URLS = 10;

const id = z.union([z.string(), z.number()]).transform(String);
const name = z.string().max(200);
const saved_work = {
  work_id: id.nullish(),
  name,
  work_url: z.string(),
  preview: z.string().max(2000).default(''),
  orientation: z.int(),
  sample_id: id.default(''),
  version: z.string().max(20),
  work_source_label: z.int(),
  parent_id: id.nullish(),
  save_type: z.int(),
  /** Earlier versions of the work that were sent without an answer. */
  unanswered_urls: z.array(z.string()).default([]),
};

/** Saving and opening works. Every save stays as a version in the work's history. */
export const works: Service = ({ app, db, url, signed_in }) => {
  create_work_tables(db);

  app.get('/tavlon/work/checkname', signed_in, query({ name, work_id: id.optional() }), (c) => {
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

  app.post('/tavlon/r2/work', signed_in, json(saved_work), (c) => {
    const { work_id, name, work_url, preview, orientation, version, save_type, ...source } = c.req.valid('json');
    const { user_id } = c.var;
    const find_version = (url: string) =>
      db.get(
        `select v.id, work_id from work_versions v join works on works.id = work_id
         where url = ? and v.user_id = ? and deleted_at is null`,
        [url, user_id],
      );
    const late_urls = source.unanswered_urls.filter((late_url) => is_uploaded(db, url, late_url));
    const asked_id = work_id ?? late_urls.map(find_version).find(Boolean)?.work_id;
    // A sample, or a work that this database has never seen, is saved as a new work.
    const known =
      asked_id && db.get('select 1 from works where id = ?', asked_id)
        ? member_work(db, String(asked_id), user_id)
        : undefined;
    const is_author = (known?.user_id ?? user_id) === user_id;
    // A shared work would come back with the document that its editors had, and not with this one.
    if (known?.deleted_at && is_member(db, known.id, user_id)) throw refusal(422, '40204007');
    if (!is_uploaded(db, url, work_url)) throw refusal(422, '40204012');
    // By this an editor can tell that the user has saved the work in another window since.
    const url_before = (work_id: number, version_id = Number.MAX_SAFE_INTEGER) => {
      const before = `select url, user_id from work_versions
        where work_id = ? and id < ? and url not in (select value from json_each(?)) order by id desc limit 1`;
      const replaced = db.get(before, [work_id, version_id, JSON.stringify(late_urls)]);
      return replaced?.user_id === user_id ? replaced.url : undefined;
    };
    // A request whose answer got lost comes again. That must make no second work, and gets the same answer.
    const stored = find_version(work_url);
    if (stored && stored.work_id === (known?.id ?? stored.work_id))
      return c.json({ id: stored.work_id, replaced_url: url_before(Number(stored.work_id), Number(stored.id)) });
    const replaced_url = known && url_before(known.id);
    const now = Date.now();
    const add_work = () =>
      db.run('insert into works(user_id, sample_id, work_source_label, parent_id) values(?, ?, ?, ?)', [
        user_id,
        source.sample_id,
        source.work_source_label,
        source.parent_id ?? null,
      ]);
    const id = transaction(db, () => {
      const id = known?.id ?? Number(add_work().lastInsertRowid);
      // A work that is saved again comes back from the recycle bin.
      db.run(
        'update works set name = ?, preview = ?, orientation = ?, version = ?, updated_at = ?, deleted_at = null where id = ?',
        [is_author ? name : (known?.name ?? name), preview || (known?.preview ?? ''), orientation, version, now, id],
      );
      // One that is still on its way must not come on top.
      for (const url of [...late_urls.filter((late_url) => !find_version(late_url)), work_url])
        add_version(db, { work_id: id, user_id, url, name, version, save_type });
      return id;
    });
    return c.json({ id, replaced_url });
  });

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
        avatual_url: '',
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
