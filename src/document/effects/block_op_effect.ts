import type { JSONOpComponent, JSONOpList } from 'ot-json1';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { type BlockDataJson, between_edits } from '#plyk';
import { editor_parts } from '../editor_parts.ts';
import { get_entity_kind } from '../entity_kind.ts';
import { open_document } from '../open_document.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import type { SubtreeEffect } from '../store/project_doc_adapter.ts';

/** By entity: the operations that the editor has yet to follow. A pasted script brings hundreds at once. */
const waiting = new Map<string, JSONOpList[]>();

/** Carries a co-editor's change of scripts on. The user's own changes come from the workspace, which shows them. */
export const block_op_effect: SubtreeEffect = (op, fromServer) => {
  if (!fromServer) return;
  const entity_id = String(op[2]);
  if (!waiting.has(entity_id)) {
    waiting.set(entity_id, []);
    queue_doc_task(() => follow_scripts(entity_id));
  }
  waiting.get(entity_id)?.push(...split_replacement(op.slice(4)));
};

/** Scripts that are replaced as a whole count as a change of each block that they had. */
function split_replacement(inner_op: JSONOpList): JSONOpList[] {
  const before = (inner_op[0] as JSONOpComponent).r as Partial<BlockDataJson> | undefined;
  return before ? [inner_op, ...Object.keys(before.blocks ?? {}).map((id) => ['blocks', id])] : [inner_op];
}

function follow_scripts(entity_id: string) {
  const ops = waiting.get(entity_id) ?? [];
  waiting.delete(entity_id);
  const scripts = open_document().theatre[get_entity_kind(entity_id)][entity_id]?.block_data_json;
  if (!scripts) return;
  const { block_errors, procedures } = editor_parts;
  if (entity_id === app_store.get_state().theatre_state.current_entity) {
    const block_ids = ops.map((op) => String(op[1]));
    for (const id of block_ids) block_errors.unhighlight_error_block(id);
    block_errors.hide_block_error_notice(block_ids);
    editor_parts.workspace_ot_adapter.decompose_and_transform_op(ops);
    // Whoever drags a block sees the change after the drop.
    between_edits(() => app_events.emit('scripts_followed'));
  }
  // An open flyout is redrawn only for a reason: the user may be typing in it.
  const described = () => JSON.stringify([...procedures.get_procedures()]);
  const before = described();
  procedures.analyze_op_and_update(ops, scripts);
  if (described() !== before) editor_parts.refresh_toolbox_selection();
  const is_replaced = ops.some((op) => op.length === 1);
  // A connection names the block above and the one below.
  const changed = is_replaced ? undefined : ops.flatMap((op) => op.slice(1, 3).map(String));
  editor_parts.workspace_panel.reset_workspace_stack(entity_id, changed);
}
