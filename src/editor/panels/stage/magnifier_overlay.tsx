import { useEffect, useRef, useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { action_set_theatre_magnifier, action_set_theatre_mask } from '#document/theatre/theatre_actions.ts';
import type { StageEventMap } from '#stage/core/stage_events.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { ColorMagnifier } from './color_magnifier.ts';

type MagnifierOverlayProps = {
  range: number;
  scale: number;
  /** Is told every colour on the way; at the end the one chosen, or none after Escape or a press beside the stage. */
  set_pallete_color: (color?: string) => void;
};

/** The press that opened the magnifier must not close it. */
const ARMING_TIME = 100;

/** Lets the user pick a colour from the stage: a lens follows the pointer, a press anywhere ends it. */
export function MagnifierOverlay({ range, scale, set_pallete_color }: MagnifierOverlayProps) {
  const ring = useRef<HTMLDivElement>(null);
  const [place, set_place] = useState({ left: 0, top: 0, selected_color: '' });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever opened the magnifier gets the colour
  useEffect(() => {
    const { core } = get_stage_facade();
    const view = core.get_view();
    const magnifier = new ColorMagnifier(core, core.app, { range, scale });
    ring.current?.append(magnifier.lens);
    let frame = 0;

    const look = ({ data }: StageEventMap['stage:mousemove']) => {
      const { x, y } = data.position;
      const point = { x: x + core.app.width / 2, y: core.app.height / 2 - y };
      const factor = 1 / core.app.get_theatre_panel_scale();
      magnifier.show(point.x, point.y, factor);
      const selected_color = magnifier.get_current_color();
      set_place({ left: x * factor, top: -y * factor, selected_color });
      set_pallete_color(selected_color);
    };
    const follow = (event: StageEventMap['stage:mousemove']) => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => look(event));
    };
    const finish = (color?: string) => {
      app_store.dispatch(action_set_theatre_magnifier({ show_magnifier: false }));
      app_store.dispatch(action_set_theatre_mask({ show_mask: false }));
      set_pallete_color(color);
    };
    // The stage tells of no moves beside it, so the press itself says where it is.
    const choose = ({ clientX: x, clientY: y }: MouseEvent) => {
      const { left, top, right, bottom } = view.getBoundingClientRect();
      const is_on_stage = x >= left && x < right && y >= top && y < bottom;
      finish((is_on_stage && magnifier.get_current_color()) || undefined);
    };
    // The press is not for the actor under it, which would be selected, or moved.
    const keep_from_stage = (event: PointerEvent) => event.target === view && event.stopPropagation();
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    core.events.add_listener('stage:mousemove', follow);
    window.addEventListener('pointerdown', keep_from_stage, options);
    window.addEventListener('keydown', ({ key }) => key === 'Escape' && finish(), options);
    const arming = setTimeout(() => window.addEventListener('mousedown', choose, options), ARMING_TIME);
    return () => {
      core.events.remove_listener('stage:mousemove', follow);
      cancelAnimationFrame(frame);
      clearTimeout(arming);
      listening.abort();
    };
  }, []);
  const { left, top, selected_color } = place;
  return (
    // It appears with the pointer: before, there is nothing to show in it.
    <div className="magnifier" hidden={!selected_color} style={{ translate: `${left}px ${top}px` }}>
      <div ref={ring} style={{ borderColor: selected_color }} />
    </div>
  );
}
