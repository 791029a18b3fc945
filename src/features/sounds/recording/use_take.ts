import { useEffect, useState } from 'react';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { open_project_signal } from '#document/project_info.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { useText } from '#ui_kit/use_text.ts';
import { add_recorded_sound } from '../add_sounds.ts';
import { AudioRecorder } from '../microphone/audio_recorder.ts';
import { whole_seconds } from '../sound_length.ts';
import { sound_manager } from '../sound_manager.ts';
import { stop_all_audio } from '../stop_all_audio.ts';
import { show_sound_upload_error, sound_error_kind } from '../upload_errors.ts';
import { encode_mp3, mp3_length } from './mp3.ts';
import { MAX_TIME, take_name } from './take_texts.ts';

type TakePhase = 'empty' | 'starting' | 'recording' | 'recorded' | 'playing' | 'saving' | 'saved';

/** The file is ready a moment after the take has stopped. */
type Take = { file: Promise<Blob>; name: string; seconds: number };

const PLAYBACK_ID = 'recording dialog';

/** Whole seconds since the phase began, while it is one that counts. */
function useSecondsOf(phase: TakePhase) {
  const [count, set_count] = useState<{ phase: TakePhase; seconds: number }>();
  useEffect(() => {
    if (phase !== 'recording' && phase !== 'playing') return;
    const start = performance.now();
    const timer = setInterval(
      () => set_count({ phase, seconds: Math.round((performance.now() - start) / 1000) }),
      1000,
    );
    return () => {
      clearInterval(timer);
      set_count(undefined);
    };
  }, [phase]);
  return count?.phase === phase ? count.seconds : 0;
}

/** One take of the microphone: recorded, listened to, and saved as a sound. Unmounting ends whatever goes on. */
export function useTake() {
  const text = useText();
  const [recorder] = useState(() => new AudioRecorder({ sample_rate: 44100 }));
  const [phase, set_phase] = useState<TakePhase>('empty');
  const [take, set_take] = useState<Take>();
  const elapsed = Math.min(useSecondsOf(phase), MAX_TIME);

  useEffect(() => () => recorder.dispose(), [recorder]);
  useEffect(() => stop_all_audio, []);
  useEffect(() => {
    if (phase === 'recording' && elapsed === MAX_TIME) stop();
  });
  useEffect(() => {
    if (phase !== 'playing' || !take) return;
    let is_wanted = true;
    const end = () => is_wanted && set_phase('recorded');
    take.file
      .then(read_as_data_url)
      .then((url) => is_wanted && sound_manager.play_url(url, end, end, PLAYBACK_ID, end), end);
    return () => {
      is_wanted = false;
      sound_manager.stop(PLAYBACK_ID);
    };
  }, [phase, take]);

  function discard() {
    set_take(undefined);
    set_phase('empty');
  }

  function fail(error: unknown) {
    console.warn('The recording failed', error);
    show_error_toast('dialog/recording_dialog/fail_to_record');
    discard();
  }

  function start() {
    // A preview that still plays would be in the take.
    stop_all_audio();
    set_phase('starting');
    recorder.start_recording().then((has_started) => has_started && set_phase('recording'), fail);
  }

  function stop() {
    const { samples, sample_rate } = recorder.stop_recording();
    const file = encode_mp3({ samples: samples.subarray(0, MAX_TIME * sample_rate), sample_rate });
    file.catch(fail);
    // As the list of sounds will say.
    const seconds = Math.min(whole_seconds(mp3_length(samples.length) / sample_rate), MAX_TIME);
    set_take({ file, name: take_name(new Date(), text), seconds });
    set_phase('recorded');
  }

  /** After a failure the take is still there. */
  async function save() {
    if (!take) return;
    const project = open_project_signal();
    set_phase('saving');
    try {
      await add_recorded_sound(await take.file, take.name);
      set_phase('saved');
    } catch (error) {
      console.warn('The recording could not be added', error);
      // Whoever has opened another project has left the take behind.
      if (!project.aborted) show_sound_upload_error(sound_error_kind(error));
      set_phase('recorded');
    }
  }

  return {
    phase,
    /** Counts up while recording, and down while playing. */
    seconds: take ? Math.max(take.seconds - elapsed, 0) : elapsed,
    start,
    stop,
    discard,
    save,
    toggle_playing: () => set_phase(phase === 'playing' ? 'recorded' : 'playing'),
  };
}
