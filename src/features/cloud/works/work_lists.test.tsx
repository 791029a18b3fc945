// @vitest-environment page
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import en from '#locales/en_US/tavlon.json';
import fr from '#locales/fr_FR/tavlon.json';
import zh from '#locales/zh_CN/tavlon.json';
import { useWorkList } from './use_work_list.ts';
import type { WorkFilter } from './work_list_api.ts';
import { format_update_time } from './work_times.ts';

/**
 * The mocked fetch below adds one entry per request, in the order they were made, so a test can
 * answer them in any order it likes. Vitest lifts vi.mock above the imports, so the array has to
 * be hoisted with it. Calling answer() without ids resolves to undefined, which is what the real
 * fetch gives for a failure.
 */
const pending = vi.hoisted((): { offset: number; answer(ids?: number[]): void }[] => []);
vi.mock('./work_list_api.ts', () => ({
  fetch_work_page: (_url: string, _filter: unknown, offset: number) =>
    new Promise((resolve) =>
      pending.push({ offset, answer: (ids) => resolve(ids && { items: ids.map((id) => ({ id })), total: 9 }) }),
    ),
}));
// React expects this flag wherever act is used and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * Holds what the hook returned in the latest render, so it must be read again after each act.
 */
let list: ReturnType<typeof useWorkList>;
function List({ filter }: { filter: WorkFilter }) {
  list = useWorkList({ url: '', page_size: 2, filter });
  return null;
}

test('a late answer for an earlier filter is dropped, and a delete draws in the next work', async () => {
  const root = createRoot(document.createElement('div'));
  // Leaves two requests waiting: pending[0] for status 1 and pending[1] for status 2.
  for (const published_status of [1, 2])
    await act(async () => root.render(<List filter={{ published_status, version_no: 1 }} />));
  await act(async () => pending[1]?.answer([1, 2]));
  // The abandoned filter answers last; if its answer were taken, the list would hold 7 and 8.
  await act(async () => pending[0]?.answer([7, 8]));
  expect(list.works).toEqual([{ id: 1 }, { id: 2 }]);

  // Not awaited yet, because the request that follows the removal gets its answer only inside the
  // act below.
  const removal = list.remove(1);
  await act(async () => {
    pending[2]?.answer([2, 3]);
    await removal;
  });
  // The page is fetched again from offset 0, and work 3 fills the place that work 1 left.
  expect([pending[2]?.offset, list.works]).toEqual([0, [{ id: 2 }, { id: 3 }]]);
});

test('a list that could not be fetched is not an empty one', async () => {
  const filter = { published_status: 3, version_no: 1 };
  await act(async () => createRoot(document.createElement('div')).render(<List filter={filter} />));
  // The array is shared by the tests in this file, so the newest request is taken from its end.
  await act(async () => pending.at(-1)?.answer());
  expect(list.works).toBeUndefined();
});

// Minutes are counted back from 15:05 on 4 July 2023. 360 is the last age told as a duration; 361
// already gives the clock time 9:04.
test.each([
  [zh, 'Today', 0, ' 1分钟前'],
  [zh, 'Today', 125, ' 2小时5分钟前'],
  [zh, 'Today', 360, ' 6小时前'],
  [zh, 'Today', 361, '今天 9:04'],
  [zh, 'TDBY', 2 * 1440, '前天 15:05'],
  [zh, '', 3 * 1440, '2023/7/1 15:05'],
  [en, 'Today', 62, ' 1 hour 2 minutes ago'],
  [fr, 'Today', 2, ' il y a 2 minutes'],
])('case %#: a change is dated in the user’s language', (texts, date_desc, minutes, expected) => {
  const now = new Date(2023, 6, 4, 15, 5).getTime();
  // The using declaration restores the real clock when the case ends, even if the expectation
  // fails.
  using _clock = vi.spyOn(Date, 'now').mockReturnValue(now);
  const intl = create_editor_intl({ intl_lang_name: 'en', tavlon_language: texts } as never);
  const text = (id: string, values?: Record<string, number>) => intl.formatMessage({ id }, values);
  expect(format_update_time(date_desc, now / 1000 - minutes * 60, text)).toBe(expected);
});
