import { z } from 'zod';
import shipped from '../../resources/offline/offline_material.json' with { type: 'json' };
import { plain_text } from '../plain_text.ts';

export const material_type = z.enum(['ROLE', 'BACKGROUND', 'AUDIO']);
export type MaterialType = z.infer<typeof material_type>;

/** As the page reads it. The URLs of shipped files are relative to the page. */
export type Material = {
  id: string;
  /** JSON with a name for each language, or a plain name. */
  name: string;
  file_type: string;
  resource_urls: string[];
  resource_names: string;
  subtitle: string;
  source: string;
};

export type CatalogueEntry = { type: MaterialType; filter: string; material: Material };

type Catalogue = Record<MaterialType, Record<string, Record<string, { items: Material[] }>>>;

/** The materials that are shipped with the page, in the order in which the desktop application lists them. */
export const catalogue: CatalogueEntry[] = material_type.options.flatMap((type) =>
  Object.entries((shipped as Catalogue)[type]).flatMap(([filter, pages]) =>
    Object.values(pages).flatMap(({ items }) => items.map((material) => ({ type, filter, material }))),
  ),
);

/** The languages of the editor that materials have names in. */
export const in_languages = (zh: string, tw: string, en: string) => JSON.stringify({ zh, tw, en });

/** Whether its name in any language contains the keyword, in any case and with or without accents. */
export function is_named({ name, source }: Material, keyword = '') {
  const names: string[] = source === 'UPLOADED' ? [name] : Object.values(JSON.parse(name));
  return names.some((one) => plain_text(one).includes(plain_text(keyword)));
}

/** The query of a list of materials. */
export const material_paging = {
  offset: z.coerce.number().int().min(0).default(0),
  limit: z.coerce.number().int().min(1).max(200).default(200),
};

export const page_of = <Item>(all: Item[], { offset, limit }: { offset: number; limit: number }) => ({
  items: all.slice(offset, offset + limit),
  total: all.length,
});
