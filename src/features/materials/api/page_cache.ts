/** Keeps the first page of each list of the default library for a while. */

import { page_storage } from '#app/utils/page_storage.ts';
import type { MaterialItem, MaterialPage } from '../material_library.ts';

/**
 * In milliseconds, as it is added to `Date.now()`: 1,800,000 / 60,000 = 30 minutes.
 */
const LIFETIME = 1_800_000;

type MaterialCacheEntry = { material_items: MaterialItem[]; total: number; expire_time: number };

export function read_material_cache(key: string): MaterialPage | undefined {
  try {
    // A missing key is read as an empty object, whose undefined `expire_time` fails the comparison
    // below. So absent, expired and unparsable entries all count as a miss.
    const { material_items, total, expire_time }: MaterialCacheEntry = JSON.parse(page_storage.get(key) ?? '{}');
    return expire_time > Date.now() ? { items: material_items, total } : undefined;
  } catch {
    return undefined;
  }
}

export function write_material_cache(key: string, { items, total }: MaterialPage) {
  const entry: MaterialCacheEntry = { material_items: items, total, expire_time: Date.now() + LIFETIME };
  page_storage.set(key, JSON.stringify(entry));
}
