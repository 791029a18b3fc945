import { useEffect, useRef, useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import type { Point } from '#document/project_document.ts';
import { action_set_theatre_magnifier, action_set_theatre_mask } from '#document/theatre/theatre_actions.ts';
import { without_editing_marks } from '#stage/core/editing_marks.ts';
import type { StageEventMap } from '#stage/core/stage_events.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { is_second_press } from '#ui_kit/double_click.ts';
import { ColorMagnifier } from './color_magnifier.ts';

type MagnifierOverlayProps = {
  range: number;
  scale: number;
  /** Is told every colour on the way; at the end the one chosen, or none after Escape or a press beside the stage. */
  set_pallete_color: (color?: string) => void;
};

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

    const look = ({ x, y }: Point) => {
      const factor = 1 / core.app.get_theatre_panel_scale();
      without_editing_marks(() => magnifier.show(x + core.app.width / 2, core.app.height / 2 - y, factor));
      const selected_color = magnifier.get_current_color();
      set_place({ left: x * factor, top: -y * factor, selected_color });
      set_pallete_color(selected_color);
    };
    const follow = ({ data }: StageEventMap['stage:mousemove']) => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => look(data.position));
    };
    const finish = (color?: string) => {
      app_store.dispatch(action_set_theatre_magnifier({ show_magnifier: false }));
      app_store.dispatch(action_set_theatre_mask({ show_mask: false }));
      set_pallete_color(color);
    };
    // The stage tells of no moves beside it, so the press itself says where it is.
    const choose = ({ clientX, clientY }: MouseEvent) => {
      // The rest of a double click on the eyedropper.
      if (is_second_press()) return;
      const { left, top, right, bottom } = view.getBoundingClientRect();
      if (clientX < left || clientX >= right || clientY < top || clientY >= bottom) return finish();
      // A quick press comes before the lens.
      const { x, y } = core.app.point_at(clientX, clientY);
      look({ x, y: -y });
      finish(magnifier.get_current_color());
    };
    // The press is not for the actor under it, which would be selected, or moved.
    const keep_from_stage = (event: PointerEvent) => event.target === view && event.stopPropagation();
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    core.events.add_listener('stage:mousemove', follow);
    core.events.add_listener('stage:touchmove', follow);
    window.addEventListener('pointerdown', keep_from_stage, options);
    window.addEventListener('keydown', ({ key }) => key === 'Escape' && finish(), options);
    window.addEventListener('mousedown', choose, options);
    // A finger first looks for the colour.
    window.addEventListener('pointerup', (event) => event.pointerType === 'touch' && choose(event), options);
    return () => {
      core.events.remove_listener('stage:mousemove', follow);
      core.events.remove_listener('stage:touchmove', follow);
      cancelAnimationFrame(frame);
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
