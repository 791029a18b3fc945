/** Decodes sounds and plays them. It knows them by id and nothing of the project. */
import { Howl, Howler } from 'howler';
import { in_slices } from '#app/utils/in_slices.ts';
import { clamp_level } from '../sound_levels.ts';

// The output is woken by `wake` and then stays awake: resuming it would delay a game's next sound.
Howler.autoUnlock = false;
Howler.autoSuspend = false;

/** How often one sound can be heard at once. A loop that starts it in every frame would choke the output. */
const MAX_VOICES = 16;
const DECODE_FAILURE = 'Decoding audio data failed.';

/** The data is no sound, as opposed to a sound that could not be fetched. */
export class DecodeError extends Error {}

/** Exactly one of them is called for each playback. */
type Outcomes = { on_end?: () => void; on_error?: (error: unknown) => void; on_stop?: () => void };

/** `voice` is howler's id, from the moment the sound is decoded. */
type Playback = Outcomes & { voice?: number };

type Sound = {
  url: string;
  howl: Howl;
  decoded: Promise<void>;
  decode: () => void;
  /** Ends the wait for a sound that nobody needs any more. */
  give_up: () => void;
  volume: number;
  rate: number;
  /** Oldest first. */
  playbacks: Set<Playback>;
};

const sounds = new Map<string, Sound>();

/** Sounds to be decoded or forgotten. Thousands at once would hold up the page. */
const waiting = new Set<() => void>();

function do_in_turn(task: () => void) {
  waiting.add(task);
  if (waiting.size === 1) queueMicrotask(() => in_slices(waiting, do_now));
}

function do_now(task: () => void) {
  if (waiting.delete(task)) task();
}

function create_sound(url: string): Sound {
  // The decoder goes by the data; naming a format only keeps howler from judging by the URL.
  const howl = new Howl({ src: [url], format: ['wav'], pool: MAX_VOICES, preload: false });
  let decode = () => {};
  let give_up = () => {};
  const decoded = new Promise<void>((resolve, reject) => {
    howl.once('load', () => resolve());
    howl.once('loaderror', (_, message) => {
      const is_refused = message === DECODE_FAILURE;
      reject(is_refused ? new DecodeError(message) : new Error(`The sound could not be loaded: ${message}`));
    });
    decode = () => {
      try {
        howl.load();
      } catch (error) {
        reject(new DecodeError('The data URL is damaged.', { cause: error }));
      }
    };
    give_up = () => reject(new Error('The sound was removed before it was loaded.'));
  });
  const playbacks = new Set<Playback>();
  howl.on('end', (voice) => {
    const playback = [...playbacks].find((one) => one.voice === voice);
    if (playback && playbacks.delete(playback)) playback.on_end?.();
  });
  return { url, howl, decoded, decode, give_up, volume: 1, rate: 1, playbacks };
}

function stop_playback({ howl, playbacks }: Sound, playback: Playback) {
  if (!playbacks.delete(playback)) return;
  if (playback.voice !== undefined) howl.stop(playback.voice);
  playback.on_stop?.();
}

export const AudioPlayer = {
  /** Resolves with the duration in seconds. What is played before then starts when it is decoded. */
  async load(id: string, url: string): Promise<number> {
    let sound = sounds.get(id);
    if (sound?.url !== url) {
      AudioPlayer.unload(id);
      sound = create_sound(url);
      sounds.set(id, sound);
      do_in_turn(sound.decode);
    }
    try {
      await sound.decoded;
    } catch (error) {
      const failed = [...sound.playbacks];
      sound.playbacks.clear();
      if (sounds.get(id) === sound) AudioPlayer.unload(id);
      for (const { on_error } of failed) on_error?.(error);
      throw error;
    }
    return sound.howl.duration();
  },

  unload(id: string) {
    const sound = sounds.get(id);
    if (!sound) return;
    sounds.delete(id);
    waiting.delete(sound.decode);
    sound.give_up();
    for (const playback of [...sound.playbacks]) stop_playback(sound, playback);
    do_in_turn(() => sound.howl.unload());
  },

  check_sound: (id: string) => sounds.has(id),

  /** Plays the sound from its start, over what is playing of it already. */
  play(id: string, outcomes: Outcomes = {}) {
    const sound = sounds.get(id);
    if (!sound) throw new Error(`The sound ${id} is not loaded.`);
    const { howl, playbacks } = sound;
    const [oldest] = playbacks;
    if (oldest && playbacks.size >= MAX_VOICES) stop_playback(sound, oldest);
    const playback: Playback = { ...outcomes };
    playbacks.add(playback);
    do_now(sound.decode);
    const start = () => {
      if (playbacks.has(playback)) playback.voice = howl.play();
    };
    if (howl.state() === 'loaded') start();
    else sound.decoded.then(start, () => {}); // `load` reports the failure
    return {
      fade_out(milliseconds: number) {
        if (!playbacks.has(playback)) return;
        if (playback.voice !== undefined) howl.fade(sound.volume, 0, milliseconds, playback.voice);
        setTimeout(() => stop_playback(sound, playback), milliseconds);
      },
    };
  },

  /** Stops one sound, or without an id all. */
  stop(id?: string) {
    const stopped = id === undefined ? [...sounds.values()] : [sounds.get(id) ?? []].flat();
    // Listed first: what a callback starts is not stopped.
    const playing = stopped.flatMap((sound) => [...sound.playbacks].map((playback) => [sound, playback] as const));
    for (const [sound, playback] of playing) stop_playback(sound, playback);
  },

  /** How much of the latest playback has been heard, from 0 to 1. */
  get_progress(id: string): number {
    const sound = sounds.get(id);
    const voice = [...(sound?.playbacks ?? [])].at(-1)?.voice;
    return sound && voice !== undefined ? sound.howl.seek(voice) / sound.howl.duration() || 0 : 0;
  },

  get_volume: (id: string) => sounds.get(id)?.volume ?? 1,
  get_rate: (id: string) => sounds.get(id)?.rate ?? 1,

  set_volume(id: string, volume: number) {
    const sound = sounds.get(id);
    if (!sound || sound.volume === volume) return;
    sound.volume = clamp_level('volume', volume);
    sound.howl.volume(sound.volume);
  },

  set_rate(id: string, rate: number) {
    const sound = sounds.get(id);
    if (!sound || sound.rate === rate) return;
    sound.rate = clamp_level('playback_rate', rate);
    sound.howl.rate(sound.rate);
  },

  /** Browsers keep the output asleep until it is resumed after a gesture. */
  wake() {
    if (Howler.ctx?.state === 'suspended') void Howler.ctx.resume();
  },
};
