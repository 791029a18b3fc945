import { type Entries, replace_entries } from '../change/change.ts';
import { events } from '../change/event_service.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import { check_block_data } from '../stored/check_block_data.ts';
import { entry_in } from '../stored/record.ts';
import type { Area } from './area.ts';
import { measure_stack } from './block_canvas.ts';

/** Each script, and then the notes. */
function* parts_of(scripts: BlockDataJson): Generator<Entries> {
  const { blocks, connections, comments } = scripts;
  const inside = new Set(Object.values(connections).flatMap(Object.keys));
  for (const first in blocks) {
    if (inside.has(first)) continue;
    const ids = new Set([first]);
    for (const id of ids) for (const child in connections[id]) ids.add(child);
    yield { blocks: new Map([...ids].map((id) => [id, entry_in(scripts, id)])), comments: new Map() };
  }
  yield { blocks: new Map(), comments: new Map(Object.entries(comments)) };
}

function measure(part: Entries, workspace: WorkspaceSvg) {
  const areas = new Map<string, Area>();
  events.without(() => {
    try {
      replace_entries(workspace, part);
      for (const id of part.blocks.keys()) {
        const block = workspace.get_block_by_id(id);
        if (block && !block.get_parent_connection()) areas.set(id, measure_stack(block).whole);
      }
      for (const id of part.comments.keys()) {
        const note = workspace.get_comment_by_id(id);
        if (note) areas.set(id, note.get_area());
      }
    } finally {
      for (const id of part.blocks.keys()) workspace.get_block_by_id(id)?.dispose();
      for (const id of part.comments.keys()) workspace.get_comment_by_id(id)?.dispose();
    }
  });
  return areas;
}

/**
 * What stored scripts and notes cover, by the ids of the first blocks and of the notes. Each script is built for a moment,
 * when it is asked for, in a workspace that must not have it already.
 */
export function* measure_scripts(scripts: BlockDataJson, workspace: WorkspaceSvg) {
  check_block_data(scripts);
  for (const part of parts_of(scripts)) yield* measure(part, workspace);
}
