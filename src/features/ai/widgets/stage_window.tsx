import './stage_window.css';
import { type PointerEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { clamp } from '#app/utils/numbers.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';

const MARGIN = 8;

type StageWindowProps = {
  title: string;
  class_name: string;
  /** Px from the stage's top left corner at which it opens. */
  offset?: number;
  /** The part of the stage's width that it may take. */
  share?: number;
  on_close(): void;
  children: ReactNode;
};

/** A small window over the stage that is dragged by its title. It shrinks where the stage is too small for it. */
export function StageWindow({ title, class_name, offset = 0, share = 1, on_close, children }: StageWindowProps) {
  const element = useRef<HTMLElement>(null);
  const grip = useRef({ x: 0, y: 0 });
  const [place, set_place] = useState({ x: MARGIN + offset, y: MARGIN + offset });
  const [room, set_room] = useState({ scale: 1, x: Infinity, y: Infinity });
  const text = useText();

  useLayoutEffect(() => {
    const own = element.current;
    const stage = own?.parentElement;
    if (!own || !stage) return;
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = stage;
      const scale = Math.min(
        1,
        (share * (width - 2 * MARGIN)) / own.offsetWidth,
        (height - 2 * MARGIN) / own.offsetHeight,
      );
      set_room({ scale, x: width - own.offsetWidth * scale, y: height - own.offsetHeight * scale });
    };
    const observer = new ResizeObserver(measure);
    observer.observe(stage);
    observer.observe(own);
    measure();
    return () => observer.disconnect();
  }, [share]);

  const [x, y] = [clamp(place.x, 0, room.x), clamp(place.y, 0, room.y)];
  const grab = ({ currentTarget, pointerId, clientX, clientY }: PointerEvent) => {
    currentTarget.setPointerCapture(pointerId);
    grip.current = { x: clientX - x, y: clientY - y };
  };
  const drag = ({ currentTarget, pointerId, clientX, clientY }: PointerEvent) => {
    if (currentTarget.hasPointerCapture(pointerId))
      set_place({ x: clientX - grip.current.x, y: clientY - grip.current.y });
  };
  return (
    <section
      ref={element}
      className={`stage-window ${class_name}`}
      style={{ left: x, top: y, scale: room.scale }}
      aria-label={title}
    >
      <header>
        <h3 onPointerDown={grab} onPointerMove={drag}>
          {title}
        </h3>
        <button type="button" aria-label={text(sign_names.close)} onClick={on_close}>
          <Icon id="#iconicon_close" size={14} />
        </button>
      </header>
      {children}
    </section>
  );
}
