import { z } from 'zod';
import { type Database, migrate, transaction } from '../database.ts';
import { json, refusal } from '../input.ts';
import type { Service } from '../service.ts';
import { is_uploaded } from '../uploads/uploads.ts';
import { is_member, members_of } from '../works/work_members.ts';
import { in_seconds, own_work } from '../works/work_store.ts';
import { WORK_LABELS } from './work_labels.ts';

const RECENT_COVERS = 4;
/** `if_default_cover` of a cover that the author has chosen; the other is the work's screenshot. */
const CUSTOMIZED = 2;
const DEFAULT_COVERS = Array.from({ length: 8 }, (_, index) => `/asset/covers/${index + 1}.png`);

/** 200 characters, each of which may be an HTML entity. */
const escaped_text = z.string().max(200 * '&quot;'.length);
const release = {
  name: z.string().min(1).max(200),
  description: escaped_text,
  operation: escaped_text,
  labels: z.array(z.enum(WORK_LABELS.map(({ id }) => String(id)))).max(3),
  cover_url: z.string(),
  fork_enable: z.literal([0, 1]),
  if_default_cover: z.literal([1, 2]),
  user_labels: z.array(z.object({ id: z.coerce.number().int(), label: z.int().min(11).max(15) })).max(100),
  tpxc_url: z.string(),
  work_url: z.string(),
};
type Release = z.infer<z.ZodObject<typeof release>> & { published_at: number };

/** The latest first. */
export const releases_of = (db: Database, work_id: number, limit: number): Release[] =>
  db
    .all('select release from releases where work_id = ? order by id desc limit ?', [work_id, limit])
    .map((row) => JSON.parse(String(row.release)));

/** Publishing a work. Every release is kept; the latest is the published one. */
export const publishing: Service = ({ app, db, url, signed_in }) => {
  migrate(db, 'publishing', [
    `create table releases(
       id integer primary key autoincrement,
       work_id integer not null references works(id),
       release text not null
     );
     create index releases_by_work on releases(work_id)`,
  ]);

  app.put('/tavlon/r2/work/:id/publish', signed_in, json(release), (c) => {
    const work = own_work(db, c.req.param('id'), c.var.user_id);
    const release: Release = { ...c.req.valid('json'), published_at: Date.now() };
    // A shared one stays in the recycle bin. Any other comes back, as when it is saved again.
    if (work.deleted_at && is_member(db, work.id, c.var.user_id)) throw refusal(422, '40204007');
    if (![release.cover_url, release.tpxc_url, release.work_url].every((file) => is_uploaded(db, url, file)))
      throw refusal(422, '40204012');
    transaction(db, () => {
      db.run('insert into releases(work_id, release) values(?, ?)', [work.id, JSON.stringify(release)]);
      db.run('update works set published_status = 1, name = ?, deleted_at = null where id = ?', [
        release.name,
        work.id,
      ]);
    });
    return c.json({ id: work.id });
  });

  app.get('/tavlon/work/detail/:id', signed_in, (c) => {
    const work = own_work(db, c.req.param('id'), c.var.user_id);
    const [latest] = releases_of(db, work.id, 1);
    if (!latest) return c.json({ name: work.name, published_time: 0 });
    const { cover_url, fork_enable, if_default_cover } = latest;
    return c.json({
      // The published one, unless the author has renamed the work since: then the next update is to have that.
      name: work.name,
      cover_url,
      fork_enable,
      if_default_cover,
      work_labels: latest.labels,
      work_introduction: latest.description,
      operation_description: latest.operation,
      published_time: in_seconds(latest.published_at),
    });
  });

  // The co-editors, with the contribution that the latest release credits each with.
  app.get('/collaboration/user/:id', signed_in, (c) => {
    const work = own_work(db, c.req.param('id'), c.var.user_id);
    const credits = releases_of(db, work.id, 1)[0]?.user_labels ?? [];
    return c.json(
      members_of(db, work.id).map(({ coll_user_id: id, nickname, avatar_url }) => ({
        id,
        nickname,
        avatar_url,
        label: credits.find((credit) => credit.id === id)?.label,
      })),
    );
  });

  app.get('/tavlon/work/labels', (c) => c.json(WORK_LABELS));

  app.get('/tavlon/work/cover/defaultCovers', (c) => c.json({ items: DEFAULT_COVERS.map((path) => url + path) }));

  // The configuration's `default_preview`, which a work gets when its own cover could not be saved.
  app.get('/tavlon/default_preview.png', (c) => c.redirect(url + DEFAULT_COVERS[0]));

  app.get('/tavlon/work/cover/:id/recentCovers', signed_in, (c) => {
    const { id } = own_work(db, c.req.param('id'), c.var.user_id);
    // A screenshot, which differs a little in each release, is offered again anyway.
    const covers = db.all(
      `select release ->> 'cover_url' as url from releases where work_id = ? and release ->> 'if_default_cover' = ?
       group by url order by max(id) desc limit ?`,
      [id, CUSTOMIZED, RECENT_COVERS],
    );
    return c.json({ items: covers.map(({ url }) => url) });
  });

  // There is no community here that a work could be recommended to.
  app.post('/web/works/invite/recommend/:id', signed_in, (c) => c.body(null, 204));
};
