import { type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import { load_image } from '#app/utils/images.ts';
import { drag_image, type Framing, place_image } from './framing.ts';

type CropViewProps = { url: string; size: number; framing: Framing; on_frame?(framing: Framing): void };

const KEY_STEP = 0.05;
const ARROWS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
};

/** An SVG may have no size of its own. */
const aspect_of = (image: HTMLImageElement) => image.naturalWidth / image.naturalHeight || 1;

/** An image behind a square window. With `on_frame` the pointer and the arrow keys move it. */
export function CropView({ url, size, framing, on_frame }: CropViewProps) {
  const [aspect, set_aspect] = useState(1);
  const grip = useRef({ framing, x: 0, y: 0 });
  const { left, top, width, height } = place_image(framing, aspect);

  const handlers = on_frame && {
    tabIndex: 0,
    onPointerDown({ currentTarget, pointerId, clientX, clientY }: PointerEvent) {
      currentTarget.setPointerCapture(pointerId);
      grip.current = { framing, x: clientX, y: clientY };
    },
    onPointerMove({ currentTarget, pointerId, clientX, clientY }: PointerEvent) {
      if (!currentTarget.hasPointerCapture(pointerId)) return;
      const { framing, x, y } = grip.current;
      on_frame(drag_image(framing, aspect, (clientX - x) / size, (clientY - y) / size));
    },
    onKeyDown(event: KeyboardEvent) {
      const step = ARROWS[event.key];
      if (!step) return;
      event.preventDefault();
      on_frame(drag_image(framing, aspect, ...step));
    },
  };
  return (
    <div className="crop-view" style={{ width: size, height: size }} {...handlers}>
      <img
        src={url || undefined}
        alt=""
        crossOrigin="anonymous"
        draggable={false}
        style={{ left: left * size, top: top * size, width: width * size, height: height * size }}
        onLoad={({ currentTarget }) => set_aspect(aspect_of(currentTarget))}
      />
    </div>
  );
}

/** What the window shows, as a PNG. */
export async function draw_crop(url: string, framing: Framing, size: number) {
  const image = await load_image(url);
  const canvas = new OffscreenCanvas(size, size);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The cover cannot be drawn.');
  const { left, top, width, height } = place_image(framing, aspect_of(image));
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, left * size, top * size, width * size, height * size);
  return canvas.convertToBlob({ type: 'image/png' });
}
