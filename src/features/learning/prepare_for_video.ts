import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { clear_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { hide_code_panel } from '#features/code_view/code_panel_state.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { video_player } from './player/video_player.ts';

/** Clears the screen for the tutorial or a course. While a video is open it refuses, and tells the user. */
export function prepare_for_video() {
  if (video_player.isLoaded()) {
    app_store.dispatch(show_toast({ content: 'tutorial/already_open' }));
    return false;
  }
  get_stage_facade().hide_editor();
  stop_if_running();
  app_store.dispatch(hide_code_panel());
  clear_toolbox_selection();
  return true;
}
