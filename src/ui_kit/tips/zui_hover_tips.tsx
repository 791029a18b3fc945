import './zui_hover_tips.css';
import { type ReactNode, useRef, useState } from 'react';
import { Tip } from './tip.tsx';
import { usePointerLeaving } from './use_pointer_leaving.ts';

/** Shows a tip under the place where the pointer entered the children. */
export function ZuiHoverTips({ tips, children }: { tips?: ReactNode; children: ReactNode }) {
  const [place, set_place] = useState<{ x: number; y: number; y_above: number }>();
  const wrap = useRef<HTMLSpanElement>(null);
  usePointerLeaving(wrap, Boolean(place), () => set_place(undefined));
  if (!tips) return children;
  return (
    <span
      ref={wrap}
      className="ZUI-hover-tips"
      onPointerEnter={({ clientX, clientY, target }) =>
        set_place({ x: clientX, y: clientY + 30, y_above: (target as Element).getBoundingClientRect().top - 4 })
      }
      onPointerLeave={() => set_place(undefined)}
    >
      {children}
      {place && <Tip {...place}>{tips}</Tip>}
    </span>
  );
}
