import { type PointerEvent, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import {
  begin_dragging_stage_column,
  drag_stage_column,
  end_dragging_stage_column,
  get_stage_column_width,
  widen_stage_column,
} from './stage_column.ts';

const key_steps: Partial<Record<string, number>> = { ArrowLeft: -20, ArrowRight: 20 };

/** Between stage and actors: makes the stage wider or narrower. */
export function StageDragBar() {
  const is_fixed = useAppSelector(
    ({ theatre_state, tutorial_state }) =>
      theatre_state.show_thumbnail_panel || theatre_state.full_screen || tutorial_state.guide_v2,
  );
  const [width, set_width] = useState(0);
  const text = useText();
  const is_dragged = (event: PointerEvent) => event.currentTarget.hasPointerCapture(event.pointerId);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a line cannot be dragged
    <div
      className={class_names('stage-drag-bar', 'th1-text-0', is_fixed && 'fixed')}
      role="separator"
      aria-label={text('drag_shadow/drag_stage_area')}
      aria-orientation="vertical"
      aria-valuenow={width}
      tabIndex={is_fixed ? -1 : 0}
      onFocus={() => set_width(get_stage_column_width())}
      onKeyDown={({ key }) => {
        const step = key_steps[key];
        if (!step) return;
        widen_stage_column(step);
        set_width(get_stage_column_width());
      }}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        event.currentTarget.setPointerCapture(event.pointerId);
        begin_dragging_stage_column();
      }}
      onPointerMove={(event) => is_dragged(event) && drag_stage_column(event.pageX)}
      onLostPointerCapture={({ currentTarget }) => {
        end_dragging_stage_column();
        // The next arrow key is not meant for the bar.
        currentTarget.blur();
      }}
    >
      <Icon id="#iconicon_tuozhuai" size={18} />
    </div>
  );
}
