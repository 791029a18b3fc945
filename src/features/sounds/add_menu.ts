/** The ways to a new sound. */

import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { action_set_default_category, LibraryCategory } from '#features/materials/material_dialog_state.ts';
import type { IntlMenuItem } from '#ui_kit/menus/intl_menu.tsx';
import { add_sound_files } from './add_sounds.ts';
import { show_audio_notice } from './audio_notice.ts';
import { INSECURE_PAGE } from './microphone/microphone_notices.ts';

/** `confirm_cb` gets the id of the sound that is chosen. */
export function open_sound_library(confirm_cb?: (id: string) => void) {
  const default_category = LibraryCategory.MUSIC;
  app_store.dispatch(action_set_default_category({ default_category, is_open_from_sidebar: true, confirm_cb }));
  app_store.dispatch(show_dialog({ dialog_type: 'new_material' }));
}

/** The offline mode offers the recorder too, and has no accounts. */
async function open_recorder() {
  if (!isSecureContext) return show_audio_notice(INSECURE_PAGE, 'notice');
  const { is_login } = app_store.get_state().userinfo_state;
  if (!is_login && !is_desktop_offline_mode()) {
    app_store.dispatch(show_toast({ content: 'audio/audio_panel/sign_in_to_record' }));
    if (!(await ask_to_sign_in())) return;
  }
  app_store.dispatch(show_dialog({ dialog_type: 'recording' }));
}

/** Those that the UI configuration allows. */
export function add_menu_items(): IntlMenuItem[] {
  const { ui_cfg } = app_store.get_state().common_state;
  const entry = (id: string, icon: string, data_report: string, on_click: () => void) => ({
    text: `audio/audio_panel/${id}`,
    icon,
    data_report,
    on_click,
  });
  return [
    ui_cfg?.material_dialog &&
      entry('material_lib', '#iconicon-musiclibrary', '声音-素材库添加', () => open_sound_library()),
    ui_cfg?.record && entry('record', '#iconicon-record', '声音-录音添加', open_recorder),
    ui_cfg?.upload.audio &&
      entry('import', '#iconicon-import', '声音-本地导入', () => choose_files('.mp3, .wav', add_sound_files)),
  ].filter((item) => !!item);
}
