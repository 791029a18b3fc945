/*
 * Runs the pager against a fixed row of answers and checks which pages it asks for and what it
 * shows.
 */
import { expect, test, vi } from 'vitest';
import { page_through } from './page_through.ts';

test('pages come one at a time, one that failed is asked for again, and an empty one is the last', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // `undefined` stands for a failed request, as `??` below turns it into a rejection; the empty
  // array passes as a real page.
  const answers = [['a', 'b'], undefined, ['c'], []];
  const asked: number[] = [];
  const shown: string[] = [];
  const fetch_next_page = page_through(
    async (page) => {
      asked.push(page);
      return answers.shift() ?? Promise.reject(new Error('Offline'));
    },
    (items) => shown.push(...items),
  );
  // The second call finds the first still waiting and asks for nothing.
  await Promise.all([fetch_next_page(), fetch_next_page()]);
  expect(shown).toEqual(['a', 'b']);
  // Page 2 fails, page 2 brings 'c', page 3 is empty, and the fourth call asks for nothing.
  for (let i = 0; i < 4; i++) await fetch_next_page();
  expect(asked).toEqual([1, 2, 2, 3]);
  expect(shown).toEqual(['a', 'b', 'c']);
});
