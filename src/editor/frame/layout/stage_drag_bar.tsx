import type { PointerEvent } from 'react';
import { useSelector } from 'react-redux';
import type { RootState } from '#app/store/app_store.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { begin_dragging_stage_column, drag_stage_column, end_dragging_stage_column } from './stage_column.ts';

/** Between stage and actors: makes the stage wider or narrower. */
export function StageDragBar() {
  const is_fixed = useSelector(
    ({ theatre_state }: RootState) => theatre_state.show_thumbnail_panel || theatre_state.full_screen,
  );
  const is_dragged = (event: PointerEvent) => event.currentTarget.hasPointerCapture(event.pointerId);
  return (
    <div
      className="stage-drag-bar th1-text-0"
      style={{ pointerEvents: is_fixed ? 'none' : undefined }}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        event.currentTarget.setPointerCapture(event.pointerId);
        begin_dragging_stage_column();
      }}
      onPointerMove={(event) => is_dragged(event) && drag_stage_column(event.pageX)}
      onLostPointerCapture={end_dragging_stage_column}
    >
      <Icon id="#iconicon_tuozhuai" size={18} />
    </div>
  );
}
