import { editor_parts } from '../editor_parts.ts';
import type { ActorRecord, SceneRecord } from '../project_document.ts';

export const empty_block_data = () => ({ blocks: {}, connections: {}, comments: {} });

/**
 * The record with the scroll offset that the workspace has now.
 * It shares its scripts with the document: whoever gives it away makes the copy.
 */
export const entity_of_now = <R extends ActorRecord | SceneRecord>(record: R): R => ({
  ...record,
  workspace_offset:
    editor_parts.workspace_panel.get_workspaces_by_id(record.id)?.get_workspace_offset() ?? record.workspace_offset,
  block_data_json: record.block_data_json ?? empty_block_data(),
});
