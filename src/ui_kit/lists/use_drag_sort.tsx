import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { type ItemDrag, make_items_draggable } from './drag_items.ts';
import { GuideLine, type GuidePlace } from './guide_line.tsx';

type DragSort = Pick<ItemDrag, 'item' | 'except'> & {
  on_start?: () => void;
  /** An item was dropped at another place: `to` is its index from now on. */
  on_sort: (from: number, to: number) => void;
  on_end?: () => void;
};

/** Lets the items of a column be brought into another order. Gives the line that shows where one will land. */
export function useDragSort(list: RefObject<HTMLElement | null>, sort: DragSort): ReactNode {
  const [guide, set_guide] = useState<GuidePlace>();
  const latest = useRef(sort);
  useEffect(() => {
    latest.current = sort;
  });
  const { item, except } = sort;
  useEffect(() => {
    const element = list.current;
    if (!element) return;
    let dragged: HTMLElement;
    let from = 0;
    let gap = 0;
    return make_items_draggable(element, {
      item,
      except,
      on_start: (picked) => {
        dragged = picked;
        latest.current.on_start?.();
      },
      on_move: (y) => {
        if (y === undefined) return set_guide(undefined);
        // Anew each time: rows are drawn while the list scrolls below the pointer.
        const items = [...element.querySelectorAll<HTMLElement>(item)];
        from = items.indexOf(dragged);
        const places = items.map((one) => one.getBoundingClientRect());
        gap = places.filter(({ top, bottom }) => (top + bottom) / 2 < y).length;
        set_guide(place_of_gap(places, gap, element.getBoundingClientRect()));
      },
      on_end: (is_dropped) => {
        set_guide(undefined);
        const to = gap > from ? gap - 1 : gap;
        if (is_dropped && from >= 0 && to !== from) latest.current.on_sort(from, to);
        latest.current.on_end?.();
      },
    });
  }, [list, item, except]);
  return guide && <GuideLine {...guide} />;
}

/** Half way between the items beside the gap. None for a single item, nor for a gap that is scrolled out of `view`. */
function place_of_gap(places: DOMRect[], gap: number, view: DOMRect): GuidePlace | undefined {
  const [first, second] = places;
  const below = places[gap];
  const beside = below ?? places[gap - 1];
  if (!first || !second || !beside) return undefined;
  const distance = second.top - first.bottom;
  const edge = below ? below.top : beside.bottom;
  // Scroll positions are whole pixels, the edges of items are not.
  if (edge < view.top - 1 || edge > view.bottom + distance + 1) return undefined;
  return { left: beside.left, middle: edge + (below ? -distance : distance) / 2, width: beside.width };
}
