import { readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export type Names<T = string> = { zh: T; tw: T; en: T };

/** One material as a tool has made it. */
export type CatalogueEntry = {
  names: Names;
  /** Paths below `MATERIALS_FOLDER`: the frames in order, or the one sound. */
  files: string[];
  /** Of a material with several frames. */
  frame_names?: Names<string[]>;
  /** Of a sound, in seconds. */
  duration?: number;
};

const CATALOGUE = fileURLToPath(new URL('../../resources/offline/offline_material.json', import.meta.url));
export const MATERIALS_FOLDER = fileURLToPath(new URL('../../resources/offline/offline_material', import.meta.url));

/** Of materials that have got another name since. What users have collected leads to their files. */
const FIRST_NAMES: Record<string, string> = {
  'Amusement park': 'Funfair',
  'Happy New Year': 'Lantern Festival',
  'Math signs': 'Maths signs',
  'Perfect score': 'Full marks',
  'Ping-pong paddle': 'Table tennis bat',
  'Soccer ball': 'Football',
  'Soccer field': 'Football pitch',
  'Theater stage': 'Theatre stage',
  'Trash can': 'Bin',
};

/** Without the ending. */
export const file_name_of = ({ en }: Names) => (FIRST_NAMES[en] ?? en).toLowerCase().replace(/\W+/g, '_');

/** The library reads sprites in pages of 40, and every filter of the other types as one page. */
const TYPES = {
  ROLE: { first_id: 1001, page_size: 40, file_type: 'NORMAL_IMAGE' },
  BACKGROUND: { first_id: 2001, page_size: Number.MAX_SAFE_INTEGER, file_type: 'BACKGROUND' },
  AUDIO: { first_id: 3001, page_size: Number.MAX_SAFE_INTEGER, file_type: 'AUDIO' },
};

/** Replaces the materials of one type in the catalogue, given by filter, and leaves the other types alone. */
export function write_catalogue(type: keyof typeof TYPES, filters: Record<string, CatalogueEntry[]>) {
  const { first_id, page_size, file_type } = TYPES[type];
  let next_id = first_id;
  const to_item = ({ names, files, frame_names, duration }: CatalogueEntry) => ({
    id: String(next_id++),
    name: JSON.stringify(names),
    file_type: frame_names ? 'MULTI_IMAGE' : file_type,
    resource_urls: files.map((file) => `./offline/offline_material/${file}`),
    resource_names: JSON.stringify(frame_names ?? { duration }),
    subtitle: '{}',
    source: 'DEFAULT',
  });
  const to_pages = (entries: CatalogueEntry[]) =>
    Object.fromEntries(
      Array.from({ length: Math.ceil(entries.length / page_size) }, (_, page) => [
        page,
        { items: entries.slice(page * page_size, (page + 1) * page_size).map(to_item) },
      ]),
    );
  const catalogue = JSON.parse(readFileSync(CATALOGUE, 'utf8'));
  catalogue[type] = Object.fromEntries(Object.entries(filters).map(([filter, list]) => [filter, to_pages(list)]));
  writeFileSync(CATALOGUE, `${JSON.stringify(catalogue, null, 1)}\n`);
}
