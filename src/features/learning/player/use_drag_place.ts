import { type CSSProperties, type PointerEvent, useRef, useState } from 'react';

/** Lets a handle move the fixed element around it. Until then the style sheet places it. */
export function useDragPlace() {
  const [place, set_place] = useState<CSSProperties>();
  const grip = useRef<{ x: number; y: number; height: number }>(undefined);

  function onPointerDown({ currentTarget, target, pointerId, clientX, clientY, button }: PointerEvent<HTMLElement>) {
    const box = currentTarget.parentElement?.getBoundingClientRect();
    if (!box || button !== 0 || (target as Element).closest('button')) return;
    grip.current = { x: clientX - box.x, y: clientY - box.y, height: box.height };
    currentTarget.setPointerCapture(pointerId);
  }
  function onPointerMove({ currentTarget, pointerId, clientX, clientY }: PointerEvent<HTMLElement>) {
    if (!grip.current || !currentTarget.hasPointerCapture(pointerId)) return;
    const { x, y, height } = grip.current;
    // Clamped in CSS, so that it also stays inside a window that shrinks later.
    set_place({
      left: `clamp(0px, ${clientX - x}px, 100vw - var(--width))`,
      top: `clamp(var(--header-height), ${clientY - y}px, 100vh - ${height}px)`,
      right: 'auto',
      bottom: 'auto',
    });
  }
  return { place, handle_events: { onPointerDown, onPointerMove } };
}
