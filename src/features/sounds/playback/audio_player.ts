/** Decodes sounds and plays them. It knows them by id and nothing of the project. */
import { Howl, Howler } from 'howler';
import { in_slices } from '#app/utils/in_slices.ts';
import { data_url_to_blob } from '#app/utils/read_files.ts';
import { audio_duration } from '#app/utils/sounds.ts';
import { is_data_url } from '#app/utils/urls.ts';
import { clamp_level } from '../sound_levels.ts';
import { declared_length } from './declared_length.ts';
import { type SoundOutput, StreamedSound } from './streamed_sound.ts';

// The output is woken by `wake` and then stays awake: resuming it would delay a game's next sound.
Howler.autoUnlock = false;
Howler.autoSuspend = false;

/** How often one sound can be heard at once, beside those that scripts wait for. A quick loop would choke the output. */
const MAX_VOICES = 16;
const DECODE_FAILURE = 'Decoding audio data failed.';
/** Characters of a data URL. Shorter ones hold no long sound. */
const SHORT_DATA = 60_000;
/** Seconds that are decoded as a whole: of one sound, and of all. An hour takes up to 1.4 GB. */
const MOST_DECODED = { of_one: 300, of_all: 2700 };

/** The data is no sound, as opposed to a sound that could not be fetched. */
export class DecodeError extends Error {}

/** Exactly one of them is called for each playback. */
type Outcomes = { on_end?: () => void; on_error?: (error: unknown) => void; on_stop?: () => void };

/** `voice` is howler's id, from the moment the sound is decoded. */
type Playback = Outcomes & { voice?: number };

type Sound = {
  /** A promise until the data has arrived. */
  url: string | Promise<string>;
  /** From the moment the sound can be played. */
  output?: SoundOutput;
  loaded: Promise<SoundOutput>;
  load: () => void;
  /** Also ends the wait for a sound that nobody needs any more. */
  unload: () => void;
  /** Seconds that fill the memory. A short sound does not count. */
  decoded: number;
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

const fits_memory = (seconds: number) =>
  seconds <= MOST_DECODED.of_one &&
  [...sounds.values()].reduce((sum, { decoded }) => sum + decoded, seconds) <= MOST_DECODED.of_all;

/** From a few megabytes, some would fill hundreds. */
async function stream_if_long(sound: Sound, data_url: string, on_end: (voice: number) => void) {
  if (!is_data_url(data_url) || data_url.length < SHORT_DATA) return undefined;
  let seconds = declared_length(data_url);
  if (seconds === undefined || !fits_memory(seconds)) {
    const url = URL.createObjectURL(data_url_to_blob(data_url));
    // The decoder has the last word on what is a sound.
    seconds = await audio_duration(url).catch(() => 0);
    if (!fits_memory(seconds)) return new StreamedSound(url, seconds, on_end);
    URL.revokeObjectURL(url);
  }
  sound.decoded = seconds;
  return undefined;
}

function decode(url: string, on_end: (voice: number) => void) {
  // The decoder goes by the data; naming a format only keeps howler from judging by the URL.
  const howl = new Howl({ src: [url], format: ['wav'], pool: MAX_VOICES, preload: false });
  howl.on('end', on_end);
  return new Promise<SoundOutput>((resolve, reject) => {
    howl.once('load', () => resolve(howl));
    howl.once('loaderror', (_, message) => {
      howl.unload();
      const is_refused = message === DECODE_FAILURE;
      reject(is_refused ? new DecodeError(message) : new Error(`The sound could not be loaded: ${message}`));
    });
    howl.load();
  });
}

async function open_output(sound: Sound) {
  const on_end = (voice: number) => {
    const playback = [...sound.playbacks].find((one) => one.voice === voice);
    if (playback && sound.playbacks.delete(playback)) playback.on_end?.();
  };
  const url = await sound.url;
  sound.url = url;
  try {
    return (await stream_if_long(sound, url, on_end)) ?? (await decode(url, on_end));
  } catch (error) {
    const is_damaged = error instanceof DOMException && error.name === 'InvalidCharacterError';
    throw is_damaged ? new DecodeError('The data URL is damaged.', { cause: error }) : error;
  }
}

function create_sound(url: Sound['url']): Sound {
  let opening: Promise<SoundOutput> | undefined;
  let load = () => {};
  let give_up = () => {};
  const loaded = new Promise<SoundOutput>((resolve, reject) => {
    load = () => {
      opening = open_output(sound);
      opening.then(resolve, reject);
    };
    give_up = () => reject(new Error('The sound was removed before it was loaded.'));
  });
  function unload() {
    give_up();
    do_in_turn(() => opening?.then((output) => output.unload()).catch(() => {}));
  }
  const sound: Sound = { url, loaded, load, unload, decoded: 0, volume: 1, rate: 1, playbacks: new Set() };
  loaded.then(
    (output) => {
      output.volume(sound.volume);
      output.rate(sound.rate);
      sound.output = output;
    },
    () => {}, // `AudioPlayer.load` reports it
  );
  return sound;
}

function stop_playback({ output, playbacks }: Sound, playback: Playback) {
  if (!playbacks.delete(playback)) return;
  if (playback.voice !== undefined) output?.stop(playback.voice);
  playback.on_stop?.();
}

export const AudioPlayer = {
  /** Resolves with the duration in seconds. What is played before then starts when it is decoded. */
  async load(id: string, url: Sound['url']): Promise<number> {
    let sound = sounds.get(id);
    if (sound?.url !== url) {
      AudioPlayer.unload(id);
      sound = create_sound(url);
      sounds.set(id, sound);
      do_in_turn(sound.load);
    }
    try {
      return (await sound.loaded).duration();
    } catch (error) {
      const failed = [...sound.playbacks];
      sound.playbacks.clear();
      if (sounds.get(id) === sound) AudioPlayer.unload(id);
      for (const { on_error } of failed) on_error?.(error);
      throw error;
    }
  },

  unload(id: string) {
    const sound = sounds.get(id);
    if (!sound) return;
    sounds.delete(id);
    waiting.delete(sound.load);
    for (const playback of [...sound.playbacks]) stop_playback(sound, playback);
    sound.unload();
  },

  check_sound: (id: string) => sounds.has(id),
  is_playing: (id: string) => Boolean(sounds.get(id)?.playbacks.size),

  /** Plays the sound from its start, over what is playing of it already. */
  play(id: string, outcomes: Outcomes = {}) {
    const sound = sounds.get(id);
    if (!sound) throw new Error(`The sound ${id} is not loaded.`);
    AudioPlayer.wake();
    const { playbacks } = sound;
    const unawaited = [...playbacks].filter(({ on_end }) => !on_end);
    const [oldest] = unawaited;
    // What has to wait for its data would start all at once.
    if (oldest && unawaited.length >= (typeof sound.url === 'string' ? MAX_VOICES : 1)) stop_playback(sound, oldest);
    const playback: Playback = { ...outcomes };
    playbacks.add(playback);
    do_now(sound.load);
    const start = (output: SoundOutput) => {
      if (playbacks.has(playback)) playback.voice = output.play();
    };
    if (sound.output) start(sound.output);
    else sound.loaded.then(start, () => {}); // `load` reports the failure
    return {
      fade_out(milliseconds: number) {
        if (!playbacks.has(playback)) return;
        if (playback.voice !== undefined) sound.output?.fade(sound.volume, 0, milliseconds, playback.voice);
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
    const output = sound?.output;
    return output && voice !== undefined ? output.seek(voice) / output.duration() || 0 : 0;
  },

  get_volume: (id: string) => sounds.get(id)?.volume ?? 1,
  get_rate: (id: string) => sounds.get(id)?.rate ?? 1,

  set_volume(id: string, volume: number) {
    const sound = sounds.get(id);
    if (!sound || sound.volume === volume) return;
    sound.volume = clamp_level('volume', volume);
    sound.output?.volume(sound.volume);
  },

  set_rate(id: string, rate: number) {
    const sound = sounds.get(id);
    if (!sound || sound.rate === rate) return;
    sound.rate = clamp_level('playback_rate', rate);
    sound.output?.rate(sound.rate);
  },

  /** Browsers keep the output asleep until it is resumed after a gesture. */
  wake() {
    if (Howler.ctx?.state === 'suspended') void Howler.ctx.resume();
  },
};
