import { app_store } from '#app/store/app_store.ts';
import { action_set_play_state } from '../audio_state.ts';
import { AudioPlayer } from '../playback/audio_player.ts';

const mark = (audio_id: string, is_playing: boolean) =>
  app_store.dispatch(action_set_play_state({ audio_id, is_playing }));

export function stop_preview() {
  for (const { id, is_playing } of Object.values(app_store.get_state().audio_state)) {
    if (is_playing) AudioPlayer.stop(id);
  }
}

/** Plays a sound for the panel, in place of the one that it was playing. */
export function start_preview(id: string) {
  stop_preview();
  const unmark = () => mark(id, false);
  mark(id, true);
  AudioPlayer.play(id, { on_end: unmark, on_error: unmark, on_stop: unmark });
}
