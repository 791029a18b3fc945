import { beside } from '../stored/beside.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import { has_conflict, settle_conflicts } from './settle_conflicts.ts';

/** Stored scripts that no workspace shows, without conflicts: the very same ones if they have none. */
export const settled_scripts = (stored: BlockDataJson): BlockDataJson =>
  has_conflict(stored) ? settle_conflicts(stored, (id) => place_beside(stored, id)) : stored;

function place_beside({ blocks }: BlockDataJson, id: string): [number, number] {
  const seen = new Set<string>();
  let top = blocks[id];
  for (let above = top; above && !seen.has(above.id); above = blocks[above.parent_id ?? '']) {
    seen.add(above.id);
    top = above;
  }
  return beside(top?.location ?? [0, 0]);
}
