import type { MouseEvent } from 'react';

/**
 * For what must not happen twice, or unseen, because of a double click: a download, a start whose button then stops, a
 * tile that would be chosen and given up, a removal after which the next item slides under the pointer, or a button that
 * takes the place of the clicked one.
 */
export const on_first_click = (action: () => void) => (event: MouseEvent) => {
  if (event.detail < 2) action();
};
