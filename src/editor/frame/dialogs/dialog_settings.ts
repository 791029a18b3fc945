import type { AddVariableDialogSetting } from '#editor/panels/variables/add_variable_dialog.tsx';
import type { EditListDialogSetting } from '#editor/panels/variables/edit_list_dialog.tsx';
import type { CommonInputDialogSetting } from './common_input_dialog.tsx';
import type { ConfirmDialogSetting } from './confirm_dialog.tsx';

/** What the openers of dialogs hand to them: each dialog with inputs adds its key, and clears it when it closes. */
export type DialogSettings = {
  confirm_dialog_setting?: ConfirmDialogSetting;
  common_input_dialog_setting?: CommonInputDialogSetting;
  add_variable_dialog_setting?: AddVariableDialogSetting;
  edit_list_dialog_setting?: EditListDialogSetting;
};
