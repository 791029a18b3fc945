/** Brings the calls of a function in the scripts of every scene and actor in line with its definition. */
import { open_document } from '#document/open_document.ts';
import { type BlockDataJson, type BlockOp, type OnDisabled, type OnParam, type OnRename, Plyk } from '#plyk';
import { apply_block_ops, get_shown_entity, get_stored_scripts } from '../workspace/workspace_ot_adapter.ts';
import { effect_of_rename_proc, effect_of_update_disabled, effect_of_update_param } from './procedure_call_ops.ts';

const all_entities = () => Object.keys({ ...open_document().theatre.scenes, ...open_document().theatre.actors });

/** The calls on the screen change with their definition, in the same edit. */
function change_calls_elsewhere(make_ops: (scripts: BlockDataJson) => BlockOp[]) {
  for (const entity_id of all_entities()) {
    const scripts = get_stored_scripts(entity_id);
    if (scripts && entity_id !== get_shown_entity()) apply_block_ops(make_ops(scripts), entity_id);
  }
}

export const rename_proc_in_all_workspaces: OnRename = (old_name, new_name, kept, param_names) =>
  change_calls_elsewhere((scripts) => effect_of_rename_proc(old_name, new_name, kept, param_names, scripts));

export const update_param_in_all_workspaces: OnParam = (change, name, parameter) =>
  change_calls_elsewhere((scripts) => effect_of_update_param(change, name, parameter, scripts));

export const update_disabled_in_all_workspaces: OnDisabled = (name, no_return, with_return) => {
  for (const entity_id of all_entities()) {
    const scripts = get_stored_scripts(entity_id);
    if (!scripts) continue;
    // A call on the screen may have got another name, which is stored next.
    const workspace = entity_id === get_shown_entity() ? Plyk.mainWorkspace : undefined;
    const get_name = (id: string) => workspace?.get_block_by_id(id)?.get_field_value('NAME') ?? name;
    const ops = effect_of_update_disabled(name, no_return, with_return, scripts);
    apply_block_ops(
      ops.filter(([, id]) => get_name(String(id)) === name),
      entity_id,
    );
  }
};
