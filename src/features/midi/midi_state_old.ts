import { create_action, create_reducer } from '#app/store/actions.ts';

export const action_set_midi_show = create_action<boolean>('tavlon/midi/set_midi_show');

/** Whether the piano of the older note blocks is shown. */
export const midi_state_old = create_reducer({ is_show: false }, (on) => {
  on(action_set_midi_show, (state, is_show) => ({ ...state, is_show }));
});
