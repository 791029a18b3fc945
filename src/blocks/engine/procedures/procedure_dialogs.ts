import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { hide_toolbox_chaff } from '#blocks/toolbox/toolbox_builder.ts';
import { check_parameter_name, check_procedure_name } from './procedure_names.ts';

const LONGEST_NAME = 20;

type Question = {
  /** Where its texts are. */
  texts: string;
  default_value?: string;
  /** The names that others have by now; nothing when the function is gone. */
  find_taken: () => string[] | undefined;
  check: (name: string, taken: string[]) => string | undefined;
};

/** Gives the name, or nothing when the child cancels. */
function ask_name({ texts, default_value, find_taken, check }: Question): Promise<string | undefined> {
  hide_toolbox_chaff();
  return new Promise((resolve) => {
    const answer = (name?: string) => {
      app_store.dispatch(close_dialog({ dialog_type: 'common_input' }));
      resolve(name);
    };
    const common_input_dialog_setting = {
      default_value,
      validator(name: string) {
        const taken = find_taken();
        return taken ? check(name, taken) : 'coll/deleted/title';
      },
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

export const ask_procedure_name = (default_value: string, find_taken: Question['find_taken']) =>
  ask_name({ texts: 'procedure_rename_dialog', default_value, find_taken, check: check_procedure_name });

export const ask_parameter_name = (find_taken: Question['find_taken']) =>
  ask_name({ texts: 'procedure_param_dialog', find_taken, check: check_parameter_name });
