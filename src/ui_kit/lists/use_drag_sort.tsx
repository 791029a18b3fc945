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
    let items: HTMLElement[] = [];
    let from = 0;
    let gap = 0;
    return make_items_draggable(element, {
      item,
      except,
      on_start: (picked) => {
        items = [...element.querySelectorAll<HTMLElement>(item)];
        from = gap = items.indexOf(picked);
        latest.current.on_start?.();
      },
      on_move: ({ y }) => {
        const places = items.map((one) => one.getBoundingClientRect());
        gap = places.filter(({ top, bottom }) => (top + bottom) / 2 < y).length;
        set_guide(place_of_gap(places, gap));
      },
      on_end: (is_dropped) => {
        set_guide(undefined);
        const to = gap > from ? gap - 1 : gap;
        if (is_dropped && to !== from) latest.current.on_sort(from, to);
        latest.current.on_end?.();
      },
    });
  }, [list, item, except]);
  return guide && <GuideLine {...guide} />;
}

/** Half way between the items beside the gap. */
function place_of_gap(places: DOMRect[], gap: number): GuidePlace | undefined {
  const [above, below] = [places[gap - 1], places[gap]];
  const beside = below ?? above;
  if (!beside) return undefined;
  const distance = places[0] && places[1] ? places[1].top - places[0].bottom : 0;
  const middle = below ? below.top - distance / 2 : beside.bottom + distance / 2;
  return { left: beside.left, middle, width: beside.width };
}
