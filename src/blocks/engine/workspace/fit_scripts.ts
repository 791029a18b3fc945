import { Plyk, type WorkspaceSvg } from '#plyk';
import { get_workspace_data } from './workspace_data.ts';

/** The px at the right that the search button and the zoom tools cover. */
const TOOLS_WIDTH = 60;

export const show_scripts = (workspace: WorkspaceSvg) => workspace.show_all_that_fits(TOOLS_WIDTH);

/** The block area has another size: scripts may lie beyond it now, also those of entities that are not shown. */
export function fit_scripts_to_view() {
  for (const data of get_workspace_data().values()) data.has_fitting_offset = false;
  const workspace = Plyk.mainWorkspace;
  workspace?.resize();
  if (workspace) show_scripts(workspace);
}
