import { create_action, create_reducer } from '#app/store/actions.ts';

/** What the dialog does that asks how to open a work of the editor before this one. */
type OpenV3DialogState = {
  /** Opens the work itself, which upgrades it. */
  open_callback?: () => void;
  /** Leaves the work as it is and opens a copy. */
  new_copy_callback?: () => void;
};

export const set_open_v3_dialog = create_action<OpenV3DialogState>('open_v3_dialog/set_open_v3_dialog');

export const open_v3_dialog_state = create_reducer<OpenV3DialogState>({}, (on) => {
  on(set_open_v3_dialog, (_, callbacks) => callbacks);
});
