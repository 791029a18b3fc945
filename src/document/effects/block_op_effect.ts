import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '../editor_parts.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import type { SubtreeEffect } from '../store/project_doc_adapter.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';

/** Carries a co-editor's change of scripts on. The user's own changes come from the workspace, which shows them. */
export const block_op_effect: SubtreeEffect = (op, fromServer) => {
  if (!fromServer) return;
  const entity_id = String(op[2]);
  const inner_op = op.slice(4);
  const scripts = project_doc_adapter.getWorkspaceDataJsonById(entity_id);
  const update_procedures = () => {
    if (!scripts) return;
    editor_parts.procedures?.analyze_op_and_update(inner_op, scripts);
    editor_parts.refresh_toolbox_selection?.();
  };

  if (entity_id !== app_store.get_state().theatre_state.current_entity) {
    update_procedures();
    editor_parts.workspace_panel?.reset_workspace_stack(entity_id);
    return;
  }
  hide_error_of(String(inner_op[1]));
  queue_doc_task(() => {
    editor_parts.workspace_ot_adapter?.decompose_and_transform_op(inner_op);
    update_procedures();
    editor_parts.workspace_panel?.reset_workspace_stack(entity_id);
  });
};

function hide_error_of(block_id: string) {
  editor_parts.block_errors?.unhighlight_error_block(block_id);
  editor_parts.block_errors?.hide_block_error_notice([block_id]);
}
