import { app_store } from '#app/store/app_store.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { on_run_end } from '#runtime/functions/run_end.ts';
import type { DomainFunction } from '#vorn';
import { AudioPlayer } from '../playback/audio_player.ts';
import { stop_all_audio } from '../stop_all_audio.ts';

const ALL = 'all';
/** Milliseconds in which the music of a scene dies away. */
const FADE = 100;

/** The playable sounds that a block means: all, the one at a position counted from 1, or one by its id or name. */
function find_sounds(reference: unknown): string[] {
  const { audio_state, audio_order_state: order } = app_store.get_state();
  const find = () => {
    if (typeof reference === 'number') return order[Math.round(reference) - 1];
    return order.find((id) => id === reference) ?? order.find((id) => audio_state[id]?.name === reference);
  };
  return (reference === ALL ? order : [find() ?? []].flat()).filter(AudioPlayer.check_sound);
}

/** The frame in which a script last asked for a sound. */
const last_asked = new Map<string, number>();

/** Who asks in frame after frame, as the script of a key that is held down, means one sound, not a copy with each. */
const play: DomainFunction = ({ audio }, _interpreter_id, _entity_id, { runtime_manager, find_hat }) => {
  const [id] = find_sounds(audio);
  if (!id) return;
  const frame = runtime_manager.get_elapsed_frames();
  // The next key of a piano often goes down before the last one is up.
  const asked = `${id} ${find_hat()?.id}`;
  const before = last_asked.get(asked);
  last_asked.set(asked, frame);
  const goes_on = (before === frame || before === frame - 1) && AudioPlayer.is_playing(id);
  if (!goes_on) AudioPlayer.play(id);
};

const play_and_wait: DomainFunction = ({ audio }, interpreter_id, entity_id, { runtime_manager }) => {
  const [id] = find_sounds(audio);
  if (!id) return;
  const lock = runtime_manager.get_thread_lock(entity_id, interpreter_id);
  const release = () => lock.stop();
  const playback = AudioPlayer.play(id, { on_end: release, on_error: release, on_stop: release });
  // Each visit to a scene would add another copy of its music. The bang of a deleted clone is heard out.
  lock.on_abandoned((is_scene_left) => {
    if (is_scene_left) playback.fade_out(FADE);
  });
};

/** Blocks give both levels in percent. The player keeps them within their ranges. */
function set_level(audio: unknown, key: unknown, new_level: (level: number) => number) {
  for (const id of find_sounds(audio)) {
    if (key === 'volume') AudioPlayer.set_volume(id, new_level(AudioPlayer.get_volume(id)));
    else if (key === 'rate') AudioPlayer.set_rate(id, new_level(AudioPlayer.get_rate(id)));
  }
}

const set_volume_or_rate: DomainFunction = ({ audio, audio_key, audio_value }) => {
  if (typeof audio_value !== 'number' || Number.isNaN(audio_value)) return;
  set_level(audio, audio_key, () => audio_value / 100);
};

const change_volume_or_rate: DomainFunction = ({ audio, audio_key, audio_value, increase }) => {
  if (typeof audio_value !== 'number' || !Number.isFinite(audio_value)) return;
  const change = (increase === 'decrease' ? -audio_value : audio_value) / 100;
  set_level(audio, audio_key, (level) => level + change);
};

/** Playing the project's sounds. */
export function sound_domain_functions({ vorn }: FunctionParts): FunctionTable {
  // Frames are counted anew in each run.
  on_run_end(vorn.get_event_bus(), () => last_asked.clear());
  return {
    get_audios: ({ sound_id }) => sound_id,
    get_whole_audios: ({ sound_id }) => sound_id,
    play_audio_2: play,
    play_audio_and_wait_2: play_and_wait,
    set_volume_or_rate_2: set_volume_or_rate,
    change_volume_or_rate_2: change_volume_or_rate,
    stop_audio_2({ audio }) {
      if (audio === ALL) stop_all_audio();
      else for (const id of find_sounds(audio)) AudioPlayer.stop(id);
    },

    // Of older projects.
    play_audio: play,
    play_audio_and_wait: play_and_wait,
    set_volume_or_rate,
    change_volume_or_rate,
    stop_all_audios: stop_all_audio,
  };
}
