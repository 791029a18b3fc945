/** Brings the calls of a function in the scripts of every scene and actor in line with its definition. */
import { open_document } from '#document/open_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import type { BlockDataJson, BlockOp, OnDisabled, OnParam, OnRename } from '#plyk';
import { apply_block_ops, get_shown_entity } from '../workspace/workspace_ot_adapter.ts';
import { effect_of_rename_proc, effect_of_update_disabled, effect_of_update_param } from './procedure_call_ops.ts';

function change_scripts(entity_ids: string[], make_op: (scripts: BlockDataJson) => BlockOp | undefined) {
  for (const id of entity_ids) {
    const scripts = project_doc_adapter.getWorkspaceDataJsonById(id);
    const op = scripts && make_op(scripts);
    if (op) apply_block_ops([op], id);
  }
}

const all_entities = () => Object.keys({ ...open_document().theatre.scenes, ...open_document().theatre.actors });

/** The calls on the screen change with their definition, in the same edit. */
const other_entities = () => all_entities().filter((id) => id !== get_shown_entity());

export const rename_proc_in_all_workspaces: OnRename = (old_name, new_name) =>
  change_scripts(other_entities(), (scripts) => effect_of_rename_proc(old_name, new_name, scripts));

export const update_param_in_all_workspaces: OnParam = (change, name, { param_name }) =>
  change_scripts(other_entities(), (scripts) => effect_of_update_param(change, name, param_name, scripts));

export const update_disabled_in_all_workspaces: OnDisabled = (name, no_return, with_return) =>
  change_scripts(all_entities(), (scripts) => effect_of_update_disabled(name, no_return, with_return, scripts));
