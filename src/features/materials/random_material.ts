import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { is_online } from '#app/http/check_online.ts';
import type { Place } from '#document/entities/place.ts';
import { add_materials_to_project } from './add_materials.ts';
import { creation_url, material_request } from './api/material_request.ts';
import { MATERIAL_FILTERS, type MaterialItem } from './material_library.ts';
import { get_offline_materials } from './offline_catalogue.ts';

/** A failure needs no notice: a shipped character stands in. */
async function fetch_random_material() {
  if (is_desktop_offline_mode() || !is_online()) return [];
  return material_request<MaterialItem[]>(creation_url('/tavlon/materials/random')).catch(() => []);
}

async function pick_shipped_character() {
  const characters = await get_offline_materials('ROLE', MATERIAL_FILTERS.ROLE.indexOf('CHARACTER'));
  return characters.slice(Math.floor(Math.random() * characters.length)).slice(0, 1);
}

/** Tells whether there was a material to add. */
export async function add_random_sprite(place: Place) {
  const offered = await fetch_random_material();
  const materials = Array.isArray(offered) && offered.length > 0 ? offered : await pick_shipped_character();
  await add_materials_to_project(materials, false, place);
  return materials.length > 0;
}
