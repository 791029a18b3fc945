import { end_of, STEPS_PER_BAR, type ToneNote } from '#features/midi/piece.ts';
import {
  type Box,
  cell_at,
  getRowNoteNames,
  MAX_SECTIONS,
  type MidiPainterMode,
  note_box,
  overlap,
  type Point,
} from './rows.ts';

const MAX_HISTORY_STEPS = 30;

const collide = (a: ToneNote, b: ToneNote) =>
  a.name === b.name && a.time < b.time + b.duration && b.time < a.time + a.duration;

/** The notes of the piece being painted, and their history. Notes without a row in the mode are kept, unseen. */
export class NoteGridModel {
  notes: readonly ToneNote[];
  /** Pitches, from the top. */
  rows: string[];
  /** No note is placed beyond these. */
  readonly columns: number;
  on_change = () => {};
  private history: (readonly ToneNote[])[] = [];
  /** What has been undone, the latest last, until something else is done. */
  private undone: (readonly ToneNote[])[] = [];

  constructor(notes: readonly ToneNote[], mode: MidiPainterMode) {
    this.notes = notes;
    this.rows = getRowNoteNames(mode);
    this.columns = Math.max(MAX_SECTIONS * STEPS_PER_BAR, end_of(notes));
  }

  /** The history ends here: it would undo what cannot be seen. */
  set_mode(mode: MidiPainterMode) {
    this.rows = getRowNoteNames(mode);
    this.history = [];
    this.undone = [];
  }

  /** -1 for a hidden note. */
  row_of = ({ name }: ToneNote) => this.rows.indexOf(name);

  note_at(point: Point) {
    const { column, row } = cell_at(point);
    const cell = { name: this.rows[row] ?? '', time: column, duration: 1 };
    return this.notes.findLast((note) => collide(note, cell));
  }

  notes_in(box: Box) {
    return this.notes.filter((note) => this.row_of(note) >= 0 && overlap(note_box(note, this.row_of(note)), box));
  }

  /** Copies at another place, without what falls off the grid. */
  shifted(notes: readonly ToneNote[], columns: number, rows: number): ToneNote[] {
    return notes.flatMap((note) => {
      const name = this.rows[this.row_of(note) + rows];
      const time = Math.max(note.time + columns, 0);
      const end = Math.min(note.time + note.duration + columns, this.columns);
      return name && end > time ? { name, time, duration: end - time } : [];
    });
  }

  /** One undo step. New notes displace those that they overlap. */
  replace(old_notes: readonly ToneNote[], new_notes: readonly ToneNote[]) {
    if (old_notes.length + new_notes.length === 0) return;
    this.history = [...this.history, this.notes].slice(-MAX_HISTORY_STEPS);
    this.undone = [];
    const gone = new Set(old_notes);
    const kept = this.notes.filter((note) => !gone.has(note) && !new_notes.some((added) => collide(note, added)));
    this.notes = [...kept, ...new_notes];
    this.on_change();
  }

  undo() {
    this.step(this.history, this.undone);
  }

  redo() {
    this.step(this.undone, this.history);
  }

  private step(from: (readonly ToneNote[])[], to: (readonly ToneNote[])[]) {
    const notes = from.pop();
    if (!notes) return;
    to.push(this.notes);
    this.notes = notes;
    this.on_change();
  }
}
