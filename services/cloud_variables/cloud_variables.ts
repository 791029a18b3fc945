import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { CV_LIMITS, CV_TYPE_DICT, type CVType, CvErrorCode } from '#cloud_data';
import { transaction } from '../database.ts';
import { bad_input, json, refusal } from '../input.ts';
import type { Service } from '../service.ts';
import { cv_dashboard } from './cv_dashboard.ts';
import { cv_socket } from './cv_socket.ts';
import {
  add_variable,
  create_cv_tables,
  leave_out_variable,
  managed_work,
  remove_variable,
  variables_of,
} from './cv_store.ts';

const work_id = z.union([z.string(), z.number()]);
const variable = { name: z.string().max(200), type: z.literal(Object.values(CV_TYPE_DICT)) };
const cvid = z.union([z.string().max(100), z.number()]).transform(String);
const variable_list = z.array(z.object({ ...variable, cvid }));

const TYPES = Object.keys(CV_LIMITS) as CVType[];
const fit_in_a_work = (variables: { type: number }[]) =>
  TYPES.every((kind) => variables.filter(({ type }) => type === CV_TYPE_DICT[kind]).length <= CV_LIMITS[kind]);

/** The variables and lists that all players of a work share. */
export const cloud_variables: Service = (context) => {
  const { app, db, signed_in } = context;
  create_cv_tables(db);
  cv_socket(context);
  cv_dashboard(context);

  app.post('/tavlon/cv/tv4/variables', signed_in, json({ work_id, ...variable }), (c) => {
    const { work_id, ...added } = c.req.valid('json');
    const id = managed_work(db, work_id, c.var.user_id);
    if (!fit_in_a_work([...variables_of(db, id), added])) throw refusal(422, CvErrorCode.TYPE_LIMIT);
    const cvid = randomUUID();
    add_variable(db, id, { ...added, cvid });
    return c.json({ cvid });
  });

  app.post('/tavlon/cv/tv4/variables/delete', signed_in, json({ work_id, cvid }), (c) => {
    const { work_id, cvid } = c.req.valid('json');
    const id = managed_work(db, work_id, c.var.user_id);
    // It may come back, with an older version of the work.
    transaction(db, () => leave_out_variable(db, id, cvid));
    return c.json({});
  });

  // The work gets exactly these variables. Those that it has already keep their values.
  app.post('/tavlon/cv/tv4/sync/:id', signed_in, async (c) => {
    const id = managed_work(db, c.req.param('id'), c.var.user_id);
    const { data: wanted } = variable_list.safeParse(await c.req.json().catch(() => undefined));
    if (!wanted) throw bad_input();
    if (!fit_in_a_work(wanted)) throw refusal(422, CvErrorCode.SYNC_LIMIT);
    transaction(db, () => {
      for (const { cvid, type } of variables_of(db, id)) {
        const same = wanted.find((one) => one.cvid === cvid);
        if (!same) leave_out_variable(db, id, cvid);
        else if (same.type !== type) remove_variable(db, id, cvid);
      }
      for (const one of wanted) add_variable(db, id, one);
    });
    return c.json({});
  });

  const counts = { n_public_variable: z.int(), n_private_variable: z.int(), n_public_list: z.int() };
  app.post('/tavlon/cv/variables-limit/check', signed_in, json(counts), (c) => {
    const { n_public_variable, n_private_variable, n_public_list } = c.req.valid('json');
    const count = { public: n_public_variable, private: n_private_variable, public_list: n_public_list };
    return c.json({ is_valid: TYPES.every((type) => count[type] <= CV_LIMITS[type]) });
  });
};
