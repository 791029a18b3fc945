import './zui_hover_tips.css';
import { type ReactNode, useState } from 'react';
import { Tip } from './tip.tsx';

/** Shows a tip under the place where the pointer entered the children. */
export function ZuiHoverTips({ tips, children }: { tips?: ReactNode; children: ReactNode }) {
  const [place, set_place] = useState<{ x: number; y: number; y_above: number }>();
  if (!tips) return children;
  return (
    <span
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
