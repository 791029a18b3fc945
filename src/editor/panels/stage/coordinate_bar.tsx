import { type RefObject, useEffect, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import type { Point, Size } from '#document/project_document.ts';
import { class_names } from '#ui_kit/class_names.ts';

/** Where a place in the page lies on the stage: from the middle of the panel, with y up, in whole units. */
function stage_point(panel: HTMLElement, { clientX, clientY }: PointerEvent, { width, height }: Size): Point {
  const { left, top } = panel.getBoundingClientRect();
  const { clientWidth, clientHeight } = panel;
  return {
    x: Math.round(((clientX - left - clientWidth / 2) / clientWidth) * width),
    y: 0 - Math.round(((clientY - top - clientHeight / 2) / clientHeight) * height),
  };
}

/** Tells where on the stage the pointer is, as long as it is there; on the other side, so that it covers no handle there. */
export function CoordinateBar({ panel }: { panel: RefObject<HTMLElement | null> }) {
  const size = useAppSelector((state) => state.theatre_state.size);
  const [point, set_point] = useState<Point>();
  useEffect(() => {
    const element = panel.current;
    if (!element) return;
    const follow = (event: PointerEvent) => set_point(stage_point(element, event, size));
    const leave = () => set_point(undefined);
    element.addEventListener('pointermove', follow);
    element.addEventListener('pointerleave', leave);
    return () => {
      element.removeEventListener('pointermove', follow);
      element.removeEventListener('pointerleave', leave);
    };
  }, [panel, size]);
  if (!point) return null;
  return (
    <div className={class_names('stage-coordinates', point.x > 0 && 'at-left')}>
      <span>X: {point.x}</span>
      <span>Y: {point.y}</span>
    </div>
  );
}
