import { type Area, overlap, shifted } from '../drawing/area.ts';
import { REACH } from './explained_script.ts';

const GAP = 40;
const NOTE_GAP = 20;

type Place = [x: number, y: number];

const height_of = ({ top, bottom }: Area) => bottom - top;

/**
 * `place` is that of its first block, whose head may stand out at the left and above; `hanging` are the notes on its
 * blocks, which `whole` covers, too.
 */
type ScriptToPlace = { place: readonly [x: number, y: number]; area: Area; hanging: readonly Area[]; whole: Area };

/**
 * Lines scripts up below one another, in their order from top to bottom, each with the notes that explain it: above it
 * or at its right, as they were. Notes on their own get a place in the line, too, where they explain nothing. Those that
 * the user does not see come last: first, they would look like an empty workspace.
 */
export function line_up<Script, Note>(
  scripts: Map<Script, ScriptToPlace>,
  notes: Map<Note, Area>,
  explained: Map<Note, Script>,
  [left, top]: Place,
  is_hidden: (element: Script | Note) => boolean,
) {
  const script_places = new Map<Script, Place>();
  const note_places = new Map<Note, Place>();
  let y = top;

  function place_script(script: Script, { place, area, hanging, whole }: ScriptToPlace) {
    const own = [...notes]
      .filter(([note]) => explained.get(note) === script)
      .sort(([, a], [, b]) => a.top - b.top || a.left - b.left);
    const height = area.bottom - place[1];
    const above: [Note, Area][] = [];
    const beside: [Note, start: number][] = [];
    let end = 0;
    for (const [note, at] of own) {
      let start = Math.max(end, at.top - place[1]);
      const find_covered = () =>
        hanging.find((one) => overlap(one, shifted(at, [area.right + NOTE_GAP - at.left, place[1] + start - at.top])));
      for (let covered = find_covered(); covered; covered = find_covered())
        start = covered.bottom - place[1] + NOTE_GAP;
      const is_above = at.bottom <= place[1] || (at.top < place[1] && at.left < area.right);
      // Beside the script there is no room for it below the end: there it would explain nothing.
      if (is_above || start >= height) {
        above.push([note, at]);
      } else {
        beside.push([note, start]);
        end = start + height_of(at) + NOTE_GAP;
      }
    }
    // Side by side, for all of them to be near.
    let x = left;
    if (above.length > 0) y += Math.max(...above.map(([, at]) => height_of(at))) + NOTE_GAP;
    for (const [note, at] of above.sort(([, a], [, b]) => a.left - b.left)) {
      note_places.set(note, [x, y - NOTE_GAP - height_of(at)]);
      x += at.right - at.left + NOTE_GAP;
    }
    script_places.set(script, [left, y]);
    for (const [note, start] of beside) note_places.set(note, [left + area.right - place[0] + NOTE_GAP, y + start]);
    y += Math.max(whole.bottom - place[1], end - NOTE_GAP) + GAP;
  }

  const items = [
    ...[...scripts].map(([script, at]) => ({
      is_last: is_hidden(script),
      x: at.place[0],
      y: at.place[1],
      put: () => place_script(script, at),
    })),
    ...[...notes]
      .filter(([note]) => !explained.has(note))
      .map(([note, at]) => ({
        is_last: is_hidden(note),
        x: at.left,
        y: at.top,
        put() {
          note_places.set(note, [left, y]);
          y += height_of(at) + REACH + GAP;
        },
      })),
  ];
  items.sort((a, b) => Number(a.is_last) - Number(b.is_last) || a.y - b.y || a.x - b.x);
  for (const { put } of items) put();
  return { scripts: script_places, notes: note_places };
}
