/** The functions that children make themselves, for all scenes and actors of the project. */
import { app_store } from '#app/store/app_store.ts';
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { Plyk, ProcedureManager, register_procedure_blocks, type WorkspaceSvg } from '#plyk';
import {
  rename_proc_in_all_workspaces,
  update_disabled_in_all_workspaces,
  update_param_in_all_workspaces,
} from './calls_of_other_entities.ts';
import { ask_parameter_name, ask_procedure_name } from './procedure_dialogs.ts';

/** Lets the calls of all entities follow, and then the toolbox, which offers them. */
const then_refresh =
  <Arguments extends unknown[]>(follow: (...args: Arguments) => void) =>
  (...args: Arguments) => {
    follow(...args);
    refresh_toolbox_selection();
  };

export const project_procedures = new ProcedureManager(
  then_refresh(update_disabled_in_all_workspaces),
  then_refresh(update_param_in_all_workspaces),
  then_refresh(rename_proc_in_all_workspaces),
);

/** While this user is asked about a function, no co-editor changes it. */
function hold_workspace(def_id: string) {
  project_doc_ops.block.click_procedure_op_for_lock(app_store.get_state().theatre_state.current_entity, def_id);
}

async function rename(def_id: string) {
  hold_workspace(def_id);
  const procedure = project_procedures.get_procedure_by_def(def_id);
  if (!procedure) return '';
  const name = await ask_procedure_name(procedure.name, project_procedures.get_occupied_procedure_names());
  return name && name !== procedure.name ? name : '';
}

async function add_parameter(def_id: string) {
  hold_workspace(def_id);
  const procedure = project_procedures.get_procedure_by_def(def_id);
  if (!procedure) throw new Error('Trying to add param to undefined procedure');
  const param_name = await ask_parameter_name(project_procedures.get_procedure_param_names(procedure.name));
  return param_name === undefined ? undefined : { param_name };
}

export function init_procedures() {
  register_procedure_blocks(Plyk, project_procedures, rename, add_parameter);
}

/** Each new workspace needs it. */
export function register_procedure_category(workspace: WorkspaceSvg) {
  workspace.register_toolbox_category_callback('PROCEDURE', () => [
    Plyk.xml.text_to_dom('<label type="source_code_book" width="1" height="1" align="center" gap="0"/>'),
    ...project_procedures.get_all_procedures_xml(),
  ]);
  project_procedures.register_default_procedure_events(workspace);
}
