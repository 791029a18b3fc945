/** The functions that children make themselves, for all scenes and actors of the project. */
import { app_store } from '#app/store/app_store.ts';
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { update_values } from '#coll';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { with_new_ids } from '#document/references/block_data_references.ts';
import {
  type BlockDataJson,
  find_procedures,
  Plyk,
  PROCEDURE_BLOCK_TYPES,
  ProcedureManager,
  register_procedure_blocks,
  type WorkspaceSvg,
} from '#plyk';
import { replace_field_values } from '../references/block_references.ts';
import { ask_parameter_name, ask_procedure_name } from './procedure_dialogs.ts';
import { update_calls } from './update_calls.ts';

/** Lets the calls of all entities follow, then the menus that name functions, and the toolbox, which offers them. */
export const project_procedures = new ProcedureManager((functions, earlier) => {
  const changed = update_calls(functions, earlier);
  for (const { def_id, name } of earlier.defined.values()) {
    const new_name = functions.defined.get(def_id)?.name ?? name;
    if (new_name !== name) replace_field_values(name, new_name, 'procedure');
  }
  refresh_toolbox_selection();
  return changed;
});

/**
 * Takes note of an entity's scripts and gives those to keep. In scripts from outside, functions whose names are taken
 * get other ones, and so do the menus that name them.
 */
export function load_scripts(scripts: BlockDataJson, is_new: boolean): BlockDataJson {
  const kept = project_procedures.load_from_json(scripts, is_new);
  if (kept === scripts) return kept;
  const { procedures } = find_procedures(scripts);
  const new_names = new Map(procedures.map(({ name, def_id }) => [name, kept.blocks[def_id]?.fields.NAME]));
  const new_name = (name: string) => new_names.get(name) ?? name;
  return { ...kept, blocks: update_values(kept.blocks, (block) => with_new_ids(block, 'procedure', new_name)) };
}

/** Switches the calls of the functions that scripts define, in all scripts: on while a function is there, else off. */
export function update_calls_of(scripts: BlockDataJson) {
  const workspace = Plyk.mainWorkspace;
  if (!workspace) return;
  for (const procedure of find_procedures(scripts).procedures) {
    project_procedures.update_callers_disabled(workspace, procedure);
  }
}

/** While this user is asked about a function, no co-editor changes it. */
function hold_workspace(def_id: string) {
  project_doc_ops.block.click_procedure_op_for_lock(app_store.get_state().theatre_state.current_entity, def_id);
}

async function rename(def_id: string) {
  hold_workspace(def_id);
  const find_procedure = () => project_procedures.get_procedure_by_def(def_id);
  const procedure = find_procedure();
  if (!procedure) return '';
  const find_taken = () => find_procedure() && project_procedures.get_occupied_procedure_names();
  const name = await ask_procedure_name(procedure.name, find_taken);
  return name && name !== procedure.name ? name : '';
}

async function add_parameter(def_id: string) {
  hold_workspace(def_id);
  const find_names = () => project_procedures.get_procedure_by_def(def_id)?.param_names;
  if (!find_names()) throw new Error('Trying to add param to undefined procedure');
  const param_name = await ask_parameter_name(find_names);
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
  const is_definition = (change?: { record: { type: string } }) => change?.record.type === PROCEDURE_BLOCK_TYPES.DEF;
  workspace.add_patch_listener(({ blocks }) => {
    // The toolbox may stay open while a function comes or goes.
    const comes_or_goes = [...blocks.values()].some(
      ({ before, after }) => is_definition(before) !== is_definition(after),
    );
    if (comes_or_goes) refresh_toolbox_selection();
  });
}
