import { type Area, shifted } from '../drawing/area.ts';
import { way_to_the_right } from '../drawing/free_place.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { BlockVisibility } from '../interfaces.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import type { NoteSvg } from './note_svg.ts';
import { area_beside, find_scripts_beside, REACH } from './notes_beside.ts';

const GAP = 40;

/** A script with the notes beside it, or a note on its own. `place` is what is lined up. */
type Group = { first: BlockSvg | NoteSvg; place: Area; notes: Map<NoteSvg, Area> };

function get_groups(workspace: WorkspaceSvg): Group[] {
  const beside = find_scripts_beside(workspace);
  const notes = workspace.get_comments().map((note) => [note, note.get_area()] as const);
  const scripts = workspace.canvas.get_stacks().map((stack) => {
    const { root, x, y, whole } = stack;
    const own = new Map<NoteSvg, Area>();
    for (const [note, area] of notes) {
      if (beside.get(note) !== stack) continue;
      // Notes lie below the blocks: one that is covered comes out.
      own.set(note, shifted(area, way_to_the_right(area, [area_beside(stack, area), ...own.values()])));
    }
    return { first: root, place: { ...whole, left: x, top: y }, notes: own };
  });
  const alone = notes.filter(([note]) => !beside.has(note));
  return [...scripts, ...alone.map(([note, area]) => ({ first: note, place: area, notes: new Map([[note, area]]) }))];
}

/**
 * Lines scripts up below one another, in their order from top to bottom. Notes keep their places beside them, and those on
 * their own get places in the line, beside no script. What the user does not see comes last: first, it would look like an
 * empty workspace. Gives the left edge of all.
 */
export function line_up(workspace: WorkspaceSvg, [left, top]: [x: number, y: number]) {
  const is_last = ({ first }: Group) =>
    Number('get_visibility' in first && first.get_visibility() === BlockVisibility.HIDDEN);
  const in_order = (a: Group, b: Group) =>
    is_last(a) - is_last(b) || a.place.top - b.place.top || a.place.left - b.place.left;
  let y = top;
  let edge = left;
  for (const { first, place, notes } of get_groups(workspace).sort(in_order)) {
    const areas = [...notes.values()];
    const start = Math.min(place.top, ...areas.map((area) => area.top));
    const [dx, dy] = [left - place.left, y - start];
    first.move_to(left, place.top + dy);
    for (const [note, area] of notes) note.move_to(area.left + dx, area.top + dy);
    edge = Math.min(edge, ...areas.map((area) => area.left + dx));
    // The next script is out of reach of these notes.
    y = dy + Math.max(place.bottom + GAP, ...areas.map((area) => area.bottom + REACH));
  }
  return edge;
}
