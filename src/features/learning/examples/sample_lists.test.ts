/*
 * Runs SampleLists against a fake server whose pages are strings, one letter per sample, so an
 * expected list reads as a word. The mocks read the shared `server` object, which tests switch to
 * offline or failing, and which records the pages asked for. `start` builds the lists with a given
 * scroll answer; `shown` turns the top three and the sections into words to compare.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { SampleCategory, SampleRecord } from './sample_api.ts';
import { SampleLists } from './sample_lists.ts';

/**
 * The mocked functions read it at each call, so a test can change the answers midway.
 */
const server = vi.hoisted(() => ({ is_offline: false, fails: false, asked: [] as string[] }));
const samples = (ids: string) => [...ids].map((id) => ({ id }));
/** The pages of each category; a letter is a sample. */
const PAGES: Record<string, string[]> = { games: ['adde', 'ef'], art: ['bg'] };

vi.mock('#app/desktop/desktop_bridge.ts', () => ({ is_desktop_offline_mode: () => server.is_offline }));
vi.mock('./sample_api.ts', () => {
  const DEFAULT_CATEGORY = { label_id: 'default' };
  return {
    DEFAULT_CATEGORY,
    fetch_banners: async () => [],
    fetch_sample_categories: async () => [DEFAULT_CATEGORY, { label_id: 'games' }, { label_id: 'art' }],
    fetch_newest_samples: async () => ({ items: samples('abcde') }),
    fetch_offline_demo_list: async () => ({ items: samples('abcdefg') }),
    async fetch_samples_page({ label_id }: SampleCategory, page: number) {
      // Noted before the failure, so that failed requests are counted too.
      server.asked.push(`${label_id} ${page}`);
      if (server.fails) throw new Error('No answer');
      // For games, page 0 compares 1 with 2 and is not the last; page 1 compares 2 with 2 and is.
      return { items: samples(PAGES[label_id]?.[page] ?? ''), is_last: page + 1 === PAGES[label_id]?.length };
    },
  };
});

const ids = (list: SampleRecord[] = []) => list.map(({ id }) => id).join('');
const shown = (lists: SampleLists) => [lists.top_three, ...lists.sections.map((one) => one.samples)].map(ids);

async function start(is_at_bottom: () => boolean) {
  const lists = new SampleLists({ draw() {}, is_at_bottom });
  await lists.start();
  return lists;
}

beforeEach(() => void Object.assign(server, { is_offline: false, fails: false, asked: [] }));

test('the default group fills category by category, and shows no sample twice', async () => {
  // Of 'adde' and 'ef', the top three take a, and the second d and e are repeats, which leaves
  // 'def'.
  expect(shown(await start(() => true))).toEqual(['abc', 'def', 'g']);
  expect(server.asked).toEqual(['games 0', 'games 1', 'art 0']);
});

test('the next page waits for a scroll to the bottom, is asked for once, and again after a failure', async () => {
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let is_at_bottom = false;
  const lists = await start(() => is_at_bottom);
  expect(shown(lists)).toEqual(['abc', 'de', '']);

  [is_at_bottom, server.fails] = [true, true];
  // The first call sets the request flag before it waits, so the second returns at once. The
  // failure leaves `next_page` at 1.
  await Promise.all([lists.fill(), lists.fill()]);
  server.fails = false;
  await lists.fill();
  expect(server.asked).toEqual(['games 0', 'games 1', 'games 1', 'art 0']);
});

test('a category also shows samples of the top three, and the default group comes back as it was', async () => {
  const lists = await start(() => true);
  // The first must be the very DEFAULT_CATEGORY object, as `select` compares by identity.
  const [all, games] = lists.categories as [SampleCategory, SampleCategory];
  await lists.select(games);
  expect(ids(lists.filtered?.samples)).toBe('adef');
  server.asked = [];
  await lists.select(all);
  expect([lists.filtered, shown(lists), server.asked]).toEqual([undefined, ['abc', 'def', 'g'], []]);
});

test('offline, one section holds what follows the top three', async () => {
  // Set before `start`, which reads the mode just once.
  server.is_offline = true;
  expect([shown(await start(() => true)), server.asked]).toEqual([['abc', 'defg'], []]);
});
