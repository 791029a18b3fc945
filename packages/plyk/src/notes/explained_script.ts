import type { Area } from '../drawing/area.ts';

/** So far from a script, in workspace units, a note is still read as its note. */
export const REACH = 100;
/** One at the left of a script is first taken for that of what stands further left. */
const LEFT = 40;
/** Only the first line of a note may reach into the rows of a script that it doesn't stand beside. */
const LINE = 20;

const is_beside = (note: Area, script: Area) => note.left >= script.right || note.right <= script.left;

function distance(note: Area, script: Area) {
  const across = Math.max(0, note.left - script.right, script.left - note.right);
  const down = Math.max(0, script.top - note.bottom);
  return Math.hypot(across, down) + (note.right < script.left ? LEFT : 0);
}

/**
 * Which script a note explains, and so moves, hides, is copied and printed with: the nearest of those that it stands
 * beside or above. One that stands below a script, or further away, is on its own. The scripts may have any key.
 */
export function find_explained<Script>(note: Area, scripts: Iterable<readonly [Script, Area]>): Script | undefined {
  const near = [...scripts]
    .filter(([, area]) => note.top + (is_beside(note, area) ? 0 : LINE) < area.bottom)
    .map(([script, area]) => ({ script, way: distance(note, area), from_top: Math.abs(area.top - note.top) }))
    .filter(({ way }) => way <= REACH)
    // Of two that it touches, it is read with the one that begins where it lies.
    .sort((a, b) => a.way - b.way || a.from_top - b.from_top);
  return near[0]?.script;
}
