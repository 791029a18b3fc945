import type { Area } from '../drawing/area.ts';

/** So far from a script, in workspace units, a note is still read as its note. */
export const REACH = 80;

const distance = (start: number, end: number, other_start: number, other_end: number) =>
  Math.max(0, other_start - end, start - other_end);

/**
 * Which script a note explains, and so moves, hides, is copied and printed with: the nearest of those that it stands
 * beside or above. One that stands below a script, or further away, is on its own. Scripts are known by any key.
 */
export function find_explained<Script>(note: Area, scripts: Iterable<readonly [Script, Area]>): Script | undefined {
  let found: { script: Script; ways: [distance: number, from_top: number] } | undefined;
  for (const [script, area] of scripts) {
    if (note.top >= area.bottom) continue;
    const across = distance(note.left, note.right, area.left, area.right);
    const down = distance(note.top, note.bottom, area.top, area.bottom);
    const ways: [number, number] = [Math.max(across, down), Math.abs(area.top - note.top)];
    if (ways[0] > REACH) continue;
    // Of two that it touches, it is read with the one that begins at the note.
    if (!found || ways[0] < found.ways[0] || (ways[0] === found.ways[0] && ways[1] < found.ways[1])) {
      found = { script, ways };
    }
  }
  return found?.script;
}
