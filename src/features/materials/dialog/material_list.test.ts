/*
 * Checks how the material list deals with late answers, failed pages and deletions while it loads
 * page by page. Each test puts its own page source behind the mocked `open_page_source`, drives a
 * real list and store, and reads the listed ids as one string.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { new_placeholder } from '../material_item.ts';
import { show_material_toast } from '../material_toast.ts';
import { create_dialog_store } from './dialog_store.ts';
import { create_material_list } from './material_list.ts';
import { open_page_source, type PageSource } from './page_sources.ts';

vi.mock('./page_sources.ts');
vi.mock('../material_toast.ts');
// Clears recorded calls, so that the count of toasts belongs to one test alone.
beforeEach(() => void vi.clearAllMocks());

/**
 * Each character becomes one material's id: 'ab' with total 4 is a page of two out of four.
 */
const page_of = (ids: string, total: number) => ({
  items: [...ids].map((id) => ({ ...new_placeholder(id, 'UPLOADED'), id })),
  total,
});

function open_list(source: PageSource) {
  vi.mocked(open_page_source).mockReturnValue(source);
  const store = create_dialog_store(0, false);
  return {
    list: create_material_list(store),
    listed: () =>
      store
        .get()
        .material_items?.map(({ id }) => id)
        .join(''),
  };
}

test('a late answer for another category never shows', async () => {
  const answers: ((page: ReturnType<typeof page_of>) => void)[] = [];
  const { list, listed } = open_list(() => new Promise((answer) => answers.push(answer)));
  const [first, second] = [list.choose_category(0), list.choose_category(1)];
  // The second category answers first, so the first one's answer arrives when its list is no
  // longer wanted.
  answers[1]?.(page_of('xy', 2));
  await second;
  answers[0]?.(page_of('ab', 2));
  await first;
  expect(listed()).toBe('xy');
});

test('a page that failed is asked for again, and the end is told once', async () => {
  const pages = [page_of('ab', 4), page_of('', 0), page_of('cd', 4)];
  const source = vi.fn<PageSource>(async () => pages.shift() ?? page_of('', 0));
  const { list, listed } = open_list(source);
  await list.reset_content();
  for (let scroll = 0; scroll < 5; scroll++) await list.set_page();
  // The first scroll gets an empty page 1, the second asks for page 1 again and completes the
  // four, and the other three send nothing.
  expect(source.mock.calls.flat()).toEqual([0, 1, 1]);
  expect(listed()).toBe('abcd');
  expect(show_material_toast).toHaveBeenCalledExactlyOnceWith('material_loaded', 'notice');
});

test('deleting from a list that is not whole yet skips no material', async () => {
  let stored = 'abcde';
  const { list, listed } = open_list(async (page) => page_of(stored.slice(page * 2, page * 2 + 2), stored.length));
  await list.reset_content();
  // After the deletion the server's page 1 is 'de', so simply going on from page 0 would miss 'c'.
  stored = 'bcde';
  await list.remove_item('a');
  await list.set_page();
  expect(listed()).toBe('bcde');
});
