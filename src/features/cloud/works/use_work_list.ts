import { type UIEvent, useEffect, useRef, useState } from 'react';
import { is_near_bottom } from '#app/utils/elements.ts';
import { fetch_work_page, type WorkFilter, type WorkListItem } from './work_list_api.ts';

const SCROLL_DEBOUNCE = 150;

type ListSettings = {
  url: string;
  page_size: number;
  /** While a scroll has brought fewer works, the next page is fetched at once. */
  least_per_round?: number;
  filter: WorkFilter;
  on_failure?(): void;
};

/** The pages of a work list, fetched as it is scrolled. A new `filter` object starts it again. */
export function useWorkList({ url, page_size, least_per_round = 0, filter, on_failure }: ListSettings) {
  /** Absent until the first page has come. */
  const [works, set_works] = useState<WorkListItem[]>();
  /** Replaced with the filter, so that a late answer knows that it is too late. */
  const paging = useRef({ next_page: 0, is_complete: false, is_pending: false });
  const scroll_timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  async function fetch_page(page: number, fetched_before = 0): Promise<void> {
    const own = paging.current;
    own.is_pending = true;
    const answer = await fetch_work_page(url, filter, page * page_size, page_size);
    own.is_pending = false;
    if (own !== paging.current) return;
    if (!answer) return on_failure?.();
    Object.assign(own, { next_page: page + 1, is_complete: (page + 1) * page_size >= answer.total });
    set_works((held = []) => [...held, ...answer.items.filter(({ id }) => !held.some((work) => work.id === id))]);
    const fetched = fetched_before + answer.items.length;
    if (fetched > fetched_before && fetched < least_per_round && !own.is_complete) await fetch_page(page + 1, fetched);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the filter starts the list again
  useEffect(() => {
    paging.current = { next_page: 0, is_complete: false, is_pending: false };
    set_works(undefined);
    void fetch_page(0);
    return () => clearTimeout(scroll_timer.current);
  }, [filter]);

  function on_scroll({ currentTarget: list }: UIEvent<HTMLElement>) {
    clearTimeout(scroll_timer.current);
    scroll_timer.current = setTimeout(() => {
      const { next_page, is_complete, is_pending } = paging.current;
      if (is_near_bottom(list) && !is_complete && !is_pending) void fetch_page(next_page);
    }, SCROLL_DEBOUNCE);
  }

  /** The last page is fetched again, for the work that has moved up into it. */
  async function remove(id: WorkListItem['id']) {
    await fetch_page(Math.max(0, paging.current.next_page - 1));
    set_works((held) => held?.filter((work) => work.id !== id));
  }

  return { works, on_scroll, remove };
}
