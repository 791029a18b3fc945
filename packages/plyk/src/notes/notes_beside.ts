import { type Area, grown, overlap } from '../drawing/area.ts';
import type { Stack } from '../drawing/block_canvas.ts';
import { reach_between } from '../drawing/block_layout.ts';
import { BlockVisibility } from '../interfaces.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import type { NoteSvg } from './note_svg.ts';

/** So far from a script, in workspace units, a note no longer stands beside it. */
export const REACH = 100;

/** What a script covers in the rows of a note, with what hangs there: beside short rows there is room. */
export function area_beside({ root, x, y, area, notes }: Stack, { top, bottom }: Area): Area {
  // What lies above the script is measured from its first row.
  const end = Math.max(bottom, y + 1);
  const hanging = [...notes.values()].filter((one) => one.top < end && one.bottom > top);
  const right = Math.max(reach_between(root, [x, y], top, end), ...hanging.map((one) => one.right));
  return { left: x, top: y, right, bottom: area.bottom };
}

function get_distance(note: Area, script: Area) {
  if (note.top >= script.bottom) return REACH;
  const across = Math.max(0, note.left - script.right, script.left - note.right);
  return Math.hypot(across, Math.max(0, script.top - note.bottom));
}

/**
 * The nearest script that each note stands beside or above. Those on their own are left out, and so is a script that the
 * user does not see. Of two as near it is the left one: copies are put at the right. Notes belong to their authors and
 * follow no script, so this is only asked when scripts are lined up or printed.
 */
export function find_scripts_beside(workspace: WorkspaceSvg): Map<NoteSvg, Stack> {
  const stacks = workspace.canvas
    .get_stacks()
    .filter(({ root }) => root.get_visibility() !== BlockVisibility.HIDDEN)
    .sort((a, b) => a.x - b.x);
  const found = new Map<NoteSvg, Stack>();
  for (const note of workspace.get_comments()) {
    const area = note.get_area();
    const surroundings = grown(area, REACH);
    let least = REACH;
    for (const stack of stacks) {
      if (!overlap(stack.whole, surroundings)) continue;
      const distance = get_distance(area, area_beside(stack, area));
      if (distance >= least) continue;
      least = distance;
      found.set(note, stack);
    }
  }
  return found;
}
