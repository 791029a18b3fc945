import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

type RedoState = { can_undo: boolean; can_redo: boolean };

export const action_set_redo_state = create_action<RedoState>('tavlon/redo/set_redo_state');

/** Whether the scripts shown have steps to take back, and steps taken back to do again. */
export const redo_state = create_reducer<RedoState>({ can_undo: false, can_redo: false }, (on) => {
  on(action_set_redo_state, assign_state);
});
