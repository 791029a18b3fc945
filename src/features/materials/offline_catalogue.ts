/** The default library as it is shipped beside the page. */

import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { is_online } from '#app/http/check_online.ts';
import {
  MATERIAL_FILTERS,
  MATERIAL_TYPES,
  type MaterialItem,
  type MaterialPage,
  type MaterialType,
} from './material_library.ts';

/** By type, filter name and page number. */
type OfflineMaterialCatalogue = Partial<
  Record<MaterialType, Record<string, Record<string, { items: MaterialItem[] }>>>
>;

/** The desktop application never asks the server for what it has itself; a browser does while it can. */
export const uses_offline_catalogue = () => is_desktop_app() || !is_online();

let catalogue: OfflineMaterialCatalogue | undefined;

async function read_catalogue() {
  if (catalogue) return catalogue;
  const response = await fetch('./offline/offline_material.json');
  if (!response.ok) throw new Error(`The material catalogue cannot be read: ${response.status}`);
  catalogue = (await response.json()) as OfflineMaterialCatalogue;
  return catalogue;
}

/** Filter 0 has the pages of all other filters, one filter after the other. */
async function read_pages(type: MaterialType, filter: number) {
  const pages_by_filter = (await read_catalogue())[type] ?? {};
  const names = MATERIAL_FILTERS[type].filter((_name, index) => filter === 0 || index === filter);
  return names.flatMap((name) => Object.values(pages_by_filter[name] ?? {})).map(({ items }) => items);
}

export async function get_offline_page(type: MaterialType, filter: number, page: number): Promise<MaterialPage> {
  const pages = await read_pages(type, filter);
  return { items: pages[page] ?? [], total: pages.flat().length };
}

export const get_offline_materials = async (type: MaterialType, filter = 0) => (await read_pages(type, filter)).flat();

export async function get_all_offline_materials() {
  const all: MaterialItem[] = [];
  for (const type of MATERIAL_TYPES) all.push(...(await get_offline_materials(type)));
  return all;
}
