/** Brings the calls of a function in the scripts of every scene and actor in line with its definition. */
import { type as json1 } from 'ot-json1';
import { open_document } from '#document/open_document.ts';
import { type BlockDataJson, type BlockOp, type OnDisabled, type OnParam, type OnRename, Plyk } from '#plyk';
import { apply_block_ops, get_shown_entity, get_stored_scripts } from '../workspace/workspace_ot_adapter.ts';
import { effect_of_rename_proc, effect_of_update_disabled, effect_of_update_param } from './procedure_call_ops.ts';

type MakeOps = (scripts: BlockDataJson) => BlockOp[];

const all_entities = () => Object.keys({ ...open_document().theatre.scenes, ...open_document().theatre.actors });

/** The calls on the screen change with their definition, in the same edit. Gives what was done to the others. */
function change_calls_elsewhere(make_ops: MakeOps) {
  const done: { before: BlockDataJson; ops: BlockOp[]; after: BlockDataJson | undefined }[] = [];
  for (const entity_id of all_entities()) {
    const before = get_stored_scripts(entity_id);
    if (!before || entity_id === get_shown_entity()) continue;
    const ops = make_ops(before);
    if (ops.length === 0) continue;
    apply_block_ops(ops, entity_id);
    done.push({ before, ops, after: get_stored_scripts(entity_id) });
  }
  return done;
}

export const rename_proc_in_all_workspaces: OnRename = (old_name, new_name, kept) =>
  change_calls_elsewhere((scripts) => effect_of_rename_proc(old_name, new_name, kept, scripts));

type Change = { what: string; take_back: BlockOp[]; earlier: Change | undefined };

/** What parameters last did to the calls in these scripts. Scripts that have changed since are others. */
const changes = new WeakMap<BlockDataJson, Change>();

/** A parameter that goes or comes back at once, as by an undo, leaves the calls with what they had before. */
export const update_param_in_all_workspaces: OnParam = (change, name, parameter) => {
  const describe = (direction: string) => `${direction} ${name}(${parameter.param_name})`;
  const what = describe(change);
  const opposite = describe(change === 'increase' ? 'decrease' : 'increase');
  const get_opposite = (scripts: BlockDataJson) => {
    const last = changes.get(scripts);
    return last?.what === opposite ? last : undefined;
  };
  const done = change_calls_elsewhere(
    (scripts) => get_opposite(scripts)?.take_back ?? effect_of_update_param(change, name, parameter, scripts),
  );
  for (const { before, ops, after } of done) {
    const undone = get_opposite(before);
    const last = undone ? undone.earlier : { what, take_back: invert(ops), earlier: changes.get(before) };
    if (after && last) changes.set(after, last);
  }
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
    apply_block_ops(
      ops.filter(([, id]) => get_name(String(id)) === name),
      entity_id,
    );
  }
};
