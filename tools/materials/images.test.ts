import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

type Item = { name: string; resource_urls: string[]; resource_names: string };
type Filters = Record<string, Record<string, { items: Item[] }>>;

const read = (url: string) => readFileSync(new URL(`../../resources/${url}`, import.meta.url), 'utf8');
const { ROLE, BACKGROUND }: Record<'ROLE' | 'BACKGROUND', Filters> = JSON.parse(read('offline/offline_material.json'));
const filters = Object.entries({ ...ROLE, ...BACKGROUND });

test('the images fill the pages that the library counts on', () => {
  const sizes = filters.map(([filter, pages]) => [filter, Object.values(pages).map(({ items }) => items.length)]);
  expect(Object.fromEntries(sizes)).toEqual({
    CHARACTER: [40, 40, 10],
    INTERFACE: [30],
    ITEM: [40, 40, 40, 12],
    EFFECT: [30],
    GAME: [20],
    LIFE: [20],
    NATURE: [22],
  });
});

test('every image has its three names, and frames of one size that the paint editor can edit', () => {
  for (const item of filters.flatMap(([, pages]) => Object.values(pages).flatMap(({ items }) => items))) {
    const chinese = expect.stringMatching(/\p{Script=Han}/u);
    expect(JSON.parse(item.name)).toEqual({ zh: chinese, tw: chinese, en: expect.stringMatching(/^[A-Z][\w -]+$/) });
    const frames = item.resource_urls.map(read);
    expect(new Set(frames.map((svg) => svg.slice(0, svg.indexOf('>')))).size, item.name).toBe(1);
    expect(
      /<(filter|mask|pattern|style|text|image|g(?! opacity))|NaN|undefined|fill=""/.exec(frames.join(''))?.[0],
      item.name,
    ).toBeUndefined();
  }
});
