/** Brings the calls of a function in the scripts of every scene and actor in line with its definition. */
import { open_document } from '#document/open_document.ts';
import { type BlockDataJson, type BlockOp, type OnDisabled, type OnParam, type OnRename, Plyk } from '#plyk';
import { forget_steps_of } from '../workspace/workspace_data.ts';
import { apply_block_ops, get_shown_entity, get_stored_scripts } from '../workspace/workspace_ot_adapter.ts';
import { effect_of_rename_proc, effect_of_update_disabled, effect_of_update_param } from './procedure_call_ops.ts';

type MakeOp = (scripts: BlockDataJson) => BlockOp | undefined;

const all_entities = () => Object.keys({ ...open_document().theatre.scenes, ...open_document().theatre.actors });

/** Gives the ids of the calls that the entity has. */
function change_calls(entity_id: string, procedure_name: string, make_op: MakeOp): string[] {
  const scripts = get_stored_scripts(entity_id);
  const calls = scripts ? Plyk.json.find_caller_blocks(scripts, procedure_name) : [];
  if (calls.length === 0) return [];
  const op = make_op(structuredClone(scripts) as BlockDataJson);
  if (op) apply_block_ops([op], entity_id);
  return calls.map(({ id }) => id);
}

/** The calls on the screen change with their definition, in the same edit. */
function change_calls_elsewhere(procedure_name: string, make_op: MakeOp) {
  for (const entity_id of all_entities()) {
    if (entity_id !== get_shown_entity()) forget_steps_of(entity_id, change_calls(entity_id, procedure_name, make_op));
  }
}

export const rename_proc_in_all_workspaces: OnRename = (old_name, new_name) =>
  change_calls_elsewhere(old_name, (scripts) => effect_of_rename_proc(old_name, new_name, scripts));

export const update_param_in_all_workspaces: OnParam = (change, name, { param_name }) =>
  change_calls_elsewhere(name, (scripts) => effect_of_update_param(change, name, param_name, scripts));

export const update_disabled_in_all_workspaces: OnDisabled = (name, no_return, with_return) => {
  for (const entity_id of all_entities()) {
    change_calls(entity_id, name, (scripts) => effect_of_update_disabled(name, no_return, with_return, scripts));
  }
};
