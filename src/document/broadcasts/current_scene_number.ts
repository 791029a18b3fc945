import { app_store } from '#app/store/app_store.ts';
import { open_document } from '../open_document.ts';

/** The place of the current scene among the scenes, from 1. */
export const current_scene_number = () =>
  open_document().theatre.scenes_order.indexOf(app_store.get_state().theatre_state.current_scene) + 1;
