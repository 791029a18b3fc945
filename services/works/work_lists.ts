import { z } from 'zod';
import { paging, query } from '../input.ts';
import { releases_of } from '../publishing/publishing.ts';
import type { Service } from '../service.ts';
import { membership } from './work_members.ts';
import { date_desc, in_seconds, own_work, type Work } from './work_store.ts';

const filter = {
  ...paging,
  /** 1 published, 2 unpublished, 3 all. */
  published_status: z.enum(['1', '2', '3']),
  /** 1 all, else the generation of the editor. */
  version_no: z.enum(['1', '3', '4']),
  name: z.string().default(''),
};

const MATCHING = `from works where (user_id = :user or id in (select work_id from work_members where user_id = :user))
  and deleted_at is null and instr(plain(name), plain(:name))
  and (:status = '3' or (published_status = 1) = (:status = '1'))
  and (:generation = '1' or (version = '') = (:generation = '3'))`;

const list_item = ({ id, name, preview, orientation, published_status, version, updated_at }: Work) => ({
  id,
  name,
  preview_url: preview,
  orientation,
  published_status,
  version,
  date_desc: date_desc(updated_at),
  updated_time: in_seconds(updated_at),
});

/** The works that a user has made or co-edits, the latest first, and what the lists do with them. */
export const work_lists: Service = ({ app, db, signed_in }) => {
  app.get('/tavlon/:api{r2|v4}/work/ide/list', signed_in, query(filter), (c) => {
    const { published_status, version_no, name, offset, limit } = c.req.valid('query');
    const values = { ':user': c.var.user_id, ':name': name, ':status': published_status, ':generation': version_no };
    const page = db.all(`select * ${MATCHING} order by updated_at desc, id desc limit :limit offset :offset`, {
      ...values,
      ':limit': limit,
      ':offset': offset,
    }) as Work[];
    const items = page.map((work) => ({
      ...list_item(work),
      cover_url: releases_of(db, work.id, 1)[0]?.cover_url ?? '',
      ...membership(db, work, c.var.user_id),
    }));
    return c.json({ items, total: db.get(`select count(*) as n ${MATCHING}`, values)?.n });
  });

  for (const path of ['/tavlon/common/work/:id/temporarily', '/tarsk/work/:id/temporarily'] as const)
    app.delete(path, signed_in, (c) => {
      const { id } = own_work(db, c.req.param('id'), c.var.user_id);
      db.run('update works set deleted_at = ? where id = ?', [Date.now(), id]);
      return c.json({});
    });

  app.put('/web/works/r2/unpublish/:id', signed_in, (c) => {
    db.run('update works set published_status = 0 where id = ?', own_work(db, c.req.param('id'), c.var.user_id).id);
    return c.json({});
  });
};
