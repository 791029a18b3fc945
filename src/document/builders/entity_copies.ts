import { editor_parts } from '../editor_parts.ts';
import type { ActorRecord, Point, SceneRecord } from '../project_document.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';

/** "export" for what is saved, "copy" for what is inserted again. */
export type CopyMode = 'export' | 'copy';

const no_scripts = () => ({ blocks: {}, connections: {}, comments: {} });

/** Where the entity's scripts are scrolled to: what the workspace says, else what the record says. */
const current_offset = (record: { id: string; workspace_offset: Point }) =>
  editor_parts.workspace_panel?.get_workspaces_by_id(record.id)?.get_workspace_offset() ?? record.workspace_offset;

const with_scripts = <R extends ActorRecord | SceneRecord>(record: R): R => ({
  ...record,
  workspace_offset: current_offset(record),
  block_data_json: project_doc_adapter.getWorkspaceDataJsonById(record.id) ?? no_scripts(),
});

/** A copy of a scene's record with its scripts and scroll offset of now. */
export const generate_scene_entity = (scene: SceneRecord): SceneRecord => with_scripts(scene);
