import { type DragEvent, useRef } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { stop_event } from '#app/utils/elements.ts';
import { hide_shadow, show_shadow } from '../shadow_state.ts';

/** Nothing can be taken while something else lies over the editor. */
function can_take_files() {
  const { loader_state, painter_state, save_state, tutorial_state } = app_store.get_state();
  return !loader_state.is_show && !painter_state.visible && !save_state.is_saving && !tutorial_state.guide_v2;
}

const is_switched_on = () => {
  const { loading_state, ui_cfg } = app_store.get_state().common_state;
  return loading_state !== 'loading_teach_plan' && ui_cfg?.drag_file === true;
};

/** Shows where files can be dropped for as long as some are dragged over the editor. */
export function useFileDrags() {
  /** The elements that the drag has entered and not yet left: it enters the next one before it leaves the last. */
  const entered = useRef(new Set<EventTarget>());
  const on_enter = (event: DragEvent) => {
    if (!is_switched_on() || !can_take_files() || !event.dataTransfer.types.includes('Files')) return;
    stop_event(event);
    entered.current.add(event.target);
    app_store.dispatch(show_shadow());
  };
  const on_leave = (event: DragEvent) => {
    stop_event(event);
    entered.current.delete(event.target);
    if (entered.current.size === 0) app_store.dispatch(hide_shadow());
  };
  const on_drop = (event: DragEvent) => {
    event.preventDefault();
    entered.current.clear();
    app_store.dispatch(hide_shadow());
    if (app_store.get_state().save_state.is_saving) app_store.dispatch(show_toast({ content: 'wait_for_saving' }));
  };
  return { on_enter, on_leave, on_drop };
}
