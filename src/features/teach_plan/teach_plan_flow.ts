import { get_client_config } from '#app/config/client_config.ts';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import {
  cancel_loading_teach_plan,
  set_completed_teach_plan_item,
  set_loading_state,
  set_teach_plan_item_amount,
} from '#app/store/common_state.ts';
import { action_show_loader } from '#app/store/loader_state.ts';
import { on_action } from '#app/store/on_action.ts';
import { hide_toast, show_toast } from '#app/store/toast_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { sleep } from '#app/utils/sleep.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { generate_pdf_tpx } from '#document/builders/generate_pdf_tpx.ts';
import { map_values } from '#document/builders/map_values.ts';
import { existing_scene, is_still_there, selected_place } from '#document/entities/place.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { restore_style_cdn_urls } from '#document/entities/style_uploads.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import { render_entity_workspaces } from '#features/block_images/render_entity_workspaces.ts';
import { upload_all, upload_document } from '#features/cloud/save/cloud_save_steps.ts';
import { can_edit_actor_in_tuition_mode } from '#features/teaching_modes/hidden_actors.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { render_entity_stage } from './stage_images.ts';

/** By entity id. */
type Images = Record<string, string>;

const { dispatch } = app_store;

const STEPS = 7;
const NOTICE = 'teach_plan_ready';
/** Long enough for whoever does something else while a long plan is made. */
const NOTICE_TIME = 60_000;

/** The document's URL as a text that can stand in a path. */
const encode_plan_code = (url: string) => btoa(url).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');

async function upload_images(images: Images): Promise<Images> {
  const options = { bucket: 'static', is_base64: true } as const;
  const urls = await upload_all(Object.values(images), options);
  return Object.fromEntries(Object.keys(images).map((id, index) => [id, String(urls[index])]));
}

/** Gives the code of the uploaded plan. */
async function write_plan(preview_url: string, signal: AbortSignal) {
  let step = 0;
  function count() {
    signal.throwIfAborted();
    dispatch(set_completed_teach_plan_item(++step));
  }
  // The loader covers the editor first.
  await sleep(50);
  const plan = generate_pdf_tpx();
  // A class prints only what it may see.
  for (const id of Object.keys(plan.actors)) if (!can_edit_actor_in_tuition_mode(id)) delete plan.actors[id];
  const entities = plan.scenes_order.flatMap((scene_id) =>
    [scene_id, ...get_scene_actor_ids(scene_id).filter((id) => plan.actors[id])].map((entity_key) => ({
      entity_key,
      scene_id,
    })),
  );

  count();
  const scripts = await render_entity_workspaces(entities, signal);
  count();
  // There is one stage, so one entity after the other.
  const stages: Images = {};
  for (const { entity_key, scene_id } of entities) {
    signal.throwIfAborted();
    const image = await render_entity_stage(entity_key, scene_id);
    if (image) stages[entity_key] = image;
  }
  count();
  const script_urls = await upload_images(map_values(scripts, ({ url }) => url));
  count();
  const stage_urls = await upload_images(stages);

  count();
  restore_style_cdn_urls(plan.styles);
  for (const { entity_key } of entities) {
    const images = {
      preview: stage_urls[entity_key],
      xml_image: script_urls[entity_key],
      xml_image_layout: scripts[entity_key]?.layout,
    };
    Object.assign(plan.scenes[entity_key] ?? plan.actors[entity_key] ?? {}, images);
  }
  count();
  const url = await upload_document({ ...plan, preview_url }, 'pdf_tpx');
  count();
  return encode_plan_code(url);
}

function open_plan(code: string) {
  if (is_desktop_app()) return open_url(`${get_client_config().tavlon4}/p_new/${code}`);
  if (window.open(`p_new/${code}`)) return;
  // The click was too long ago for the browser to allow a new window.
  const on_click = (close: () => void) => {
    close();
    open_plan(code);
  };
  const btn = { text: 'teach_plan/download_pdf', on_click };
  const content = 'header/teach_plan';
  dispatch(show_toast({ id: NOTICE, content, type: 'success', timeout: NOTICE_TIME, btn }));
}

let cancellation = new AbortController();
on_action(cancel_loading_teach_plan, () => cancellation.abort());

export async function generate_teach_plan_flow(preview_url: string) {
  cancellation = new AbortController();
  const { signal } = cancellation;
  // The user may have started the program while the work was saved; the plan shows the project at rest.
  stop_if_running();
  const before = selected_place();
  // It would offer the plan before this one.
  dispatch(hide_toast(NOTICE));
  dispatch(set_loading_state({ loading_state: 'loading_teach_plan' }));
  dispatch(set_teach_plan_item_amount(STEPS));
  dispatch(action_show_loader({ is_show: true, type: 'teach_plan' }));
  try {
    open_plan(await unless_aborted(signal, write_plan(preview_url, signal)));
  } catch (error) {
    if (!signal.aborted) {
      console.error(error);
      report_runtime_log('PRINT_PDF_ERROR', error);
      dispatch(show_toast({ content: 'bad_network_notice', type: 'error' }));
    }
  }
  dispatch(set_loading_state({ loading_state: 'load_done' }));
  // Co-editors may have deleted what was selected.
  const current_scene = existing_scene(before.scene);
  const current_entity = is_still_there(before.project, before.entity) ? before.entity : current_scene;
  dispatch(action_select_entity({ current_entity, current_scene }));
  get_stage_facade().goto_scene_by_id(current_scene);
  dispatch(action_show_loader({ is_show: false, type: '' }));
}
