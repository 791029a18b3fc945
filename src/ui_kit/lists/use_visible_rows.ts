import { type RefObject, useLayoutEffect, useState } from 'react';

/** Rows drawn beyond the edges, so that a quick scroll shows no gap. */
const SPARE = 6;

/** Which rows of a scrolled list can be seen: from `first` up to and without `last`. */
export function useVisibleRows(list: RefObject<HTMLElement | null>, row_height: number, count: number) {
  const [range, set_range] = useState({ first: 0, last: 20 });
  const on_scroll = () => {
    if (!list.current) return;
    const { scrollTop, clientHeight } = list.current;
    const first = Math.floor(scrollTop / row_height) - SPARE;
    const last = Math.ceil((scrollTop + clientHeight) / row_height) + SPARE;
    if (first !== range.first || last !== range.last) set_range({ first, last });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: a shorter list may have scrolled by itself
  useLayoutEffect(on_scroll, [count]);
  return { first: Math.max(0, range.first), last: Math.min(count, range.last), on_scroll };
}
