/** Brings the calls of a function in the scripts of every scene and actor in line with its definition. */
import { type as json1 } from 'ot-json1';
import { open_document } from '#document/open_document.ts';
import { type BlockDataJson, type BlockOp, type OnDisabled, type OnParam, type OnRename, Plyk } from '#plyk';
import { apply_block_ops, get_shown_entity, get_stored_scripts } from '../workspace/workspace_ot_adapter.ts';
import { effect_of_rename_proc, effect_of_update_disabled, effect_of_update_param } from './procedure_call_ops.ts';

type MakeOps = (scripts: BlockDataJson, take_back: BlockOp[] | undefined) => BlockOp[];

const all_entities = () => Object.keys({ ...open_document().theatre.scenes, ...open_document().theatre.actors });

type Change = { what: string; take_back: BlockOp[]; earlier: Change | undefined };

/** What functions last did to the calls in these scripts. Scripts that were edited since are others. */
const changes = new WeakMap<BlockDataJson, Change>();

function change_scripts(entity_id: string, ops: BlockOp[], last: Change | undefined) {
  apply_block_ops(ops, entity_id);
  const after = get_stored_scripts(entity_id);
  if (after && last) changes.set(after, last);
}

/**
 * The calls on the screen change with their definition, in the same edit. The opposite of what was done last, as an undo
 * does it, leaves the others with what they had before.
 */
function change_calls_elsewhere(what: string, opposite: string, make_ops: MakeOps) {
  for (const entity_id of all_entities()) {
    const scripts = get_stored_scripts(entity_id);
    if (!scripts || entity_id === get_shown_entity()) continue;
    const last = changes.get(scripts);
    const undone = last?.what === opposite ? last : undefined;
    const ops = make_ops(scripts, undone?.take_back);
    if (ops.length === 0) continue;
    change_scripts(entity_id, ops, undone ? undone.earlier : { what, take_back: invert(ops), earlier: last });
  }
}

/** Worked out anew each time: another function may have had either name since. */
export const rename_proc_in_all_workspaces: OnRename = (old_name, new_name, kept) =>
  change_calls_elsewhere(`${old_name} to ${new_name}`, `${new_name} to ${old_name}`, (scripts) =>
    effect_of_rename_proc(old_name, new_name, kept, scripts),
  );

export const update_param_in_all_workspaces: OnParam = (change, name, parameter) => {
  const describe = (direction: string) => `${direction} ${name}(${parameter.param_name})`;
  change_calls_elsewhere(
    describe(change),
    describe(change === 'increase' ? 'decrease' : 'increase'),
    (scripts, take_back) => take_back ?? effect_of_update_param(change, name, parameter, scripts),
  );
};

const invert = (ops: BlockOp[]) => ops.toReversed().map((op) => json1.invert(op) as BlockOp);

export const update_disabled_in_all_workspaces: OnDisabled = (name, no_return, with_return) => {
  for (const entity_id of all_entities()) {
    const scripts = get_stored_scripts(entity_id);
    if (!scripts) continue;
    // A call on the screen may have got another name, which is stored next.
    const workspace = entity_id === get_shown_entity() ? Plyk.mainWorkspace : undefined;
    const get_name = (id: string) => workspace?.get_block_by_id(id)?.get_field_value('NAME') ?? name;
    const ops = effect_of_update_disabled(name, no_return, with_return, scripts);
    change_scripts(
      entity_id,
      ops.filter(([, id]) => get_name(String(id)) === name),
      changes.get(scripts),
    );
  }
};
