import { clamp } from '#app/utils/numbers.ts';
import {
  EMPTY_PIECE,
  get_8n_time_by_bpm,
  type InstrumentEnum,
  NO_OBB,
  notes_at,
  type ProcessedMidi,
  recorded_bpm,
  type ToneNote,
} from '../piece.ts';
import { activate_audio_context, get_output } from './audio_output.ts';
import { backing_tracks, instruments } from './resources.ts';
import { trace } from './trace.ts';
import { join_transport, leave_transport } from './transport.ts';
import { start_backing, start_note, type Voice } from './voices.ts';

/** Seconds by which steps are handed to the audio clock ahead of time: the page may be busy for as long. */
const LOOKAHEAD = 1;
/** Seconds by which the page may fall behind, and the piece still keep its beat. */
const MAX_LAG = 0.5;
/** How many notes can sound at once. Only a piece made to choke the page has more. */
const MAX_VOICES = 100;
/** Seconds from the request to the first step. */
const LEAD = 0.04;
/** Seconds by which an end is told ahead of time: who waits for it can play what follows on the beat. */
const END_LEAD = 0.1;

export const StateEnum = { PLAYING: 1, STOP: 2, PAUSE: 3 } as const;

/** A play that stops by itself has ended first. A pause is neither. */
type MidiVexEventType = 'start' | 'playing' | 'end' | 'stop';
/** `names` are the notes of the step being heard, held ones included; `time` is when it begins on the audio clock. */
type Listener = (names: string[], info: MidiInfo, time?: number) => void;
type MidiInfo = ReturnType<MidiVex['get_midi_info']>;

type Step = { step: number; time: number; seconds: number; names: string[] };
/** Its first step, and the one after its last. */
type Part = { from: number; end: number };

type Play = Part & {
  next_step: number;
  next_time?: number;
  /** Handed to the audio clock, and not yet heard. */
  ahead: Step[];
  heard?: Step;
  voices: Map<ToneNote, Voice | undefined>;
  backing?: Voice<AudioBufferSourceNode>;
  /** All its sounds go through here, so that stopping also silences those that lie ahead. */
  gain: GainNode;
  /** Where those go in that are planned now: a change of plan silences the others from the next step on. */
  plan: GainNode;
};

/** Plays one piece step by step, on its instrument and over its backing track. */
export class MidiVex {
  private current_piece: ProcessedMidi;
  private instrument: InstrumentEnum;
  private volume = 100;
  private playback_rate = 1;
  private loop: { start: number; end: number } | undefined;
  private current_play: Play | undefined;
  /** What is left of a paused play. */
  private paused: Part | undefined;
  private readonly events: Record<MidiVexEventType, Map<number, Listener>> = {
    start: new Map(),
    playing: new Map(),
    end: new Map(),
    stop: new Map(),
  };
  private last_event_id = 0;

  constructor(piece = EMPTY_PIECE) {
    this.current_piece = piece;
    this.instrument = piece.inst;
  }

  get piece() {
    return this.current_piece;
  }

  get is_playing() {
    return this.current_play !== undefined;
  }

  /** Takes another piece, which gets the backing track of the one before, or only another backing track. */
  update({ midi, obb = this.current_piece.obb }: { midi?: ProcessedMidi; obb?: string }) {
    this.stop();
    if (midi) {
      this.instrument = midi.inst;
      this.playback_rate = 1;
    }
    this.current_piece = { ...(midi ?? this.current_piece), obb };
    return this;
  }

  clear_obb() {
    return this.update({ obb: NO_OBB });
  }

  /** Resolves when the instrument and the backing track are there, or have failed to load. */
  load() {
    return Promise.all([instruments.init(this.instrument), backing_tracks.init(this.current_piece.obb)]);
  }

  /** Plays the piece, or what a pause has left of it. Tells whether there is anything to hear. */
  play() {
    return this.is_playing || this.start(this.paused ?? { from: 0, end: this.current_piece.length });
  }

  /**
   * Plays the steps `from` to `to`, in place of what it was playing. Tells whether there is anything to hear.
   * `time` is when the first is due on the audio clock; once that step would be over, it counts no more.
   */
  play_part(from: number, to = from, time?: number) {
    if (from >= this.current_piece.length) return false;
    if (this.current_play || this.paused) this.stop();
    return this.start({ from, end: Math.min(to + 1, this.current_piece.length) }, time);
  }

  private start({ from, end }: Part, time = Number.NEGATIVE_INFINITY) {
    void this.load();
    if (from >= end || !instruments.get(this.instrument)) return false;
    const { context, destination } = get_output();
    const gain = new GainNode(context, { gain: this.volume / 100 });
    gain.connect(destination);
    this.paused = undefined;
    const plan = new GainNode(context);
    plan.connect(gain);
    const next_time = time + this.step_seconds() > context.currentTime ? time : undefined;
    this.current_play = { from, end, next_step: from, next_time, ahead: [], voices: new Map(), gain, plan };
    activate_audio_context();
    join_transport(this.tick);
    return true;
  }

  /** The next `play` goes on with the step after the one being heard. */
  pause() {
    const play = this.silence();
    if (!play) return;
    trace('midi pause');
    const { from, end, heard } = play;
    this.paused = { from: heard ? Math.min(this.step_after(heard.step), end - 1) : from, end };
  }

  /** Also ends a loop. */
  stop() {
    const was_stopped = !this.current_play && !this.paused;
    this.silence();
    this.paused = undefined;
    this.loop = undefined;
    if (!was_stopped) this.emit('stop');
  }

  private silence() {
    const play = this.current_play;
    if (!play) return undefined;
    this.current_play = undefined;
    leave_transport(this.tick);
    // At the end, the last notes are released already.
    if (play.heard?.step === play.end) return play;
    const now = play.gain.context.currentTime;
    play.gain.gain.setTargetAtTime(0, now, 0.02);
    for (const voice of [...play.voices.values(), play.backing]) voice?.release(now);
    return play;
  }

  /** Takes back the steps that are not heard yet: what they were planned by has changed. */
  private plan_again() {
    const play = this.current_play;
    if (!play) return;
    const { context } = play.gain;
    const begun = play.ahead.filter(({ time }) => time <= context.currentTime);
    const next = play.ahead[begun.length];
    if (!next) return;
    const last = begun.at(-1) ?? play.heard;
    play.ahead = begun;
    play.next_step = last ? this.step_after(last.step) : next.step;
    play.next_time = next.time;
    play.plan.gain.setTargetAtTime(0, next.time, 0.02);
    this.release(play, next.time);
    play.backing?.release(next.time);
    play.backing = undefined;
    play.plan = new GainNode(context);
    play.plan.connect(play.gain);
    join_transport(this.tick);
  }

  /** Repeats the steps `start` to `end` until the player is stopped. What lies outside the piece is ignored. */
  set_loop(is_on: boolean, start = 0, end = this.current_piece.length - 1) {
    const last = this.current_piece.length - 1;
    if (start < 0 || end < start || start > last) return;
    this.loop = is_on ? { start: Math.floor(start), end: Math.min(Math.floor(end), last) } : undefined;
    this.plan_again();
  }

  /** Where the play is, in steps and fractions of one. */
  get_position() {
    const { heard, from = this.paused?.from ?? 0 } = this.current_play ?? {};
    return heard ? heard.step + (get_output().context.currentTime - heard.time) / heard.seconds : from;
  }

  get_midi_info() {
    const { header, obb, length, bpm } = this.current_piece;
    const { PLAYING, PAUSE, STOP } = StateEnum;
    return {
      name: header.name,
      obb_name: obb,
      step: this.current_play?.heard?.step ?? this.get_position(),
      state: this.current_play ? PLAYING : this.paused ? PAUSE : STOP,
      playback_rate: this.playback_rate,
      loop_part: this.loop,
      volume: this.volume,
      instrument_name: this.instrument,
      length,
      bpm,
      duration: length * get_8n_time_by_bpm(bpm),
    };
  }

  /** An instrument that is not ready yet takes over when it is. */
  set_instrument(name: InstrumentEnum) {
    const take = () => {
      if (!instruments.get(name) || name === this.instrument) return;
      this.instrument = name;
      this.plan_again();
    };
    if (instruments.get(name)) take();
    else void instruments.init(name).then(take);
  }

  /** From 0 to 100. */
  set_volume(volume: number) {
    this.volume = clamp(volume, 0, 100) || 0;
    this.current_play?.gain.gain.setTargetAtTime(this.volume / 100, get_output().context.currentTime, 0.02);
  }

  set_playback_rate(rate: number) {
    if (rate === this.playback_rate) return;
    this.playback_rate = rate;
    this.plan_again();
  }

  set_playback_rate_by_bpm(bpm: number) {
    this.set_playback_rate(bpm / this.current_piece.bpm);
  }

  /** Gives the id by which `remove_event` knows the listener. */
  register_event(type: MidiVexEventType, listener: Listener) {
    this.events[type].set(++this.last_event_id, listener);
    return this.last_event_id;
  }

  remove_event(type: MidiVexEventType, id: number) {
    this.events[type].delete(id);
  }

  remove_all_event() {
    for (const listeners of Object.values(this.events)) listeners.clear();
  }

  private emit(type: MidiVexEventType, { names, time }: Partial<Step> = {}) {
    trace(`midi ${type}`);
    for (const listener of [...this.events[type].values()]) listener(names ?? [], this.get_midi_info(), time);
  }

  private readonly tick = (now: number) => {
    const play = this.current_play;
    if (!play) return;
    play.next_time ??= now + LEAD;
    // After a long stall the piece goes on where it was, rather than losing all the notes in between.
    if (play.next_time < now - MAX_LAG && play.next_step < play.end) {
      play.next_time = now + LEAD;
      play.backing?.release(now);
      play.backing = undefined;
    }
    while (play.next_step <= play.end && play.next_time < now + LOOKAHEAD) {
      const step = play.next_step;
      play.next_time += this.schedule(play, step, play.next_time, now);
      play.next_step = step === play.end ? step + 1 : this.step_after(step);
      if (play.next_step <= step) this.release(play, play.next_time);
    }
    const is_due = ({ step, time }: Step) => time <= now + (step === play.end ? END_LEAD : 0);
    while (this.current_play === play && play.ahead[0] && is_due(play.ahead[0])) this.hear(play, play.ahead[0]);
  };

  private step_seconds() {
    return get_8n_time_by_bpm(this.current_piece.bpm) / this.playback_rate;
  }

  /** From beyond the loop, too, its beginning is next: it may have been set while the play was there. */
  private step_after(step: number) {
    return this.loop && step >= this.loop.end ? this.loop.start : step + 1;
  }

  private hear(play: Play, heard: Step) {
    const is_first = !play.heard;
    play.heard = heard;
    play.ahead.shift();
    if (is_first) this.emit('start');
    if (heard.step < play.end) return this.emit('playing', heard);
    this.emit('end', heard);
    this.stop();
  }

  private release(play: Play, time: number, held: ToneNote[] = []) {
    for (const [note, voice] of play.voices) {
      if (held.includes(note)) continue;
      voice?.release(time);
      play.voices.delete(note);
    }
  }

  /** Hands a step to the audio clock, and gives its length. The step after the last only releases. */
  private schedule(play: Play, step: number, time: number, now: number) {
    const seconds = this.step_seconds();
    const notes = step < play.end ? notes_at(this.current_piece, step) : [];
    this.release(play, time, notes);
    // A step that is over already would only sound on top of the next.
    const is_over = time + seconds <= now;
    for (const note of is_over ? [] : notes) {
      if (play.voices.size === MAX_VOICES) break;
      if (!play.voices.has(note)) play.voices.set(note, start_note(this.instrument, note.name, time, play.plan));
    }
    if (step === play.end) play.backing?.release(time);
    else if (!is_over) this.accompany(play, step, time, seconds, now);
    play.ahead.push({ step, time, seconds, names: notes.map(({ name }) => name) });
    return seconds;
  }

  /** The backing track follows the length of each step. One that loads late joins in at the right beat. */
  private accompany(play: Play, step: number, time: number, seconds: number, now: number) {
    const [buffer, bpm] = [backing_tracks.get(this.current_piece.obb), recorded_bpm(this.current_piece.obb)];
    if (!buffer || !bpm) return;
    const recorded_step = 60 / bpm / 2;
    const start = Math.max(time, now);
    play.backing ??= start_backing(buffer, start, (step + (start - time) / seconds) * recorded_step, play.plan);
    play.backing.source.playbackRate.setValueAtTime(recorded_step / seconds, start);
  }
}
