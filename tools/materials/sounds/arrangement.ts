/** Plays a piece of music and mixes it into a loop. */
import { amplify, fade_out, type Samples, to_mono } from '../../audio/samples.ts';
import { type load_sound_font, type Note, render, type Track } from '../../audio/sound_font.ts';
import { DRUMS, type Drum, type Instrument, PROGRAMS } from './instruments.ts';
import { from_decibels, momentary_loudness } from './mastering.ts';
import { count_bars, keys_in_chord, keys_of_notes, read_steps, type Step } from './notation.ts';
import { mix, random_numbers, reverb, sample_count, shape } from './signal.ts';

type SoundFont = ReturnType<typeof load_sound_font>;

type Part = {
  /** In dB against the tune. Each part is measured, so it does not matter how loud its instrument was recorded. */
  level: number;
  /** From -1, left, to 1. */
  pan?: number;
  /** The first bar that it plays and the one after its last, from 0; all without. */
  bars?: [number, number];
} & (
  | {
      instrument: Instrument;
      /** An accompaniment, repeated; without one the part plays the tune. */
      pattern?: string;
      /** The lowest root of the accompaniment, as a note. */
      from?: string;
      /** Octaves above the tune as written. */
      octave?: number;
      /** How much of its length a note is held. */
      hold?: number;
    }
  /** One sign for each step of a bar, repeated: "X" is loud, "x" soft. */
  | { drums: Partial<Record<Drum, string>> }
);

export type Piece = {
  /** Beats a minute, and a bar. */
  tempo: number;
  beats: number;
  /** How late the second half of a beat comes, in beats. */
  swing?: number;
  /** The share of reverb. */
  room: number;
  /** Both as lines of `notation.ts`, of the same number of bars. */
  chords: string;
  tune: string;
  parts: Part[];
};

/** What still rings at the end is laid over the beginning. */
const RING_OUT = 4;
/** A program restarts a sound after a short gap. With both ends at zero that does not click either. */
const EDGE = 0.004;

type Strike = Step & { keys: number[]; velocity: number };

function repeated(line: string, bars: number): Step[] {
  const period = count_bars(line);
  return Array.from({ length: Math.ceil(bars / period) }, (_, round) =>
    read_steps(line).map((step) => ({ ...step, start: step.start + round * period })),
  ).flat();
}

function strikes_of(part: Part, piece: Piece): Strike[] {
  const bars = count_bars(piece.tune);
  if ('drums' in part) {
    return Object.entries(part.drums).flatMap(([drum, signs]) =>
      repeated([...signs].join(' '), bars).map((step) => ({
        ...step,
        keys: [DRUMS[drum as Drum]],
        velocity: step.word === 'X' ? 100 : 68,
      })),
    );
  }
  const { pattern, from = 'C3', octave = 0, hold = 0.92 } = part;
  const chords = read_steps(piece.chords);
  const keys_at = ({ word, start }: Step) => {
    if (!pattern) return keys_of_notes(word).map((key) => key + 12 * octave);
    const chord = chords.findLast((one) => one.start <= start + 1e-6)?.word ?? '';
    return keys_in_chord(word, chord, Math.min(...keys_of_notes(from)));
  };
  return repeated(pattern ?? piece.tune, bars).map((step) => {
    const accent = step.start % 1 === 0 ? 8 : (step.start * piece.beats) % 1 === 0 ? 2 : -5;
    return { ...step, length: step.length * hold, keys: keys_at(step), velocity: (pattern ? 76 : 88) + accent };
  });
}

function track_of(part: Part, piece: Piece, seed: number): Track {
  const { tempo, beats, swing = 0 } = piece;
  const [first, end] = part.bars ?? [0, count_bars(piece.tune)];
  const random = random_numbers(seed);
  const time_of = (bar: number) => {
    const beat = bar * beats;
    return ((beat + swing * (1 - Math.abs(2 * (beat % 1) - 1))) * 60) / tempo;
  };
  const notes = strikes_of(part, piece)
    .filter(({ start }) => start >= first && start < end)
    .flatMap(({ start, length, keys, velocity }) =>
      // No hand strikes the keys of a chord at once, or twice with the same force.
      keys.map(
        (key, index): Note => ({
          key,
          start: time_of(start) + index * 0.006,
          duration: time_of(start + length) - time_of(start),
          velocity: Math.round(velocity + 5 * random()),
        }),
      ),
    );
  return 'drums' in part ? { program: 0, is_drums: true, notes } : { program: PROGRAMS[part.instrument], notes };
}

/** The usual loudness of a part while it plays. */
function playing_loudness(samples: Samples) {
  const levels = momentary_loudness([samples]);
  const audible = levels.filter((level) => level > (levels[0] ?? 0) - 20);
  return audible[Math.floor(audible.length / 4)] ?? 0;
}

function close_loop(samples: Samples, seconds: number) {
  const length = sample_count(seconds);
  const loop = mix([samples.slice(0, length)], [samples.slice(length)]);
  return fade_out(
    shape(loop, (time) => Math.min(time / EDGE, 1)),
    EDGE,
  );
}

/** The left and the right channel. */
export async function render_piece(font: SoundFont, piece: Piece): Promise<Samples[]> {
  const bars = count_bars(piece.tune);
  if (count_bars(piece.chords) !== bars) throw new Error('The chords and the tune differ in length.');
  const seconds = (bars * piece.beats * 60) / piece.tempo;
  const stems: { samples: Samples; pan: number; is_dry: boolean }[] = [];
  for (const [index, part] of piece.parts.entries()) {
    const played = to_mono(await render(font, [track_of(part, piece, index + 1)], seconds + RING_OUT));
    const samples = amplify(played, from_decibels(part.level - 24 - playing_loudness(played)));
    // Reverb would blur the bass.
    stems.push({ samples, pan: part.pan ?? 0, is_dry: 'instrument' in part && part.instrument.endsWith('bass') });
  }
  const send = mix(...stems.filter(({ is_dry }) => !is_dry).map(({ samples }): [Samples] => [samples]));
  return [-1, 1].map((side) => {
    const dry = stems.map(({ samples, pan }): [Samples, number, number] => [samples, 0, Math.sqrt(1 + side * pan)]);
    return close_loop(mix(...dry, [reverb(send, side > 0 ? 23 : 0), 0.015, piece.room]), seconds);
  });
}
