/** Carries edits of the scripts shown into the project, and co-editors' edits into the blocks on the screen. */
import type { DocPath } from '#document/store/doc_op.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { type BlockDataJson, type BlockOp, GlobalCommentPlugin, OTAdapter, ProcedurePlugin } from '#plyk';

const NO_SCRIPTS: BlockDataJson = { blocks: {}, connections: {}, comments: {} };

let ask_shown_entity = () => '';

/** Whose scripts the workspace shows. While another entity is being selected, that is still the one before. */
export const get_shown_entity = () => ask_shown_entity();

/** The scripts of a scene or actor as the project holds them: to be read, never changed. */
export function get_stored_scripts(entity_id: string): BlockDataJson | undefined {
  const theatre = project_doc_adapter.getDoc()?.theatre;
  return (theatre?.scenes[entity_id] ?? theatre?.actors[entity_id])?.block_data_json;
}

/** Changes the scripts of an entity; the paths of the operations start at its `BlockDataJson`. */
export function apply_block_ops(ops: BlockOp[], entity_id = get_shown_entity()) {
  const theatre = project_doc_adapter.getDoc()?.theatre;
  const kind = theatre?.scenes[entity_id] ? 'scenes' : theatre?.actors[entity_id] ? 'actors' : undefined;
  if (!kind || ops.length === 0) return;
  const scripts: DocPath = ['theatre', kind, entity_id, 'block_data_json'];
  project_doc_adapter.applyOpFromIDE(ops.map((op) => [...scripts, ...op]));
}

const adapter = new OTAdapter(
  () => get_stored_scripts(get_shown_entity()) ?? NO_SCRIPTS,
  (ops) => apply_block_ops(ops),
);
const procedure_plugin = new ProcedurePlugin();
adapter.register_plugins([procedure_plugin, new GlobalCommentPlugin()]);

export const get_workspace_ot_adapter = () => adapter;
export const get_procedure_plugin = () => procedure_plugin;

/** Follows the main workspace from now on; each new one needs it again. `get_entity` names whose scripts it shows. */
export function start_block_ot_adapter(get_entity: () => string) {
  ask_shown_entity = get_entity;
  adapter.start();
}
