import { Plyk } from '#plyk';
import { get_workspace_data } from './workspace_data.ts';

/** The block area has another size: scripts may lie beyond it now, also those of entities that are not shown. */
export function fit_scripts_to_view() {
  for (const data of get_workspace_data().values()) data.has_fitting_offset = false;
  Plyk.mainWorkspace?.resize();
  Plyk.mainWorkspace?.show_all_that_fits();
}
