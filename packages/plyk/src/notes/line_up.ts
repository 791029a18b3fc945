import type { Area } from '../drawing/area.ts';
import { REACH } from './explained_script.ts';

const GAP = 40;
const NOTE_GAP = 20;

type Place = [x: number, y: number];

/** `place` is that of its first block, whose head may stand out at the left and above. */
export type ScriptToPlace = { place: readonly [x: number, y: number]; area: Area };

/**
 * Lines scripts up below one another, in their order from top to bottom, each with the notes that explain it: above it
 * or at its right, as they were. Notes on their own get a place in the line, too, where they explain nothing.
 */
export function line_up<Script, Note>(
  scripts: Map<Script, ScriptToPlace>,
  notes: Map<Note, Area>,
  explained: Map<Note, Script>,
  [left, top]: Place,
) {
  const script_places = new Map<Script, Place>();
  const note_places = new Map<Note, Place>();
  let y = top;

  const place_note = (note: Note, x: number, at: number) => {
    note_places.set(note, [x, at]);
    const { top: start = 0, bottom = 0 } = notes.get(note) ?? {};
    return at + bottom - start;
  };

  function place_script(script: Script, { place, area }: ScriptToPlace) {
    const own = [...notes]
      .filter(([note]) => explained.get(note) === script)
      .sort(([, a], [, b]) => a.top - b.top || a.left - b.left);
    const is_above = ({ top: start, left: side }: Area) => start < place[1] && side < area.right;
    for (const [note] of own.filter(([, at]) => is_above(at))) y = place_note(note, left, y) + NOTE_GAP;
    script_places.set(script, [left, y]);
    const right = left + area.right - place[0] + NOTE_GAP;
    let end = y;
    for (const [note, at] of own.filter(([, one]) => !is_above(one))) {
      end = place_note(note, right, Math.max(end, y + at.top - place[1])) + NOTE_GAP;
    }
    y = Math.max(y + area.bottom - place[1], end - NOTE_GAP) + GAP;
  }

  const items = [
    ...[...scripts].map(([script, at]) => ({ x: at.place[0], y: at.place[1], put: () => place_script(script, at) })),
    ...[...notes]
      .filter(([note]) => !explained.has(note))
      .map(([note, at]) => ({
        x: at.left,
        y: at.top,
        put() {
          y = place_note(note, left, y) + REACH + GAP;
        },
      })),
  ];
  for (const { put } of items.sort((a, b) => a.y - b.y || a.x - b.x)) put();
  return { scripts: script_places, notes: note_places };
}
