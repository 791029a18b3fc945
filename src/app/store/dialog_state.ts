import { create_action, create_reducer } from './actions.ts';

/** The inputs of dialogs. Each dialog declares its own key. */
// biome-ignore lint/suspicious/noEmptyInterface: augmented by the dialogs
export interface DialogSettings {}

type DialogState = {
  /** True for every open dialog type. Closed ones keep their key, which keeps their place in the drawing order. */
  display: Record<string, true | undefined>;
  /** What the openers hand to their dialogs. */
  setting: DialogSettings;
  latest_dialog?: string;
  /** The dialog shown last brings finished texts instead of message ids. */
  disable_intl?: boolean;
  /** The open types in the order in which they were first shown. */
  all_show_dialog: string[];
};

export const show_dialog = create_action<{ dialog_type: string; disable_intl?: boolean }>('tavlon/dialog/show');
export const close_dialog = create_action<{ dialog_type: string }>('tavlon/dialog/close');
/** Lays settings over the present ones; a key without a value clears it. */
export const set_dialog_props = create_action<DialogSettings>('tavlon/dialog/set_dialog_props');
export const reset_all_show_dialog = create_action('tavlon/dialog/reset_all_show_dialog');

const initial: DialogState = { display: {}, setting: {}, all_show_dialog: [] };

export const dialog_state = create_reducer(initial, (on) => {
  on(show_dialog, (state, { dialog_type, disable_intl }) => ({
    ...state,
    display: { ...state.display, [dialog_type]: true },
    latest_dialog: dialog_type,
    disable_intl,
    all_show_dialog: [...new Set([...state.all_show_dialog, dialog_type])],
  }));
  on(close_dialog, (state, { dialog_type }) => ({
    ...state,
    display: { ...state.display, [dialog_type]: undefined },
    all_show_dialog: state.all_show_dialog.filter((open) => open !== dialog_type),
  }));
  on(set_dialog_props, (state, settings) => ({ ...state, setting: { ...state.setting, ...settings } }));
  on(reset_all_show_dialog, (state) => ({ ...state, all_show_dialog: [] }));
});
