import { is_trusted_origin } from '#app/embed/trusted_origin.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { is_in_iframe } from '#app/url/url_params.ts';
import { close_all_dialogs } from '#ui_kit/dialogs/close_all_dialogs.ts';
import { after_draft_question } from '#ui_kit/dialogs/draft_question.ts';
import { hide_context_menu } from '#ui_kit/menus/context_menu_state.ts';

function show_switch_mode_dialog() {
  app_store.dispatch(hide_context_menu());
  after_draft_question(() => {
    close_all_dialogs();
    app_store.dispatch(show_dialog({ dialog_type: 'switch_mode' }));
  });
}

/** No menu offers the modes, or a class would find them: only the console does, and a trusted page around the editor. */
export function register_switch_mode_func() {
  Object.assign(window, { show_switch_mode_dialog });
  if (!is_in_iframe()) return;
  window.addEventListener('message', ({ data, origin }) => {
    if (data === 'show_switch_mode_dialog' && is_trusted_origin(origin)) show_switch_mode_dialog();
  });
}
