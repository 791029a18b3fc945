import { type ReactNode, useEffect, useRef, useState } from 'react';

/** More than a screen shows. */
const FIRST_ROWS = 60;

/**
 * How many rows of a list to draw, and what stands in for the others: they come when somebody scrolls there. Drawing
 * thousands would hold up whoever opens a project.
 */
export function useRowsSoFar(count: number, row_height: number): [number, ReactNode] {
  const [drawn, set_drawn] = useState(FIRST_ROWS);
  const rest = useRef<HTMLLIElement>(null);
  const has_more = count > drawn;
  useEffect(() => {
    if (!has_more || !rest.current) return;
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) set_drawn(2 * drawn);
    });
    observer.observe(rest.current);
    return () => observer.disconnect();
  }, [has_more, drawn]);
  return [drawn, has_more && <li ref={rest} aria-hidden="true" style={{ height: row_height * (count - drawn) }} />];
}
