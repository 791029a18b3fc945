import type { CommonInputDialogSetting } from './common_input_dialog.tsx';
import type { ConfirmDialogSetting } from './confirm_dialog.tsx';

/** What the openers of dialogs hand to them: each dialog with inputs adds its key, and clears it when it closes. */
export type DialogSettings = {
  confirm_dialog_setting?: ConfirmDialogSetting;
  common_input_dialog_setting?: CommonInputDialogSetting;
  /** `handle_confirmed_value` is told the id of what was made. */
  add_variable_dialog_setting?: {
    type: 'variable' | 'list';
    current_entity_id: string;
    handle_confirmed_value?: (id: string) => void;
  };
};
