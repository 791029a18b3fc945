import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { action_set_default_category, type LibraryCategory } from './material_dialog_state.ts';

/** The editor may come without a material library. */
export const has_material_dialog = () => app_store.get_state().common_state.ui_cfg?.material_dialog === true;

export function open_material_dialog(default_category: LibraryCategory, is_open_from_sidebar: boolean) {
  app_store.dispatch(action_set_default_category({ default_category, is_open_from_sidebar }));
  app_store.dispatch(show_dialog({ dialog_type: 'new_material' }));
}
