import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { BlockDataJson } from '#plyk';
import type { BrokenConnection } from './check_connections.ts';

/** How far each block that comes loose lies from the one before. */
const STEP = 40;

/** Takes blocks off where they hang wrongly. They stay, as scripts of their own, so that nothing is lost. */
export function repair_scripts(entity_id: string, { blocks }: BlockDataJson, broken: readonly BrokenConnection[]) {
  const loose = new Set(broken.map(({ child_id }) => child_id).filter((id) => Object.hasOwn(blocks, id)));
  project_doc_ops.block.mutation_update_action(entity_id, {
    remove: broken.map(({ parent_id, child_id }) => ({ path: ['connections', parent_id, child_id] })),
    replace: [...loose].flatMap((id, index) => {
      const { parent_id, location } = blocks[id] as BlockDataJson['blocks'][string];
      const place = (index + 1) * STEP;
      return [
        { path: ['blocks', id, 'parent_id'], old_value: parent_id, new_value: null },
        { path: ['blocks', id, 'location'], old_value: location, new_value: [place, place] },
      ];
    }),
  });
  if (workspace_panel.get_current_workspace_data()?.entity_id === entity_id) {
    workspace_panel.refresh_workspace_from_doc();
  }
}
