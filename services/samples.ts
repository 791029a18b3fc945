import { z } from 'zod';
import banners from '../resources/offline/tpx4_demo/banners.json' with { type: 'json' };
import shipped from '../resources/offline/tpx4_demo/tpx4_demo.json' with { type: 'json' };
import { json, query, refusal } from './input.ts';
import jumping_velmora from './jumping_velmora.json' with { type: 'json' };
import { with_local_hosts } from './local_config.ts';
import { in_languages, material_paging, page_of } from './materials/catalogue.ts';
import type { Service } from './service.ts';

const SAMPLE_ID = '1001';

const CATEGORIES = [
  { label_id: '5191', name: in_languages('游戏', '遊戲', 'Games'), samples: ['2001', '2002', '2004'] },
  { label_id: '5192', name: in_languages('美术与音乐', '美術與音樂', 'Art and music'), samples: ['2003', '2005'] },
  { label_id: '5193', name: in_languages('故事', '故事', 'Stories'), samples: ['2006'] },
  { label_id: '5194', name: in_languages('人工智能', '人工智能', 'AI'), samples: ['2007'] },
];

/**
 * The samples and banners that are shipped with the page, and one more work that everybody may open: by its id, as a
 * sample, and by the share code of the same name. Other ids and codes go on to the users' works.
 */
export const samples: Service = ({ app, url }) => {
  const online = <List>(list: List): List =>
    JSON.parse(with_local_hosts(JSON.stringify(list), url).replaceAll('./offline/', `${url}/offline/`));
  const records = online(shipped.items).map((record) => ({
    ...record,
    first_level_label: CATEGORIES.filter(({ samples }) => samples.includes(record.id)).map(({ label_id }) => label_id),
  }));

  app.get('/tavlon/sample/categories', (c) =>
    c.json({ items: CATEGORIES.map(({ label_id, name }) => ({ id: label_id, label_id, name })) }),
  );
  app.get('/tavlon/sample/samples', query({ ...material_paging, label_id: z.string().optional() }), (c) => {
    const { label_id, ...range } = c.req.valid('query');
    const found = records.filter(({ first_level_label }) => !label_id || first_level_label.includes(label_id));
    return c.json({ ...page_of(found, range), ...range });
  });
  app.get('/tavlon/sample/banners', (c) => c.json(online(banners)));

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
    const record = records.find(({ id }) => id === c.req.param('id'));
    if (!record && c.req.param('id') !== SAMPLE_ID) throw refusal(422, '40204002');
    const urls = record ? JSON.parse(record.tpx_url) : { zh: tpx_url, tw: tpx_url, en: tpx_url };
    return c.json({ tpx_url: JSON.stringify({ ...urls, fr: urls.en }) });
  });
};
