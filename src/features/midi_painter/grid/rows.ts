/** The measures of the grid, and what its rows stand for. */
import { NOTES, STEPS_PER_BAR, type ToneNote } from '#features/midi/piece.ts';

export const COLUMN_WIDTH = 40;
export const ROW_HEIGHT = 34;
/** Of a row's note, in the bar beside the grid and under the pointer. */
export const SYMBOL_SIZE = 22;
export const SECTION_WIDTH = STEPS_PER_BAR * COLUMN_WIDTH;
export const MIN_SECTIONS = 6;
/** The grid grows up to here; only a piece that came longer has more. */
export const MAX_SECTIONS = 36;

export const MidiPainterMode = { COMPLEX: 0, SIMPLE: 1 } as const;
export type MidiPainterMode = (typeof MidiPainterMode)[keyof typeof MidiPainterMode];

const COMPLEX_NOTE_NAMES = NOTES.toReversed();
/** The pentatonic scale, in which nothing clashes. */
const SIMPLE_NOTE_NAMES = COMPLEX_NOTE_NAMES.filter((name) => !/^[BF]/.test(name));

/** The pitches of the rows, from the top. */
export const getRowNoteNames = (mode: MidiPainterMode) =>
  mode === MidiPainterMode.SIMPLE ? SIMPLE_NOTE_NAMES : COMPLEX_NOTE_NAMES;

const COLOURS = {
  C: { label: '#FF2F2F', background: '#FA7A7A', border: '#C64141', hover: '#F8AFAF', copy: '#EDCDD7' },
  B: { label: '#D45AD7', background: '#F499CE', border: '#AF5C9F', hover: '#FBB1DC', copy: '#F5DCF1' },
  A: { label: '#9E59ED', background: '#9F77EB', border: '#7943C8', hover: '#C4A5FE', copy: '#DCD1F9' },
  G: { label: '#467CE8', background: '#6E9AF2', border: '#3A63B5', hover: '#97B9FF', copy: '#CDDCFC' },
  F: { label: '#45B2E8', background: '#74D4F2', border: '#2590B2', hover: '#A5DEF0', copy: '#CFEEFC' },
  E: { label: '#68CC47', background: '#73D571', border: '#3A9941', hover: '#AFE9B3', copy: '#CEEED7' },
  D: { label: '#FFAF50', background: '#FAB666', border: '#C07823', hover: '#FFD4A1', copy: '#F7E4D1' },
};

/** Of a row's pitch; they repeat with every octave. */
export const colours_of = (name: string) => COLOURS[name[0] as keyof typeof COLOURS];

/** Pixels from the grid's top left corner. */
export type Point = { x: number; y: number };
export type Box = Point & { width: number; height: number };

export const cell_at = ({ x, y }: Point) => ({ column: Math.floor(x / COLUMN_WIDTH), row: Math.floor(y / ROW_HEIGHT) });

export const box_between = (a: Point, b: Point): Box => ({
  x: Math.min(a.x, b.x),
  y: Math.min(a.y, b.y),
  width: Math.abs(a.x - b.x),
  height: Math.abs(a.y - b.y),
});

const MARGIN = 2;

export const note_box = ({ time, duration }: Omit<ToneNote, 'name'>, row: number): Box => ({
  x: time * COLUMN_WIDTH + MARGIN,
  y: row * ROW_HEIGHT + MARGIN,
  width: duration * COLUMN_WIDTH - 2 * MARGIN,
  height: ROW_HEIGHT - 2 * MARGIN,
});

export const overlap = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
