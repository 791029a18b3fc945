import './drag_guides.css';
import { Icon } from '#ui_kit/icons/icon.tsx';

/** The line between two marks that shows where a dragged item will land. "x": between the items of a column. */
export const DragGuides = (axis: 'x' | 'y') => (
  <div className="guides-wrap">
    <Icon
      id="#iconicon_tuozhuaisanjiaoxingzuobian"
      size={16}
      class_name={`th1-text-c ${axis === 'x' ? 'guides-trigle-left' : 'guides-trigle-top'}`}
    />
    <div className="guides-line th1-bg-c" />
    <Icon
      id="#iconicon_tuozhuaisanjiaoxingyou"
      size={16}
      class_name={`th1-text-c ${axis === 'x' ? 'guides-trigle-right' : 'guides-trigle-bottom'}`}
    />
  </div>
);
