import './tip.css';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { class_names } from '#ui_kit/class_names.ts';

type TipProps = {
  /** Window position of the tip's top; with `above`, of its bottom. */
  x: number;
  y: number;
  /** The tip's middle stands at `x`, not its left edge. */
  centred?: boolean;
  above?: boolean;
  /** Where its bottom stands instead when the window ends below `y`. */
  y_above?: number;
  class_name?: string;
  children: ReactNode;
};

/** A short dark label above everything in the page. It is moved as far as it takes to be read whole. */
export function Tip({ x, y, centred, above, y_above = innerHeight - 4, class_name, children }: TipProps) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const tip = element.current;
    if (!tip) return;
    const left = centred ? x - tip.offsetWidth / 2 : x;
    tip.style.left = `${Math.max(4, Math.min(left, innerWidth - tip.offsetWidth - 4))}px`;
    const bottom = above ? y : y + tip.offsetHeight;
    tip.style.top = `${(bottom > innerHeight - 4 ? y_above : bottom) - tip.offsetHeight}px`;
  });
  return createPortal(
    <div ref={element} className={class_names('ZUI-tip', class_name)} role="tooltip">
      {children}
    </div>,
    document.body,
  );
}
