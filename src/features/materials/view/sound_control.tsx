import { useEffect, useState } from 'react';
import { audio_duration } from '#app/utils/sounds.ts';
import { format_mm_ss } from '#app/utils/texts.ts';
import { AudioPlayer } from '#features/sounds/playback/audio_player.ts';
import { sound_manager } from '#features/sounds/sound_manager.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { duration_of, resource_urls_of } from '../material_item.ts';
import type { MaterialItem } from '../material_library.ts';
import { show_material_request_error } from '../material_toast.ts';
import { useDialogState, useSession } from './session_context.ts';

/** Plays the sound while it is the dialog's `current_audio`, and gives how much of it has been heard, from 0 to 1. */
function usePreview(id: string, url: string, is_playing: boolean) {
  const { store } = useSession();
  const [progress, set_progress] = useState(0);
  useEffect(() => {
    if (!is_playing) return;
    const player_id = `material-preview-${id}`;
    const end = () => store.get().current_audio === id && store.set({ current_audio: undefined });
    const fail = () => {
      end();
      show_material_request_error();
    };
    sound_manager.play_url(url, end, fail, player_id, end);
    let frame = requestAnimationFrame(function follow() {
      set_progress(AudioPlayer.get_progress(player_id));
      frame = requestAnimationFrame(follow);
    });
    return () => {
      cancelAnimationFrame(frame);
      sound_manager.stop(player_id);
      set_progress(0);
    };
  }, [store, id, url, is_playing]);
  return progress;
}

/** A sound that does not say how long it is, is measured. */
function useDuration(url: string, told?: number | false) {
  const [measured, set_measured] = useState<number>();
  useEffect(() => {
    if (told === undefined) audio_duration(url).then((seconds) => set_measured(Math.round(seconds) || 1), console.warn);
  }, [url, told]);
  return told ?? measured;
}

type SoundControlProps = {
  /** Unique in the dialog. */
  id: string;
  url: string;
  /** Seconds, if it is known; with false no time is shown. */
  duration?: number | false;
};

/** The play button of a sound in its progress ring, and the sound's length or the time played. */
export function SoundControl({ id, url, duration: told }: SoundControlProps) {
  const text = useText();
  const duration = useDuration(url, told);
  const { store } = useSession();
  const is_playing = useDialogState((state) => state.current_audio === id);
  const progress = usePreview(id, url, is_playing);
  return (
    <div className="material-sound-control">
      <button
        type="button"
        aria-label={text(is_playing ? 'stage/stop' : 'material_dialog/listen')}
        onClick={() => store.set({ current_audio: is_playing ? undefined : id })}
      >
        <svg className="ring" viewBox="0 0 100 100" aria-hidden="true">
          <circle cx="50" cy="50" r="46" pathLength="1" strokeDasharray={`${progress} 1`} />
        </svg>
        <Icon id={is_playing ? '#iconproperties_pause' : '#iconproperties_play'} size={12} />
      </button>
      {duration && <time>{format_mm_ss(is_playing ? progress * duration : duration)}</time>}
    </div>
  );
}

/** The control on a material's tile. Lessons do not tell how long their sounds are. */
export const MaterialSound = ({ item }: { item: MaterialItem }) => (
  <SoundControl
    id={item.id}
    url={resource_urls_of(item)[0] ?? ''}
    duration={item.source !== 'LESSON' && duration_of(item)}
  />
);
