/** The files of the material library, by their names. */
import { readFileSync } from 'node:fs';
import { parse } from 'node:path';
import type { Language } from '../source/work.ts';

type Item = { name: string; resource_urls: string[]; resource_names: string };
type LibraryFile = { key: string; url: string; names: Record<Language, string> };

/**
 * Walks the nested tree down to the items, which are known by their `resource_urls`.
 */
const items_in = (node: object): Item[] =>
  'resource_urls' in node ? [node as Item] : Object.values(node).flatMap(items_in);

/**
 * Read once, when the module loads. Both name fields hold JSON as text inside the JSON, hence the
 * second parse.
 */
const files = items_in(JSON.parse(readFileSync('resources/offline/offline_material.json', 'utf8'))).flatMap((item) => {
  const [names, frames] = [JSON.parse(item.name), JSON.parse(item.resource_names)];
  return item.resource_urls.map((url, index): LibraryFile => {
    // A frame without a name of its own takes the item's.
    const name = (language: Language) => frames[language]?.[index] ?? names[language];
    return { key: parse(url).name, url, names: { zh: name('zh'), tw: name('tw'), en: name('en') } };
  });
});

/** One file, or all frames of an animation. */
export function library_files(name: string, kind: 'svg' | 'mp3'): LibraryFile[] {
  // `star` finds `/star.svg` and `/star_12.svg`, but not `/starfish.svg`.
  const pattern = new RegExp(`/${name}(_\\d+)?\\.${kind}$`);
  const found = files.filter(({ url }) => pattern.test(url));
  if (found.length === 0) throw new Error(`The library has no ${name}.${kind}`);
  return found;
}
