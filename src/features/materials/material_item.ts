/** Reads what a material holds. Its JSON fields come from servers and may be anything. */

import { v4 as new_id } from 'uuid';
import { get_language } from '#app/i18n/i18n_core.ts';
import { is_url } from '#app/utils/urls.ts';
import type { LibraryItem } from '#document/entities/material_frames.ts';
import type { MaterialItem, MaterialType } from './material_library.ts';

function parse_record(json: string): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(json);
    return value && typeof value === 'object' ? (value as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}

function in_language(json: string, language: string) {
  const entries = parse_record(json);
  return entries[language] || entries.en;
}

/** The entry of a language, else the English one, else the text as it is. */
export function material_display_name(text: string, language = get_language()) {
  const name = in_language(text, language);
  return typeof name === 'string' ? name : text;
}

/** Whether its name in any language contains the keyword, in any case. */
export function matches_keyword({ name }: MaterialItem, keyword: string) {
  const translations = Object.values(parse_record(name));
  const names = translations.length > 0 ? translations : [name];
  return names.some((one) => String(one).toLowerCase().includes(keyword.toLowerCase()));
}

export const resource_urls_of = (item: MaterialItem) => [item.resource_urls].flat();

export const material_type_of = ({ file_type }: MaterialItem): MaterialType =>
  file_type === 'AUDIO' || file_type === 'BACKGROUND' ? file_type : 'ROLE';

/** One name for each frame; a frame without its own has the material's. */
export function frame_names_of(item: MaterialItem, language = get_language()) {
  const names = item.file_type === 'MULTI_IMAGE' && in_language(item.resource_names, language);
  const own_names: unknown[] = Array.isArray(names) ? names : [];
  return resource_urls_of(item).map((_url, i) => String(own_names[i] || material_display_name(item.name, language)));
}

/** Whole seconds, at least one; nothing when the material does not say. */
export function duration_of({ resource_names }: MaterialItem) {
  const { duration } = parse_record(resource_names);
  return typeof duration === 'number' ? Math.round(duration) || 1 : undefined;
}

export const to_library_item = (item: MaterialItem): LibraryItem => ({
  name: material_display_name(item.name, 'zh'),
  en_name: material_display_name(item.name, 'en'),
  tw_name: material_display_name(item.name, 'tw'),
  preview: item.resource_urls,
  set_names: frame_names_of(item, 'zh'),
  en_set_names: frame_names_of(item, 'en'),
  tw_set_names: frame_names_of(item, 'tw'),
});

const thumbnail_query = '?imageMogr2/thumbnail/!200x200r/blur/1x0/quality/100|imageslim';

/** Only the CDN makes thumbnails: shipped files and data URLs are shown as they are. */
export const thumbnail_url = (url: string) => (is_url(url) ? url.replace(/\?.*/, '') + thumbnail_query : url);

/** Stands for a material while it is uploaded or collected. */
export const new_placeholder = (name: string, source: 'UPLOADED' | 'COLLECTED'): MaterialItem => ({
  id: `loading-${new_id()}`,
  name,
  file_type: 'NORMAL_IMAGE',
  resource_urls: [''],
  resource_names: '',
  subtitle: '{}',
  source,
});

export const is_placeholder = ({ id }: MaterialItem) => id.startsWith('loading');

/** Those that are listed keep their place; new ones follow. */
export function merge_by_id<Item extends { id: string }>(listed: Item[], more: Item[]) {
  const merged = new Map(listed.map((item) => [item.id, item]));
  for (const item of more) if (!merged.has(item.id)) merged.set(item.id, item);
  return [...merged.values()];
}
