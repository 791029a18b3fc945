/*
 * Opens the course list, provided that `prepare_for_video` gives its consent by returning
 * something truthy.
 */
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { prepare_for_video } from '../prepare_for_video.ts';

export function open_base_tutorial_dialog() {
  if (prepare_for_video()) app_store.dispatch(show_dialog({ dialog_type: 'basic_tutorial' }));
}
