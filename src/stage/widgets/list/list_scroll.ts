import { clamp } from '#app/utils/numbers.ts';

/** Which of a list's values show. */
export type ListWindow = { first: number; rows: number; count: number };

/** The window with another first value, pulled back so that its last rows stay filled. */
export const scrolled_to = (window: ListWindow, first: number): ListWindow => ({
  ...window,
  first: clamp(first, 0, Math.max(window.count - window.rows, 0)),
});

export const can_scroll = ({ rows, count }: ListWindow) => count > rows;

/** Where the bar stands in a range of this length. */
export const bar_position = (window: ListWindow, range: number) =>
  can_scroll(window) ? (window.first / (window.count - window.rows)) * range : 0;

/** The first value that belongs to a place of the bar. */
export const first_at_bar = (window: ListWindow, position: number, range: number) =>
  Math.round((position / range) * (window.count - window.rows));
