import { clamp } from '#app/utils/numbers.ts';
import {
  get_8n_time_by_bpm,
  type InstrumentEnum,
  notes_at,
  type ProcessedMidi,
  recorded_bpm,
  type ToneNote,
} from '../piece.ts';
import { activate_audio_context, get_output } from './audio_output.ts';
import { backing_tracks, instruments } from './resources.ts';
import { join_transport, leave_transport } from './transport.ts';
import { start_backing, start_note, type Voice } from './voices.ts';

/** Seconds by which steps are handed to the audio clock ahead of time: the page may be busy for as long. */
const LOOKAHEAD = 0.3;
/** Seconds by which the page may fall behind, and the piece still keep its beat. */
const MAX_LAG = 0.5;
/** Seconds from the request to the first step. */
const LEAD = 0.04;

type Listeners = {
  /** A step is being heard, with these notes, held ones included. */
  on_step?(step: number, names: string[]): void;
  /** The play has ended or was stopped. */
  on_stop?(): void;
};

type Step = { step: number; time: number; seconds: number; names: string[] };

type Play = Listeners & {
  from: number;
  /** The step after the last. */
  end: number;
  next_step: number;
  next_time?: number;
  /** Handed to the audio clock, and not yet heard. */
  ahead: Step[];
  heard?: Step;
  voices: Map<ToneNote, Voice | undefined>;
  backing?: Voice<AudioBufferSourceNode>;
  /** All its sounds go through here, so that stopping also silences those that lie ahead. */
  gain: GainNode;
};

/** Plays one piece step by step, on its instrument and over its backing track. */
export class MidiVex {
  readonly piece: ProcessedMidi;
  playback_rate = 1;
  #instrument: InstrumentEnum;
  #volume = 100;
  #play: Play | undefined;

  constructor(piece: ProcessedMidi) {
    this.piece = piece;
    this.#instrument = piece.inst;
  }

  get is_playing() {
    return this.#play !== undefined;
  }

  /** Resolves when the instrument and the backing track are there, or have failed to load. */
  load() {
    return Promise.all([instruments.init(this.#instrument), backing_tracks.init(this.piece.obb)]);
  }

  /** Plays the steps `from` to `to`, in place of what it was playing. Tells whether there is anything to hear. */
  play(listeners: Listeners = {}, from = 0, to = Number.POSITIVE_INFINITY) {
    this.stop();
    void this.load();
    const end = Math.min(to + 1, this.piece.length);
    if (from >= end || !instruments.get(this.#instrument)) return false;
    const { context, destination } = get_output();
    const gain = new GainNode(context, { gain: this.#volume / 100 });
    gain.connect(destination);
    this.#play = { ...listeners, from, end, next_step: from, ahead: [], voices: new Map(), gain };
    activate_audio_context();
    join_transport(this.#tick);
    return true;
  }

  stop() {
    const play = this.#play;
    if (!play) return;
    this.#play = undefined;
    leave_transport(this.#tick);
    const now = play.gain.context.currentTime;
    play.gain.gain.setTargetAtTime(0, now, 0.02);
    for (const voice of [...play.voices.values(), play.backing]) voice?.release(now);
    play.on_stop?.();
  }

  /** Where the play is, in steps and fractions of one. */
  get_position() {
    const { heard, from = 0 } = this.#play ?? {};
    return heard ? heard.step + (get_output().context.currentTime - heard.time) / heard.seconds : from;
  }

  /** An instrument that is not ready yet takes over when it is. */
  set_instrument(name: InstrumentEnum) {
    const take = () => {
      if (instruments.get(name)) this.#instrument = name;
    };
    if (instruments.get(name)) take();
    else void instruments.init(name).then(take);
  }

  /** From 0 to 100. */
  set_volume(volume: number) {
    this.#volume = clamp(volume, 0, 100) || 0;
    this.#play?.gain.gain.setTargetAtTime(this.#volume / 100, get_output().context.currentTime, 0.02);
  }

  readonly #tick = (now: number) => {
    const play = this.#play;
    if (!play) return;
    play.next_time ??= now + LEAD;
    // After a long stall the piece goes on where it was, rather than losing all the notes in between.
    if (play.next_time < now - MAX_LAG && play.next_step < play.end) {
      play.next_time = now + LEAD;
      play.backing?.release(now);
      play.backing = undefined;
    }
    while (play.next_step <= play.end && play.next_time < now + LOOKAHEAD) {
      play.next_time += this.#schedule(play, play.next_step++, play.next_time, now);
    }
    while (this.#play === play && play.ahead[0] && play.ahead[0].time <= now) {
      play.heard = play.ahead[0];
      play.ahead.shift();
      if (play.heard.step === play.end) this.stop();
      else play.on_step?.(play.heard.step, play.heard.names);
    }
  };

  /** Hands a step to the audio clock, and gives its length. The step after the last only releases. */
  #schedule(play: Play, step: number, time: number, now: number) {
    const seconds = get_8n_time_by_bpm(this.piece.bpm) / this.playback_rate;
    const notes = step < play.end ? notes_at(this.piece, step) : [];
    for (const [note, voice] of play.voices) {
      if (notes.includes(note)) continue;
      voice?.release(time);
      play.voices.delete(note);
    }
    // A step that is over already would only sound on top of the next.
    for (const note of time + seconds > now ? notes : []) {
      if (!play.voices.has(note)) play.voices.set(note, start_note(this.#instrument, note.name, time, play.gain));
    }
    if (step === play.end) play.backing?.release(time);
    else if (time >= now) this.#accompany(play, step, time, seconds);
    play.ahead.push({ step, time, seconds, names: notes.map(({ name }) => name) });
    return seconds;
  }

  /** The backing track follows the length of each step. One that loads late joins in at the right beat. */
  #accompany(play: Play, step: number, time: number, seconds: number) {
    const [buffer, bpm] = [backing_tracks.get(this.piece.obb), recorded_bpm(this.piece.obb)];
    if (!buffer || !bpm) return;
    const recorded_step = 60 / bpm / 2;
    play.backing ??= start_backing(buffer, time, step * recorded_step, play.gain);
    play.backing.source.playbackRate.setValueAtTime(recorded_step / seconds, time);
  }
}
