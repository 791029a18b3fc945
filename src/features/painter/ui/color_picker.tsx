import { colord } from 'colord';
import { type MouseEvent, useMemo, useRef, useState } from 'react';
import { useOwnFocus } from '#ui_kit/keep_focus.ts';
import { project } from '../document/paint_project.ts';

/** Pixels of the magnifier, which shows the canvas twice as large. */
const LOUPE_SIZE = 180;

/** The eyedropper. It covers the window: a click on the canvas takes the colour there, any other gives up. */
export function ColorPicker({ finish }: { finish: (color: string) => void }) {
  const image = useMemo(() => project.screenshot(), []);
  const cover = useRef<HTMLDivElement>(null);
  const loupe = useRef<HTMLCanvasElement>(null);
  const [sight, setSight] = useState<{ left: number; top: number; color: string }>();
  useOwnFocus(cover, true);

  const look = ({ clientX, clientY }: MouseEvent) => {
    const { left, top, width, height } = project.canvases[0]?.getBoundingClientRect() ?? new DOMRect();
    const [x, y] = [clientX - left, clientY - top];
    if (x <= 0 || y <= 0 || x >= width || y >= height) return void setSight(undefined);
    const ratio = image.canvas.width / width;
    const [r = 0, g = 0, b = 0] = image.getImageData(x * ratio, y * ratio, 1, 1).data;
    const side = (LOUPE_SIZE / 2) * ratio;
    const context = loupe.current?.getContext('2d');
    context?.clearRect(0, 0, LOUPE_SIZE, LOUPE_SIZE);
    context?.drawImage(
      image.canvas,
      x * ratio - side / 2,
      y * ratio - side / 2,
      side,
      side,
      0,
      0,
      LOUPE_SIZE,
      LOUPE_SIZE,
    );
    const color = colord({ r, g, b }).toHex();
    setSight({ left: clientX, top: clientY, color });
    return color;
  };
  return (
    <div
      ref={cover}
      role="application"
      tabIndex={-1}
      className="painter-picker"
      onPointerMove={look}
      onPointerUp={(event) => finish(look(event) ?? '')}
      onKeyDown={({ key }) => key === 'Escape' && finish('')}
    >
      <div id="COLOR_PICKER_SIGHT" style={sight} hidden={!sight}>
        <canvas id="COLOR_PICKER_CANVAS" ref={loupe} width={LOUPE_SIZE} height={LOUPE_SIZE} />
      </div>
    </div>
  );
}
