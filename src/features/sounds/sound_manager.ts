import { v4 as new_id } from 'uuid';
import { AudioPlayer } from './playback/audio_player.ts';

/** Plays what is no sound of the project: a preview, a speech, a recording. Nothing of it is kept afterwards. */
export const sound_manager = {
  /** Calls exactly one of the callbacks. `id` is for `stop`; what plays under it already is stopped first. */
  play_url(
    url: string,
    on_end?: () => void,
    on_error: (error: unknown) => void = console.error,
    id: string = new_id(),
    on_stop?: () => void,
  ) {
    AudioPlayer.unload(id);
    const unload_then = (callback?: () => void) => () => {
      AudioPlayer.unload(id);
      callback?.();
    };
    AudioPlayer.load(id, url).catch(() => {}); // the playback reports it
    AudioPlayer.play(id, { on_end: unload_then(on_end), on_error, on_stop: unload_then(on_stop) });
  },

  stop: (id: string) => AudioPlayer.stop(id),
};
