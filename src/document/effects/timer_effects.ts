import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import type { EffectCallback, EffectTable } from '../store/project_doc_adapter.ts';
import { set_theatre_state } from '../theatre/theatre_actions.ts';
import { get_shown_timer } from '../theatre/theatre_records.ts';
import { follow_change, on_removal } from './follow_change.ts';

/** An effect on the stage's timer. */
const timer_changed =
  (show: (fromServer: boolean) => void): EffectCallback =>
  ({ fromServer }) =>
    follow_change(
      () => show(fromServer),
      () => app_store.dispatch(set_theatre_state({ timer: get_shown_timer(open_document().theatre.timer) })),
    );

const timer = () => open_document().theatre.timer ?? {};

export const timer_effects: EffectTable = {
  pick: { 'theatre/timer': on_removal(timer_changed(() => editor_parts.stage.remove_timer())) },
  drop: {
    // Whoever adds a timer here has already shown it.
    'theatre/timer': timer_changed((fromServer) => {
      if (fromServer) editor_parts.stage.set_timer_visibility(true);
    }),
    'theatre/timer/position': timer_changed(() => {
      const { position } = timer();
      if (position) editor_parts.stage.set_timer_position(position);
    }),
    'theatre/timer/scale': timer_changed(() => {
      const { scale } = timer();
      if (scale) editor_parts.stage.set_timer_scale(scale);
    }),
  },
  edit: {},
};
