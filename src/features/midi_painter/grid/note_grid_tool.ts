import { clamp } from '#app/utils/numbers.ts';
import type { ToneNote } from '#features/midi/piece.ts';
import type { NoteGridModel } from './note_grid_model.ts';
import { type Box, box_between, cell_at, type Point } from './rows.ts';

/** Pixels after which a drag from an empty cell is either a note or a selection rectangle. */
const DRAG_DISTANCE = 10;
/** Pixels by which a hand may slip in a click. */
const CLICK_SLIP = 4;

/** What a gesture would do if it ended now. The model changes only when it does. */
type Draft = {
  lifted: readonly ToneNote[];
  placed: readonly ToneNote[];
  /** Pixels by which the lifted notes are carried; the placed ones are then their ghosts. */
  offset?: Point;
  /** The selection rectangle. */
  frame?: Box;
};

type Gesture = { draft_at(point: Point): Draft; keeps_selection?: boolean };
type Press = { from: Point; note: ToneNote | undefined };

/** Turns the pointer and the commands into edits of the grid. It knows no page. */
export class NoteGridTool {
  readonly model: NoteGridModel;
  selection: readonly ToneNote[] = [];
  clipboard: readonly ToneNote[] = [];
  draft: Draft | undefined;
  /** Gets the pitch, to sound it. */
  on_new_note = (_name: string) => {};
  /** Set from the press to the release. */
  private current_press: Press | undefined;
  private gesture: Gesture | undefined;

  constructor(model: NoteGridModel) {
    this.model = model;
  }

  get is_idle() {
    return !this.current_press && !this.gesture;
  }

  /** The press under way has moved nothing yet. */
  get is_click() {
    return this.current_press !== undefined && !this.gesture;
  }

  press(from: Point) {
    // Pasted notes land with the release.
    if (this.gesture) return;
    const note = this.model.note_at(from);
    const had_selection = this.selection.length > 0;
    if (!note || !this.selection.includes(note)) this.selection = [];
    if (note || !had_selection) this.current_press = { from, note };
  }

  move(point: Point) {
    if (this.current_press) this.gesture ??= this.choose_gesture(this.current_press, point);
    this.draft = this.gesture?.draft_at(point);
  }

  release(point: Point) {
    this.move(point);
    const [press, gesture, draft] = [this.current_press, this.gesture, this.draft];
    this.cancel();
    if (draft?.frame) this.selection = this.model.notes_in(draft.frame);
    else if (draft) {
      const is_unchanged = JSON.stringify(draft.lifted) === JSON.stringify(draft.placed);
      if (is_unchanged) return;
      this.model.replace(draft.lifted, draft.placed);
      this.selection = gesture?.keeps_selection ? draft.placed : [];
    } else if (press) this.click(press, point);
  }

  /** Drops the gesture under way. */
  cancel() {
    this.current_press = this.gesture = this.draft = undefined;
  }

  deselect() {
    this.cancel();
    this.selection = [];
  }

  /** Selects what a menu at the point is about. */
  select_at(point: Point) {
    const note = this.model.note_at(point);
    this.cancel();
    if (!note || !this.selection.includes(note)) this.selection = note ? [note] : [];
  }

  copy() {
    if (this.selection.length > 0) this.clipboard = this.selection;
  }

  /** The copied notes follow the pointer, by the first of them, until a click places them. */
  paste(point: Point) {
    const { model, clipboard } = this;
    const [first] = clipboard.toSorted((a, b) => a.time - b.time || model.row_of(a) - model.row_of(b));
    if (!first) return;
    this.deselect();
    const middle = first.time + Math.floor(first.duration / 2);
    this.gesture = {
      draft_at(to) {
        const { column, row } = cell_at(to);
        const placed = model.shifted(clipboard, Math.max(column - middle, -first.time), row - model.row_of(first));
        return { lifted: [], placed, offset: { x: 0, y: 0 } };
      },
    };
    this.move(point);
  }

  delete() {
    this.model.replace(this.selection, []);
    this.deselect();
  }

  deleteAll() {
    this.model.replace(this.model.notes, []);
    this.deselect();
  }

  undo() {
    this.model.undo();
    this.deselect();
  }

  redo() {
    this.model.redo();
    this.deselect();
  }

  private click({ from, note }: Press, point: Point) {
    if (this.selection.length > 0) this.selection = [];
    else if (note) this.model.replace([note], []);
    else if (Math.abs(point.x - from.x) <= CLICK_SLIP) this.model.replace([], this.new_note(from));
  }

  /** One column long. None outside the grid. */
  private new_note(point: Point): ToneNote[] {
    const { column, row } = cell_at(point);
    const name = this.model.rows[row];
    if (!name || column < 0 || column >= this.model.columns) return [];
    this.on_new_note(name);
    return [{ name, time: column, duration: 1 }];
  }

  /** None while the press may still be a click. */
  private choose_gesture({ from, note }: Press, to: Point): Gesture | undefined {
    const [dx, dy] = [Math.abs(to.x - from.x), Math.abs(to.y - from.y)];
    if (!note) {
      if (Math.max(dx, dy) < DRAG_DISTANCE) return undefined;
      if (dx >= 2 * dy) return this.stretching([], this.new_note(from));
      return { draft_at: (point) => ({ lifted: [], placed: [], frame: box_between(from, point) }) };
    }
    if (Math.max(dx, dy) <= CLICK_SLIP) return undefined;
    if (this.selection.length > 0) return { ...this.carrying(this.selection, from), keeps_selection: true };
    const [start, now] = [cell_at(from), cell_at(to)];
    if (start.column === now.column && start.row === now.row) return undefined;
    const is_by_end = start.column === note.time + note.duration - 1;
    return is_by_end && start.column !== now.column ? this.stretching([note], [note]) : this.carrying([note], from);
  }

  private stretching(lifted: ToneNote[], notes: ToneNote[]): Gesture {
    const last = this.model.columns - 1;
    const reach = (note: ToneNote, point: Point) => clamp(cell_at(point).column, note.time, last) + 1 - note.time;
    return {
      draft_at: (point) => ({ lifted, placed: notes.map((note) => ({ ...note, duration: reach(note, point) })) }),
    };
  }

  private carrying(lifted: readonly ToneNote[], from: Point): Gesture {
    const start = cell_at(from);
    return {
      draft_at: (to) => {
        const { column, row } = cell_at(to);
        const placed = this.model.shifted(lifted, column - start.column, row - start.row);
        return { lifted, placed, offset: { x: to.x - from.x, y: to.y - from.y } };
      },
    };
  }
}
