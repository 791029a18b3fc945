import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { report_work_open, set_report_work_id } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { create_pause } from '#app/utils/create_pause.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { action_open_toolbox } from '#blocks/toolbox/toolbox_state.ts';
import { upload_pending_styles } from '#document/entities/style_uploads.ts';
import { init_extensions_for_toolbox } from '#document/extensions/extension_loader.ts';
import { copy_name } from '#document/naming/copy_name.ts';
import { type ProjectDocument, WorkSourceLabel } from '#document/project_document.ts';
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
import { action_set_project_state, unpublished } from '#document/project_state.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_reset_entities } from '#document/theatre/entity_actions.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { forget_resources, load_images, select_used_styles } from './load_resources.ts';
import { load_lists, shape_stage, show_scripts, show_theatre } from './load_theatre.ts';

const { dispatch } = app_store;

/** Ends what still belongs to the open project. */
function leave_open_project({ is_shared, info, keeps_drafts = false }: ProjectOrigin) {
  const is_rejoin = is_shared && info?.project_id === get_project_info().project_id;
  if (!is_rejoin) close_project();
  stop_if_running();
  run_close_hooks(is_rejoin || keeps_drafts);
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

/** Puts a checked document in the place of the open project, and shows it. Rejects as soon as the signal aborts. */
export async function open_tpx(tpx: ProjectDocument, origin: ProjectOrigin, signal: AbortSignal) {
  await unless_aborted(signal, leave_open_project(origin));
  take_its_place(tpx, origin);
  const toolbox_flags = await unless_aborted(signal, start_extensions(tpx));
  load_lists(tpx);
  await unless_aborted(signal, shape_stage(tpx));
  await unless_aborted(signal, run_open_hooks(tpx));
  dispatch(action_open_toolbox(toolbox_flags));
  const styles = select_used_styles(tpx.theatre);
  await unless_aborted(signal, load_images(styles));
  const pause = create_pause(signal);
  show_theatre(tpx, styles);
  await unless_aborted(signal, get_stage_facade().upload_images());
  await pause();
  show_scripts();
  upload_pending_styles().catch((error) => console.error('Images could not be uploaded', error));
}
