import type { Place } from '#document/entities/place.ts';
import { add_materials_to_project } from './add_materials.ts';
import { creation_url, material_request } from './api/material_request.ts';
import { MATERIAL_FILTERS, type MaterialItem } from './material_library.ts';
import { get_offline_materials, uses_offline_catalogue } from './offline_catalogue.ts';

async function pick_shipped_character() {
  const characters = await get_offline_materials('ROLE', MATERIAL_FILTERS.ROLE.indexOf('CHARACTER'));
  return characters.slice(Math.floor(Math.random() * characters.length)).slice(0, 1);
}

const fetch_random_material = () => material_request<MaterialItem[]>(creation_url('/tavlon/materials/random'));

/** Tells whether the library had a material to give. */
export async function add_random_sprite(place: Place) {
  const materials = await (uses_offline_catalogue() ? pick_shipped_character() : fetch_random_material());
  if (!Array.isArray(materials) || materials.length === 0) return false;
  await add_materials_to_project(materials, false, place);
  return true;
}
