import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { hide_toolbox_chaff } from '#blocks/toolbox/toolbox_builder.ts';
import { check_parameter_name, check_procedure_name } from './procedure_names.ts';

const LONGEST_NAME = 20;

type Question = {
  /** Where its texts are. */
  texts: string;
  default_value?: string;
  validator: (name: string) => string | undefined;
};

/** Gives the name, or nothing when the child cancels. */
function ask_name({ texts, ...setting }: Question): Promise<string | undefined> {
  hide_toolbox_chaff();
  return new Promise((resolve) => {
    const answer = (name?: string) => {
      app_store.dispatch(close_dialog({ dialog_type: 'common_input' }));
      resolve(name);
    };
    const common_input_dialog_setting = {
      ...setting,
      title: `${texts}/title`,
      label: 'name_util/name',
      input_props: { placeholder: `${texts}/placeholder`, max_length: LONGEST_NAME },
      btn_left: { text: 'procedure_rename_dialog/cancel', callback: () => answer() },
      btn_right: { text: 'procedure_rename_dialog/confirm', callback: answer },
    };
    app_store.dispatch(set_dialog_props({ common_input_dialog_setting }));
    app_store.dispatch(show_dialog({ dialog_type: 'common_input' }));
  });
}

export const ask_procedure_name = (current: string, get_taken: () => string[]) =>
  ask_name({
    texts: 'procedure_rename_dialog',
    default_value: current,
    validator: (name) => check_procedure_name(name, get_taken()),
  });

export const ask_parameter_name = (get_taken: () => string[]) =>
  ask_name({ texts: 'procedure_param_dialog', validator: (name) => check_parameter_name(name, get_taken()) });
