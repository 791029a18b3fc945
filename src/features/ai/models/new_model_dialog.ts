import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { is_identifier_name } from '#document/naming/name_rules.ts';
import { ml_model_manager } from './ml_model_manager.ts';
import { shared_models } from './shared_models.ts';

function validator(name: string) {
  if (!name) return 'ml_model_dialog/empty_name_error';
  if (!is_identifier_name(name)) return 'ml_model_dialog/invalid_parameter_name';
  return ml_model_manager.has_name(name) ? 'ml_model_dialog/existed_name_error' : undefined;
}

/** Asks for a name, makes the model and hands its id to `take`. */
export function show_create_new_model_dialog(take: (id: string) => void) {
  const close = () => app_store.dispatch(close_dialog({ dialog_type: 'common_input' }));
  const create = (name: string) => {
    close();
    const id = ml_model_manager.add_model(name);
    shared_models.share();
    take(id);
    refresh_toolbox_selection();
  };
  app_store.dispatch(
    set_dialog_props({
      common_input_dialog_setting: {
        title: 'ml_model_dialog/title',
        input_props: { placeholder: 'ml_model_dialog/placeholder' },
        validator,
        btn_left: { text: 'ml_model_dialog/cancel', callback: close },
        btn_right: { text: 'ml_model_dialog/confirm', callback: create },
      },
    }),
  );
  app_store.dispatch(show_dialog({ dialog_type: 'common_input' }));
}
