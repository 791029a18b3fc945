import { Graphics, Rectangle } from 'pixi.js';

const SIDE = 12;

/** The small corner by which a widget is made larger. */
export function scale_handle() {
  const handle = new Graphics({ label: 'scale_btn', eventMode: 'static', cursor: 'nwse-resize' });
  const corners = [
    { x: SIDE, y: 0 },
    { x: SIDE, y: SIDE },
    { x: 0, y: SIDE },
  ];
  handle.roundShape(corners, 1.5).fill('#000').stroke({ width: 1, color: '#fff', alpha: 0.6 }); // seen on any ground
  handle.hitArea = new Rectangle(-3, -3, 18, 18);
  return handle;
}
