import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { report_work_open, set_report_work_id } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { clear_pending_resources } from '#assets/resources/pending_resources.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { project_procedures } from '#blocks/engine/procedures/project_procedures.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { action_open_toolbox } from '#blocks/toolbox/toolbox_state.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { cancel_style_loading, load_styles_into_stage } from '#document/entities/load_styles.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { set_stage_type } from '#document/entities/scenes.ts';
import { upload_pending_styles } from '#document/entities/style_uploads.ts';
import { init_extensions_for_toolbox } from '#document/extensions/extension_loader.ts';
import { copy_name } from '#document/naming/copy_name.ts';
import { open_document } from '#document/open_document.ts';
import { type ProjectDocument, type StyleRecord, WorkSourceLabel } from '#document/project_document.ts';
import { run_close_hooks, run_open_hooks } from '#document/project_hooks.ts';
import {
  close_project,
  get_project_info,
  new_project_info,
  type ProjectInfo,
  set_project_info,
  set_work_source,
} from '#document/project_info.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { action_set_project_state, CoverType } from '#document/project_state.ts';
import { exact_stage_type } from '#document/stage_size.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_add_tpx_entity, action_reset_entities } from '#document/theatre/entity_actions.ts';
import { forget_last_entity, revoke_scene_shot } from '#document/theatre/scene_view_cache.ts';
import { action_set_grid_visible } from '#document/theatre/theatre_actions.ts';
import { action_load_state_variable, action_update_variable_order } from '#document/theatre/variable_actions.ts';
import { Plyk } from '#plyk';
import { clear_last_compile_result } from '#runtime/compile/compile_driver.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { block_errors } from '#runtime/errors/block_errors.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { action_add_load_resource_state, action_set_load_resource_state } from './load_progress_state.ts';
import { forget_resources, select_used_styles } from './load_resources.ts';
import { define_unknown_blocks } from './unknown_blocks.ts';

const { dispatch, get_state } = app_store;

/** Ends what still belongs to the open project. */
function leave_open_project({ is_shared, info, keeps_drafts = false }: ProjectOrigin) {
  const is_rejoin = is_shared && info?.project_id === get_project_info().project_id;
  close_project();
  cancel_style_loading();
  stop_if_running();
  run_close_hooks(is_rejoin || keeps_drafts);
  block_errors.hide_block_error();
  clear_last_compile_result();
  project_procedures.clear();
  clear_pending_resources();
  forget_last_entity();
  revoke_scene_shot();
  return get_resource_manager().reset();
}

/** What is known of the project that opens. Without an id it is new to the server, whatever it was made from. */
function info_of(tpx: ProjectDocument, { info = new_project_info(), open_as }: ProjectOrigin): ProjectInfo {
  const project_name = info.project_name ?? tpx.project_name;
  if (open_as === 'copy') return new_project_info({ project_name: copy_name(project_name) });
  if (info.project_id === undefined) return new_project_info({ project_name, project_url: info.project_url });
  return { ...info, project_name };
}

/** From here on the new project is the open one. */
function take_its_place(tpx: ProjectDocument, origin: ProjectOrigin) {
  const { work_source_label, velmora_value } = tpx;
  const source = origin.work_source ?? { work_source_label, parent_id: velmora_value };
  set_work_source(source.work_source_label || WorkSourceLabel.ORIGIN, source.parent_id);
  const info = info_of(tpx, origin);
  const is_same_work = info.project_id !== undefined && info.project_id === get_project_info().project_id;
  const base_sample_project_id = origin.sample_id ?? tpx.sample_id ?? '';
  set_project_info(info);
  dispatch(
    action_set_project_state({ base_sample_project_id, offline_timestamp: 0, ...(!is_same_work && unpublished) }),
  );
  // Saving would write over the file of the project before.
  get_fs_helper()?.clear_path();
  set_report_work_id(info.project_id);
  report_work_open();
  dispatch(action_reset_entities());
  get_stage_facade().clear(true);
  forget_resources();
  project_doc_adapter.createDocFromTPX(tpx, origin.is_shared);
}

const unpublished = {
  release_work_name: '',
  cover_url: '',
  cover_is_gif: false,
  if_default_cover: CoverType.Default,
  publish_coll_list: [],
  work_labels: [],
  fork_enable: 0,
  work_introduction: '',
  operation_description: '',
  updated_time: 0,
  release_choices: [],
};

/** Starts the extensions whose blocks the scripts need, and gives the toolbox switches that go with them. */
async function start_extensions({ theatre, toolbox }: ProjectDocument) {
  const entities = { ...theatre.scenes, ...theatre.actors };
  const flags = get_toolbox_manager().get_toolbox_state_from_entity(entities, 'tpx', toolbox);
  try {
    await init_extensions_for_toolbox(flags);
  } catch (error) {
    // The project opens without the package. The toolbox tries once more, and tells the user.
    console.error(error);
  }
  return flags;
}

function load_variables({ variables, variable_order }: ProjectDocument) {
  dispatch(action_load_state_variable(variables));
  dispatch(action_update_variable_order([...variable_order]));
}

const doc_tasks_are_done = () => new Promise<void>((done) => queue_doc_task(done));

/** The stage takes the shape of the project; one of an unknown shape keeps the stage as it is. */
async function shape_stage({ size }: ProjectDocument) {
  const { size: shown } = get_state().theatre_state;
  const type = size.width === shown.width ? undefined : exact_stage_type(size);
  if (!type) return;
  set_stage_type(type);
  await doc_tasks_are_done();
}

function load_images(styles: Record<string, StyleRecord>) {
  const load_resource = Object.keys(styles).length;
  dispatch(action_set_load_resource_state({ load_resource, loaded_resource: 0 }));
  return load_styles_into_stage(styles, () => dispatch(action_add_load_resource_state()));
}

function show_theatre({ theatre }: ProjectDocument, styles: Record<string, StyleRecord>) {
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
  try {
    workspace_panel.select_workspace_by_id(current_entity);
  } catch (error) {
    // The document keeps the scripts that cannot be shown, and everything else is there to go on with.
    console.error(error);
    dispatch(show_toast({ content: 'open_project_error/invalid_blocks' }));
  }
  Plyk.mainWorkspace?.clear_undo();
}

/** Puts a checked document in the place of the open project, and shows it. Rejects as soon as the signal aborts. */
export async function open_tpx(tpx: ProjectDocument, origin: ProjectOrigin, signal: AbortSignal) {
  await unless_aborted(signal, leave_open_project(origin));
  take_its_place(tpx, origin);
  const toolbox_flags = await unless_aborted(signal, start_extensions(tpx));
  load_variables(tpx);
  broadcast_manager.load_broadcasts_from_tpx(tpx);
  await unless_aborted(signal, shape_stage(tpx));
  await unless_aborted(signal, run_open_hooks(tpx));
  dispatch(action_open_toolbox(toolbox_flags));
  const styles = select_used_styles(tpx.theatre);
  await unless_aborted(signal, load_images(styles));
  show_theatre(tpx, styles);
  upload_pending_styles().catch((error) => console.error('Images could not be uploaded', error));
}
