import './theater_panel.css';
import { type PointerEvent, type ReactNode, useEffect, useRef } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { register_dom_element } from '#app/utils/dom_elements.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { end_debug } from '#runtime/control/run_control.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { AskPanel } from './ask_panel.tsx';
import { ConnectionBanner } from './connection_banner.tsx';
import { CoordinateBar } from './coordinate_bar.tsx';

/** What a stack has noted in a list can be looked through and saved when the stack is over. */
const LIST_CONTROLS: (string | undefined)[] = ['list_scroll', 'list_export'];

/** Carries the stage's view. The children lie over it: what other parts of the editor show on the stage. */
export function TheaterPanel({ children }: { children?: ReactNode }) {
  const panel = useRef<HTMLDivElement>(null);
  const is_playing = useAppSelector((state) => state.run_state.run_state === RunType.global);

  useEffect(() => {
    const element = panel.current;
    if (!element) return;
    const { width, height } = app_store.get_state().theatre_state.size;
    const stage = get_stage_facade();
    void stage.init(width, height);
    element.prepend(stage.core.get_view());
    register_dom_element('theatre_panel', element);
  }, []);

  const tell_presence = (is_on_stage: boolean) => {
    if (!is_playing) editor_parts.co_editing.set_op_stage_state(is_on_stage);
  };
  useEffect(() => {
    if (!is_playing) return;
    // The keys are the program's now: on the button that started it, the space bar would stop it.
    const has_question = panel.current?.contains(document.activeElement);
    if (!has_question) panel.current?.focus({ preventScroll: true });
    editor_parts.co_editing.set_op_stage_state(false);
    // Nor does a button take them that is pressed meanwhile.
    const keep_keys = (event: MouseEvent) => {
      const { activeElement, body } = document;
      const has_keys = activeElement === body || panel.current?.contains(activeElement);
      if (has_keys && (event.target as Element).closest('button')) event.preventDefault();
    };
    window.addEventListener('mousedown', keep_keys, true);
    return () => window.removeEventListener('mousedown', keep_keys, true);
  }, [is_playing]);

  /** A stack that is over hears no press: the hand takes what is there without it. */
  const free_stage = ({ nativeEvent }: PointerEvent) => {
    const { app } = get_stage_facade().core;
    if (!app_store.get_state().run_state.is_stack_over || nativeEvent.target !== app.get_view()) return;
    if (!LIST_CONTROLS.includes(app.label_at(nativeEvent))) end_debug();
  };

  return (
    <div
      id="theater-panel"
      className="theater-panel"
      ref={panel}
      tabIndex={-1}
      data-run-control
      onPointerDownCapture={free_stage}
      onPointerEnter={() => tell_presence(true)}
      onPointerLeave={() => tell_presence(false)}
    >
      {!is_playing && <CoordinateBar panel={panel} />}
      {children}
      <ConnectionBanner />
      <AskPanel />
    </div>
  );
}
