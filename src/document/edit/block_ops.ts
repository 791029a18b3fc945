import { type Doc, type JSONOpList, replaceOp } from 'ot-json1';
import { type BlockDataJson, Plyk } from '#plyk';
import { editor_parts } from '../editor_parts.ts';
import { get_entity_kind } from '../entity_kind.ts';
import type { DocPath } from '../store/doc_op.ts';
import { apply_ops, insert, remove } from './doc_ops.ts';

/** Changes inside the scripts of one entity; paths start at its `BlockDataJson`. */
type BlockDataDiff = {
  replace?: { path: DocPath; old_value: unknown; new_value: unknown }[];
  remove?: { path: DocPath }[];
  insert?: { path: DocPath; value: unknown }[];
};

const scripts_path = (entity_id: string): DocPath => [
  'theatre',
  get_entity_kind(entity_id),
  entity_id,
  'block_data_json',
];

const op_generator = () => editor_parts.workspace_ot_adapter.op_generator;

function apply_in_scripts(entity_id: string, op: JSONOpList | null) {
  if (op) apply_ops([...scripts_path(entity_id), ...op]);
}

export const block = {
  mutation_update_action(entity_id: string, diff: BlockDataDiff = {}) {
    const scripts = scripts_path(entity_id);
    apply_ops(
      ...(diff.replace ?? []).map(({ path, old_value, new_value }) =>
        replaceOp([...scripts, ...path], old_value as Doc, new_value as Doc),
      ),
      ...(diff.remove ?? []).map(({ path }) => remove([...scripts, ...path])),
      ...(diff.insert ?? []).map(({ path, value }) => insert([...scripts, ...path], value)),
    );
  },

  /** Puts a block tree or a comment with fresh ids into the scripts of another entity. */
  copy_workspace_data_action(entity_id: string, data: Partial<BlockDataJson>) {
    apply_in_scripts(entity_id, op_generator().generate_create_op(data));
  },

  /**
   * Moves a block to where it is. Co-editors receive the lock of the workspace with it, so that nobody else
   * changes a procedure while this user is asked about it.
   */
  click_procedure_op_for_lock(entity_id: string, block_id: string) {
    const block = Plyk.mainWorkspace?.get_block_by_id(block_id);
    if (block)
      apply_in_scripts(entity_id, op_generator().generate_move_op('blocks', block_id, true, block.get_location()));
  },
};
