import { events } from '../change/event_service.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import { json } from '../stored/json.ts';
import type { Area } from './area.ts';
import { measure_stack } from './block_canvas.ts';

/**
 * What stored scripts and notes cover, by the ids of the first blocks and of the notes. They are built for a moment in a
 * workspace, which must not have them already.
 */
export function measure_scripts(scripts: BlockDataJson, workspace: WorkspaceSvg): Map<string, Area> {
  const areas = new Map<string, Area>();
  events.without(() => {
    try {
      json.json_to_workspace(scripts, workspace);
      for (const id of Object.keys(scripts.blocks)) {
        const block = workspace.get_block_by_id(id);
        if (block && !block.get_parent_connection()) areas.set(id, measure_stack(block).whole);
      }
      for (const id of Object.keys(scripts.comments)) {
        const note = workspace.get_comment_by_id(id);
        if (note) areas.set(id, note.get_area());
      }
    } finally {
      for (const id of Object.keys(scripts.blocks)) workspace.get_block_by_id(id)?.dispose();
      for (const id of Object.keys(scripts.comments)) workspace.get_comment_by_id(id)?.dispose();
    }
  });
  return areas;
}
