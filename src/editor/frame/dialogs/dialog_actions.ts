import { app_store } from '#app/store/app_store.ts';
import { action_set_midi_painter_state, MidiPainterState } from '#media/midi/midi_state.ts';
import { close_painter } from '#painter/painter_state.ts';
import type { ConfirmDialogSetting } from './confirm_dialog.tsx';
import { close_dialog, reset_all_show_dialog, set_dialog_props, show_dialog } from './dialog_state.ts';

export { close_dialog, set_dialog_props, show_dialog } from './dialog_state.ts';

/** Closes every dialog, in the order in which they were opened, and both painters. */
export function close_all_dialogs() {
  for (const dialog_type of app_store.get_state().dialog_state.all_show_dialog)
    app_store.dispatch(close_dialog({ dialog_type }));
  app_store.dispatch(reset_all_show_dialog());
  app_store.dispatch(close_painter());
  app_store.dispatch(action_set_midi_painter_state(MidiPainterState.CLOSE));
}

type Answer = { text: string; data_report?: string };
type Removal = Pick<ConfirmDialogSetting, 'intl_title' | 'tip' | 'disable_close_btn'> & {
  remove: Answer;
  keep: Answer;
  on_remove: () => void;
};

/** Removes something only when the user says so. */
export function ask_before_removal({ remove, keep, on_remove, ...question }: Removal) {
  const close = () => app_store.dispatch(close_dialog({ dialog_type: 'confirm' }));
  const confirm = () => {
    close();
    on_remove();
  };
  const confirm_dialog_setting: ConfirmDialogSetting = {
    ...question,
    btn_right: { ...remove, type: 'danger', callback: confirm },
    btn_left: { ...keep, callback: close },
  };
  app_store.dispatch(set_dialog_props({ confirm_dialog_setting }));
  app_store.dispatch(show_dialog({ dialog_type: 'confirm' }));
}
