/** A MIDI piece: its instruments and backing tracks, and the grid of eighth notes by which it is played. */
import { NOTES } from '#blocks/definitions/project_data/piano_notes.ts';
import type { RawMidi } from '#document/project_document.ts';

export { NOTES, type RawMidi };

export const INIT_NAME = 'MIDI音乐';
export const BASE_BPM = 120;
export const STEPS_PER_BAR = 8;
const MAX_SECONDS = 3600;
const MAX_BPM = 1000;

/** Those that the painter and the blocks offer. */
export const INSTRUMENTS = ['game', 'joker', 'electric', 'dream', 'piano', 'guitar'] as const;
/** "midi" is a synthesizer; all others play samples. */
export const ALL_INSTRUMENTS = [...INSTRUMENTS, 'beat', 'midi'] as const;
export type InstrumentEnum = (typeof ALL_INSTRUMENTS)[number];

/** Older pieces may have another, for which there is no image. */
export const is_offered = (inst: InstrumentEnum) => INSTRUMENTS.some((one) => one === inst);

/** An "obb" is a backing track: a style, and the band of tempos that it was recorded for. */
export const NO_OBB = '__NONE__';
export const OBB_STYLES = ['funk', 'jazz', 'latin', 'dance', 'hiphop', 'rock'] as const;
export const OBB_TEMPOS = { low: 60, mid_low: 90, '': 120, mid_high: 150, high: 180 };
type SpeedStateEnum = keyof typeof OBB_TEMPOS;
/** Seconds that a backing track's file lasts beyond its whole bars. */
export const OBB_TAIL = 0.106;

function judge_speed_state(bpm: number): SpeedStateEnum {
  const band = Object.entries(OBB_TEMPOS).find(([, recorded]) => bpm < recorded + 15);
  return (band?.[0] ?? 'high') as SpeedStateEnum;
}

export const style_of = (obb: string) => OBB_STYLES.find((style) => style === obb.split('_')[0]) ?? NO_OBB;

/** The recording of the same style that suits a tempo. */
export function getObbBySpeed(obb: string, bpm: number) {
  const style = style_of(obb);
  return style === NO_OBB ? NO_OBB : [style, judge_speed_state(bpm)].filter(Boolean).join('_');
}

/** The tempo at which a backing track was recorded; none for an unknown name. */
export const recorded_bpm = (obb: string) =>
  Object.values(OBB_TEMPOS).find((bpm) => obb !== NO_OBB && getObbBySpeed(obb, bpm) === obb);

/** Seconds of an eighth note. */
export const get_8n_time_by_bpm = (bpm: number) => Number((60 / bpm / 2).toFixed(5));

export const steps_to_seconds = (steps: number, bpm: number) => Number((steps * get_8n_time_by_bpm(bpm)).toFixed(5));

/** A note in steps, which are the columns of the painter. */
export type ToneNote = { readonly name: string; readonly time: number; readonly duration: number };

export type ProcessedMidi = {
  header: RawMidi['header'];
  bpm: number;
  /** Steps, in whole bars. */
  length: number;
  /** With whatever else the file says of them. The notes of a muted one are kept for the painter, and not played. */
  tracks: (Record<string, unknown> & { notes: ToneNote[] })[];
  inst: InstrumentEnum;
  obb: string;
};

const is_time = (value: unknown) => typeof value === 'number' && value >= 0 && value <= MAX_SECONDS;

/** Throws for what cannot be played: a piece may come from anyone's file. */
export function parse({ header, tracks, duration, inst, obb }: RawMidi): ProcessedMidi {
  const bpm = header.tempos[0]?.bpm;
  if (typeof bpm !== 'number' || !(bpm >= 1 && bpm <= MAX_BPM)) throw new Error('The piece has no tempo.');
  if (tracks.length === 0) throw new Error('The piece has no tracks.');
  const step = get_8n_time_by_bpm(bpm);
  let end = 0;
  const in_steps = tracks.map((track) => {
    const by_place = new Map<string, ToneNote>();
    for (const note of track.notes) {
      const times = [note.time, note.duration, note.time + note.duration];
      if (typeof note.name !== 'string' || !times.every(is_time)) throw new Error('The piece has a broken note.');
      const time = Math.round(note.time / step);
      const steps = Math.max(1, Math.round(note.duration / step));
      by_place.set(`${note.name} ${time}`, { ...note, time, duration: steps });
      end = Math.max(end, time + steps);
    }
    return { ...track, notes: [...by_place.values()] };
  });
  if (!is_time(duration ?? 0)) throw new Error('The piece is too long.');
  const steps = duration ? Math.round(duration / step) : end;
  return {
    header,
    bpm: Math.round(bpm),
    length: Math.ceil(steps / STEPS_PER_BAR) * STEPS_PER_BAR,
    tracks: in_steps,
    inst: ALL_INSTRUMENTS.find((known) => known === inst) ?? 'game',
    obb: typeof obb === 'string' && recorded_bpm(obb) ? obb : NO_OBB,
  };
}

/** Nothing for a piece that cannot be played. */
export function try_parse(piece: RawMidi) {
  try {
    return parse(piece);
  } catch (error) {
    console.warn(error);
    return undefined;
  }
}

/** Back to seconds. The piece then lasts as long as its whole bars. */
export function parse_to_raw({ header, bpm, length, tracks, inst, obb }: ProcessedMidi): RawMidi {
  const seconds = (steps: number) => steps_to_seconds(steps, header.tempos[0]?.bpm ?? bpm);
  const in_seconds = tracks.map((track) => ({
    ...track,
    notes: track.notes.map((note) => ({ ...note, time: seconds(note.time), duration: seconds(note.duration) })),
  }));
  return { header, tracks: in_seconds, duration: seconds(length), inst, obb };
}

/** The notes that sound in a step, held ones included, in the order of the tracks. */
export const notes_at = ({ tracks }: ProcessedMidi, step: number) =>
  tracks.flatMap(({ notes, muted }) =>
    muted === true ? [] : notes.filter(({ time, duration }) => time <= step && step < time + duration),
  );

export const end_of = (notes: readonly ToneNote[]) =>
  notes.reduce((end, { time, duration }) => Math.max(end, time + duration), 0);

/** What a player has before it is given a piece. */
export const EMPTY_PIECE: ProcessedMidi = {
  header: { name: INIT_NAME, tempos: [{ bpm: BASE_BPM }] },
  bpm: BASE_BPM,
  length: 0,
  tracks: [{ notes: [] }],
  inst: 'game',
  obb: NO_OBB,
};

export type PieceSettings = { bpm: number; inst: string; obb: string };

/** A track holds one note a step, so each pitch gets its own, from the highest down. */
export function build_piece(
  notes: readonly ToneNote[],
  { bpm, inst, obb }: PieceSettings,
  header: RawMidi['header'] = { name: INIT_NAME, tempos: [] },
): RawMidi {
  const seconds = (steps: number) => steps_to_seconds(steps, bpm);
  const pitches = [...new Set(notes.map(({ name }) => name))].sort((a, b) => NOTES.indexOf(b) - NOTES.indexOf(a));
  const in_order = notes.toSorted((a, b) => a.time - b.time);
  const tracks = pitches.map((pitch) => ({
    notes: in_order
      .filter(({ name }) => name === pitch)
      .map(({ name, time, duration }) => ({ name, time: seconds(time), duration: seconds(duration) })),
  }));
  return { header: { ...header, tempos: [{ bpm }] }, tracks, duration: seconds(end_of(notes)), inst, obb };
}

/** The MIDI number of a pitch such as "F#3" or "Bb4"; NaN for any other text. */
export function key_of(name: string) {
  const [, letter = '', accidental, octave] = /^([A-G])([#b]?)(-?\d)$/.exec(name) ?? [];
  const shift = Number(accidental === '#') - Number(accidental === 'b');
  return 'C D EF G A B'.indexOf(letter) + shift + 12 * (Number(octave) + 1);
}
