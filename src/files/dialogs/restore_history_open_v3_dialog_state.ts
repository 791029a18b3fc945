import { create_action, create_reducer } from '#app/store/actions.ts';

/** What the dialog does that asks how to open an old version from the history. */
type RestoreHistoryDialogState = {
  /** Opens it in this editor. */
  open_callback?: () => void;
  /** Opens the old editor in a new window. */
  open_old_callback?: () => void;
  on_close?: () => void;
};

export const action_set_restore_history_open_v3_dialog = create_action<RestoreHistoryDialogState>(
  'open_v3_dialog/set_restore_history_open_v3_dialog',
);

const do_nothing = () => {};

export const restore_history_open_v3_dialog_state = create_reducer<RestoreHistoryDialogState>(
  { open_callback: do_nothing, open_old_callback: do_nothing },
  (on) => {
    on(action_set_restore_history_open_v3_dialog, (_, { open_callback, open_old_callback, on_close }) => ({
      open_callback,
      open_old_callback,
      on_close,
    }));
  },
);
