import { z } from 'zod';
import { find_user_id } from '../accounts/sessions.ts';
import { json, query, refusal } from '../input.ts';
import type { Service } from '../service.ts';
import { catalogue, is_named, material_paging, material_type, page_of } from './catalogue.ts';
import { open_group_store } from './group_store.ts';
import { mall_categories, mall_themes, shelf_at } from './mall_shelves.ts';

const MALL = '/web/materials';

const publisher = { nickname: 'Tavlon', avatar_url: './favicon_tv4.png' };

const mall_query = query({
  ...material_paging,
  sort: z.enum(['LATEST_ONLINE', 'MOST_COLLECTED']).optional(),
  category_path: z.string().optional(),
  theme_id: z.string().optional(),
  file_type: material_type.optional(),
  uncollected: z.literal('true').optional(),
  name: z.string().optional(),
});

/** Offers the shipped materials for collecting. All are free, and nobody has coins. */
export const mall: Service = ({ app, db, signed_in }) => {
  const store = open_group_store(db);

  // It is open to everybody; to those who are signed in it says what they have.
  app.get(MALL, mall_query, (c) => {
    const { sort, category_path, theme_id, file_type, uncollected, name, ...range } = c.req.valid('query');
    const counts = store.count_collections();
    const user_id = find_user_id(db, c.req.header('cookie'));
    const collected = new Set(user_id ? store.materials_of(user_id).map(({ mall_id }) => mall_id) : []);
    const entries = theme_id ? (mall_themes.find(({ id }) => id === theme_id)?.entries ?? []) : catalogue;
    const found = entries
      .filter(({ filter }) => !category_path || shelf_at(category_path)?.filters.includes(filter))
      .filter(({ type, material }) => (!file_type || type === file_type) && is_named(material, name))
      .map(({ material }) => ({
        ...material,
        author: publisher,
        n_collections: counts.get(material.id) ?? 0,
        is_collected: collected.has(material.id),
      }))
      .filter(({ is_collected }) => !(uncollected && is_collected));
    if (sort === 'MOST_COLLECTED') found.sort((a, b) => b.n_collections - a.n_collections);
    return c.json(page_of(found, range));
  });

  app.get(`${MALL}/categories`, (c) =>
    c.json({
      items: mall_categories.map(({ id, name, subsets = [] }) => ({
        id,
        name,
        subsets: subsets.map(({ name }) => ({ name })),
      })),
    }),
  );

  app.get(`${MALL}/themes`, query(material_paging), (c) => {
    const counts = store.count_collections();
    const themes = mall_themes.map(({ entries, ...theme }) => ({
      ...theme,
      n_collections: entries.reduce((sum, { material }) => sum + (counts.get(material.id) ?? 0), 0),
    }));
    return c.json(page_of(themes, c.req.valid('query')));
  });

  app.post(`${MALL}/:id/collection`, signed_in, json({ items: z.tuple([z.string()]) }), (c) => {
    const entry = catalogue.find(({ material }) => material.id === c.req.param('id'));
    if (!entry) throw refusal(404, 'Material-Not-Found');
    const { type, material: original } = entry;
    const group = store.own_group(c.var.user_id, c.req.valid('json').items[0]);
    if (
      store
        .materials_of(c.var.user_id)
        .some(({ group_id, mall_id }) => group_id === group.id && mall_id === original.id)
    )
      return c.json(
        { error_code: 'Material-Already-Collected-by-Group@Community-API-for-Web', error_message: group.name },
        422,
      );
    return c.json({
      material: store.add_material(group, type, { ...original, source: 'COLLECTED' }, original.id),
      group,
    });
  });

  app.get('/api/user/gold', signed_in, (c) => c.json({ gold: 0 }));
};
