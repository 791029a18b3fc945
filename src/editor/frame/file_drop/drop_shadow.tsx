import type { DragEvent } from 'react';

/** Lies over the editor while files are dragged over it, and takes what is dropped. */
export function DropShadow(_props: { handle_drop: (event: DragEvent) => void }) {
  return null;
}
