import { app_store } from '#app/store/app_store.ts';
import { set_tutorial_state } from '../tutorial_state.ts';
import { set_video_player_state, type VideoOptions } from './video_player_state.ts';

export const VIDEO_ID = 'floating_video';

const get_state = () => app_store.get_state().video_player_state;
const set_minimised = (show_float_btn?: boolean) => void app_store.dispatch(set_tutorial_state({ show_float_btn }));

/** The floating player of the tutorial and the courses. It holds one video at a time. */
export const video_player = {
  load(options: VideoOptions) {
    app_store.dispatch(set_video_player_state({ options }));
    set_minimised(false);
  },
  isLoaded: () => Boolean(get_state().options && !get_state().is_closing),
  getPlayer: () => document.querySelector<HTMLVideoElement>(`#${VIDEO_ID}`),
  hide: () => set_minimised(true),
  show: () => set_minimised(false),
  /** It shrinks into the help button, where the user finds it again. */
  close() {
    if (app_store.get_state().tutorial_state.show_float_btn) return video_player.remove();
    app_store.dispatch(set_video_player_state({ ...get_state(), is_closing: true }));
    set_minimised(undefined);
  },
  remove() {
    app_store.dispatch(set_video_player_state({}));
    set_minimised(undefined);
  },
};
