import { z } from 'zod';
import { json, refusal } from './input.ts';
import jumping_velmora from './jumping_velmora.json' with { type: 'json' };
import type { Service } from './service.ts';

const SAMPLE_ID = '1001';

/**
 * A work that everybody may open: by its id, as a sample, and by the share code of the same name.
 * Other ids and codes go on to the users' works.
 */
export const samples: Service = ({ app, url }) => {
  const document_path = '/documents/jumping_velmora.tpx4';
  const tpx_url = url + document_path;

  app.get(document_path, (c) => c.json(jumping_velmora));
  app.get('/tavlon/work/ide/load/:id', async (c, next) => {
    if (c.req.param('id') !== SAMPLE_ID) return next();
    return c.json({
      name: jumping_velmora.project_name,
      source_urls: [tpx_url],
      ide_type: 'TAVLON',
      preview: '',
      updated_time: 0,
      published_status: 0,
      work_source_label: 1,
      role: 1,
      is_coll_work: false,
    });
  });
  app.post('/tavlon/work/tpx/decode', json({ code: z.string() }), async (c, next) => {
    if (c.req.valid('json').code !== SAMPLE_ID) return next();
    return c.json({ tpx_url });
  });
  app.get('/tavlon/sample/:id', (c) => {
    if (c.req.param('id') !== SAMPLE_ID) throw refusal(422, '40204002');
    return c.json({ tpx_url: JSON.stringify({ zh: tpx_url, tw: tpx_url, en: tpx_url, fr: tpx_url }) });
  });
};
