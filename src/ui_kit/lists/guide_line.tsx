import { createPortal } from 'react-dom';
import { DragGuides } from './drag_guides.tsx';

const HEIGHT = 16;

/** In pixels of the page; `middle` is the height of the line itself. */
export type GuidePlace = { left: number; middle: number; width: number };

/** The line that shows between the items of a column where a dragged one will land. */
export const GuideLine = ({ left, middle, width }: GuidePlace) =>
  createPortal(
    <div className="guides-x" style={{ left, width, top: middle - HEIGHT / 2, display: 'block', height: HEIGHT }}>
      {DragGuides('x')}
    </div>,
    document.body,
  );
