import { z } from 'zod';
import { bad_input, json, query, refusal } from '../input.ts';
import type { Service } from '../service.ts';
import { is_uploaded } from '../uploads/uploads.ts';
import { is_named, material_paging, material_type, page_of } from './catalogue.ts';
import { open_group_store } from './group_store.ts';

const GROUPS = '/web/materials/groups';

const name = z.string().min(1).max(255);

/** A user's own materials, uploaded or collected, in groups. */
export const material_groups: Service = ({ app, db, url, signed_in }) => {
  const store = open_group_store(db);

  app.get(GROUPS, signed_in, query({ sort: z.enum(['ORDINAL', 'UPDATED']).optional() }), (c) =>
    c.json({ items: store.groups_of(c.var.user_id, c.req.valid('query').sort) }),
  );

  app.post(GROUPS, signed_in, json({ name }), (c) => c.json(store.add_group(c.var.user_id, c.req.valid('json').name)));

  app.put(`${GROUPS}/:id`, signed_in, json({ name }), (c) => {
    store.rename_group(c.var.user_id, c.req.param('id'), c.req.valid('json').name);
    return c.json({});
  });

  app.put(`${GROUPS}/:id/sort`, signed_in, query({ ordinal: z.coerce.number().int().min(0) }), (c) => {
    store.sort_group(c.var.user_id, c.req.param('id'), c.req.valid('query').ordinal);
    return c.json({});
  });

  app.delete(`${GROUPS}/:id`, signed_in, (c) => {
    store.delete_group(c.var.user_id, c.req.param('id'));
    return c.body(null, 204);
  });

  const search = query({ ...material_paging, file_type: material_type.optional(), name: z.string().optional() });
  for (const path of [`${GROUPS}/materials/`, `${GROUPS}/:id/materials/`]) {
    app.get(path, signed_in, search, (c) => {
      const [{ file_type, name, ...range }, id] = [c.req.valid('query'), c.req.param('id')];
      const group = id && store.own_group(c.var.user_id, id);
      const found = store
        .materials_of(c.var.user_id)
        .filter((kept) => (!group || kept.group_id === group.id) && (!file_type || kept.type === file_type))
        .map(({ material }) => material)
        .filter((material) => is_named(material, name));
      return c.json(page_of(found, range));
    });
  }

  app.get(`${GROUPS}/collected`, signed_in, query({ public_material_id: z.string() }), (c) => {
    const { public_material_id } = c.req.valid('query');
    const copy = store.materials_of(c.var.user_id).find(({ mall_id }) => mall_id === public_material_id);
    if (!copy) throw refusal(404, 'Material-Not-Found');
    return c.json({ group: store.own_group(c.var.user_id, copy.group_id) });
  });

  const upload = json({ name: z.string().max(255), file_type: material_type, resource_url: z.string() });
  app.post(`${GROUPS}/:id/material`, signed_in, upload, (c) => {
    const { name, file_type, resource_url } = c.req.valid('json');
    const group = store.own_group(c.var.user_id, c.req.param('id'));
    if (!is_uploaded(db, url, resource_url)) throw bad_input();
    const material = store.add_material(group, file_type, {
      name,
      file_type: file_type === 'ROLE' ? 'NORMAL_IMAGE' : file_type,
      resource_urls: [resource_url],
      resource_names: '{}',
      subtitle: '{}',
      source: 'UPLOADED',
    });
    return c.json({ material, group });
  });

  app.put(`${GROUPS}/materials/:id`, signed_in, query({ group_id: z.string() }), (c) => {
    const kept = store.own_material(c.var.user_id, c.req.param('id'));
    const group = store.own_group(c.var.user_id, c.req.valid('query').group_id);
    const is_twin = ({ group_id, mall_id, material }: typeof kept) =>
      group_id === group.id && mall_id !== null && mall_id === kept.mall_id && material.id !== kept.material.id;
    // The page takes this status to mean that the group has the material already.
    if (store.materials_of(c.var.user_id).some(is_twin)) throw refusal(500, 'Material-Already-In-Group');
    store.move_material(kept, group);
    return c.json({});
  });

  app.on('DELETE', [`${GROUPS}/materials/:id`, `${GROUPS}/:group_id/material/:id`], signed_in, (c) => {
    store.delete_material(store.own_material(c.var.user_id, c.req.param('id') ?? ''));
    return c.body(null, 204);
  });
};
