import { type HTMLAttributes, type ReactNode, useEffect, useRef, useState } from 'react';

/** More than a screen shows: a list that is no longer draws all its rows at once. */
const FIRST_ROWS = 60;

/** A list draws the rows a little beyond its edges, so that scrolling shows no gap. */
const MARGIN = '400px';

const waiting = new WeakMap<Element, () => void>();
let observer: IntersectionObserver | undefined;

function when_seen(row: Element, draw: () => void) {
  observer ??= new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) if (isIntersecting) waiting.get(target)?.();
    },
    { scrollMargin: MARGIN },
  );
  waiting.set(row, draw);
  observer.observe(row);
  return () => observer?.unobserve(row);
}

type LazyRowProps = Omit<HTMLAttributes<HTMLElement>, 'children'> & {
  /** Its place in the list. */
  index: number;
  /** Drawn wherever it is: the list scrolls to it. */
  is_selected?: boolean;
  as?: 'li' | 'div';
  children: ReactNode;
};

/**
 * A row that is drawn once somebody scrolls to it; thousands of them would hold up whoever opens a project. Until then
 * an empty element with the other attributes keeps its place: it must be as high, and be found by whoever drags rows.
 */
export function LazyRow({ index, is_selected = false, as: Blank = 'li', children, ...attributes }: LazyRowProps) {
  const [is_drawn, set_drawn] = useState(index < FIRST_ROWS);
  const blank = useRef<HTMLElement | null>(null);
  if (is_selected && !is_drawn) set_drawn(true);
  useEffect(() => {
    if (!is_drawn && blank.current) return when_seen(blank.current, () => set_drawn(true));
  }, [is_drawn]);
  return is_drawn ? children : <Blank ref={blank as never} aria-hidden="true" {...attributes} />;
}
