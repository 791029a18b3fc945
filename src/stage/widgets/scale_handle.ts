import { Graphics, Rectangle } from 'pixi.js';
import { keep_out_of_images } from '../core/editing_marks.ts';

const SIDE = 12;
/** What the handle takes up right of its position and below it, with its rim. */
export const HANDLE_REACH = SIDE + 3;

/** The small corner by which a widget is made larger. */
export function scale_handle() {
  const handle = new Graphics({ label: 'scale_btn', eventMode: 'static', cursor: 'nwse-resize' });
  handle.context.batchMode = 'batch';
  const corners = [
    { x: SIDE, y: 0 },
    { x: SIDE, y: SIDE },
    { x: 0, y: SIDE },
  ];
  // Black in a white rim, to be seen on any ground.
  handle.roundShape(corners, 1.5).stroke({ width: 5, color: '#fff', join: 'round' });
  handle.roundShape(corners, 1.5).fill('#000');
  handle.hitArea = new Rectangle(-3, -3, 18, 18);
  return keep_out_of_images(handle);
}
