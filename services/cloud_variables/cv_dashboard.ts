import { z } from 'zod';
import { CvErrorCode } from '#cloud_data';
import { paging, query, refusal } from '../input.ts';
import type { Service } from '../service.ts';
import { account_figures, managed_work, work_figures, works_with_cloud_data } from './cv_store.ts';

const PATH = '/tavlon/cv/dashboard';
const EXPANSION = 1000;
const MAX_CAPACITY = 8000;

/** How the cloud data of an author's works fills their capacity. */
export const cv_dashboard: Service = ({ app, db, signed_in }) => {
  app.get(`${PATH}/works`, signed_in, query({ page: z.coerce.number().int().min(1), limit: paging.limit }), (c) => {
    const { page, limit } = c.req.valid('query');
    const works = works_with_cloud_data(db, c.var.user_id).slice((page - 1) * limit, page * limit);
    return c.json(works.map((work) => ({ ...work, n_variables: work_figures(db, work.id).n_variables })));
  });

  app.get(`${PATH}/works/:id`, signed_in, (c) => {
    const id = managed_work(db, c.req.param('id'), c.var.user_id);
    return c.json({ ...db.get('select name, preview from works where id = ?', id), ...work_figures(db, id) });
  });

  app.delete(`${PATH}/works/:id/private-variables`, signed_in, (c) => {
    db.run('delete from private_values where work_id = ?', managed_work(db, c.req.param('id'), c.var.user_id));
    return c.json({});
  });

  // The figures are counted at every request, so there is nothing to correct.
  for (const path of ['summary', 'capacity/correction'])
    app.get(`${PATH}/${path}`, signed_in, (c) => c.json(account_figures(db, c.var.user_id)));

  app.post(`${PATH}/capacity/expand`, signed_in, (c) => {
    const total_capacity = account_figures(db, c.var.user_id).total_capacity + EXPANSION;
    if (total_capacity > MAX_CAPACITY) throw refusal(422, CvErrorCode.CAPACITY_LIMIT);
    db.run('insert or replace into cloud_capacities values(?, ?)', [c.var.user_id, total_capacity]);
    return c.json({ total_capacity });
  });
};
