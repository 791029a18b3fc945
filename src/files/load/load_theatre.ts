import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { set_stage_type } from '#document/entities/scenes.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument, StyleRecord } from '#document/project_document.ts';
import { exact_stage_type } from '#document/stage_size.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import { action_add_tpx_entity } from '#document/theatre/entity_actions.ts';
import { action_set_grid_visible } from '#document/theatre/theatre_actions.ts';
import { action_load_state_variable, action_update_variable_order } from '#document/theatre/variable_actions.ts';
import { Plyk } from '#plyk';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { define_unknown_blocks } from './unknown_blocks.ts';

const { dispatch, get_state } = app_store;

/** What the scripts name beside the theatre. */
export function load_lists(tpx: ProjectDocument) {
  dispatch(action_load_state_variable(tpx.variables));
  dispatch(action_update_variable_order([...tpx.variable_order]));
  broadcast_manager.load_broadcasts_from_tpx(tpx);
}

const doc_tasks_are_done = () => new Promise<void>((done) => queue_doc_task(done));

/** The stage takes the shape of the project; one of an unknown shape keeps the stage as it is. */
export async function shape_stage({ size }: ProjectDocument) {
  const { size: shown } = get_state().theatre_state;
  const type = size.width === shown.width ? undefined : exact_stage_type(size);
  if (!type) return;
  set_stage_type(type);
  await doc_tasks_are_done();
}

/** Fills the panels and the stage. The images are there. */
export function show_theatre({ theatre }: ProjectDocument, styles: Record<string, StyleRecord>) {
  const { scenes_order } = theatre;
  const [current_scene = ''] = scenes_order;
  const [current_entity = current_scene] = get_scene_actor_ids(current_scene);
  // The document has its lists repaired.
  dispatch(action_add_tpx_entity({ ...open_document().theatre, styles, current_scene, current_entity }));
  dispatch(action_set_grid_visible({ grid_visible: false }));
  get_stage_facade().load_stage_from_state();
  if (Plyk.mainWorkspace && define_unknown_blocks(theatre)) {
    dispatch(show_toast({ content: 'open_project_error/invalid_blocks' }));
  }
}

/** Fills the workspace. */
export function show_scripts() {
  try {
    workspace_panel.select_workspace_by_id(get_state().theatre_state.current_entity);
  } catch (error) {
    // The document keeps the scripts that cannot be shown, and everything else is there to go on with.
    console.error(error);
    dispatch(show_toast({ content: 'open_project_error/invalid_blocks' }));
  }
  Plyk.mainWorkspace?.clear_undo();
}
