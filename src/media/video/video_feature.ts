import { app_store } from '#app/store/app_store.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { waiting_functions } from '#runtime/functions/waiting_functions.ts';
import { hide_toast } from '#ui_kit/notices/toast_state.ts';
import { video_effects } from './video_effects.ts';

function hide_conversion_toast() {
  const { toasts } = app_store.get_state().toast_state;
  const converting = toasts.find(({ content }) => content === 'video/video_panel/is_converting');
  if (converting) app_store.dispatch(hide_toast(converting.id));
}

export function install_video() {
  project_doc_adapter.registerEffects(video_effects, 'video');
  project_hooks.add({ video: { close: hide_conversion_toast } });
  function_groups.add({
    video: () => waiting_functions(['play_video', 'play_video_until_end', 'continue_pause_video', 'show_hide_video']),
  });
}
