import { randomInt } from 'node:crypto';
import { z } from 'zod';
import { query } from '../input.ts';
import type { Service } from '../service.ts';
import { catalogue, is_named, material_paging, material_type, page_of } from './catalogue.ts';

const LESSONS = '/tavlon/materials/lesson/student';

/** The shipped materials. No school is behind these services, so nobody has lessons. */
export const default_library: Service = ({ app }) => {
  const search = { type: material_type.optional(), category: z.string().optional(), name: z.string().optional() };
  app.get('/web/materials/default', query({ ...material_paging, ...search }), (c) => {
    const { type, category, name, ...range } = c.req.valid('query');
    const found = catalogue
      .filter((entry) => (!type || entry.type === type) && (!category || entry.filter === category))
      .map(({ material }) => material)
      .filter((material) => is_named(material, name));
    return c.json(page_of(found, range));
  });

  const characters = catalogue.filter(({ filter }) => filter === 'CHARACTER').map(({ material }) => material);
  app.get('/tavlon/materials/random', (c) =>
    c.json(characters.length ? [characters[randomInt(characters.length)]] : []),
  );

  app.get(`${LESSONS}/have`, (c) => c.json({ has_lesson_materials: false }));
  app.on('GET', [`${LESSONS}/all`, `${LESSONS}/search`], (c) => c.json({ items: [], total: 0 }));
  app.get('/tavlon/lesson/attendance/current', (c) => c.json({ be_in_class: false }));
  app.get('/edu/zone/tavlon/materials', (c) => c.json([]));
};
