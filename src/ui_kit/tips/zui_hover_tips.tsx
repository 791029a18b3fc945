import './zui_hover_tips.css';
import { type ReactNode, useState } from 'react';
import { Tip } from './tip.tsx';

/** Shows a tip under the place where the pointer entered the children. */
export function ZuiHoverTips({ tips, children }: { tips?: ReactNode; children: ReactNode }) {
  const [place, set_place] = useState<{ x: number; y: number }>();
  if (!tips) return children;
  return (
    <span
      className="ZUI-hover-tips"
      onPointerEnter={(event) => set_place({ x: event.clientX, y: event.clientY + 30 })}
      onPointerLeave={() => set_place(undefined)}
    >
      {children}
      {place && <Tip {...place}>{tips}</Tip>}
    </span>
  );
}
