import move from './cursors/cursor_move.svg?inline';
import rotate from './cursors/cursor_rotate.svg?inline';
import scale from './cursors/cursor_scale.svg?inline';

/** Values for the style property "cursor". */
export const cursors = {
  move: `url("${move}") 8 8, move`,
  scale: `url("${scale}") 12 12, nwse-resize`,
  rotate: `url("${rotate}") 14 14, grab`,
};
