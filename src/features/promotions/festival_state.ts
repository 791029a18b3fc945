import { create_action, create_reducer } from '#app/store/actions.ts';

export const action_set_show_festival = create_action<boolean>('festival/action_set_show_festival');

export const festival_state = create_reducer({ show: false }, (on) => {
  on(action_set_show_festival, (_state, show) => ({ show }));
});
