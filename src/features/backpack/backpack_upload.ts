import { has_user } from '#app/ask_to_sign_in.ts';
import { report_bag_access } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { hide_toast, show_toast } from '#app/store/toast_state.ts';
import { is_url } from '#app/utils/urls.ts';
import { get_style_picture, get_style_url } from '#assets/resources/style_url_registry.ts';
import { all_procedure_calls_defined, generate_tpxp } from '#document/builders/generate_tpxp.ts';
import { names_left_behind, tell_left_behind } from '#document/builders/left_behind.ts';
import type { PackageDocument } from '#document/builders/saved_forms.ts';
import { upload_style_image } from '#document/entities/style_uploads.ts';
import type { StyleRecord } from '#document/project_document.ts';
import { add_to_my_backpack, add_to_team_backpack } from '#features/cloud/cloud_work_api.ts';
import {
  collect_save_resources,
  upload_document,
  upload_save_resources,
} from '#features/cloud/save/cloud_save_steps.ts';
import { forget_lost_uploads } from '#features/cloud/save/lost_uploads.ts';
import { type action_send_save_backpack_request, BACKPACKTYPE } from './backpack_actions.ts';
import { action_set_selected_group_id } from './backpack_state.ts';

type Request = Parameters<typeof action_send_save_backpack_request>[0];

const { dispatch } = app_store;

/** Gives the URL of the stored package, in which every image and sound is a URL too. */
async function upload_actor_package(tpxp: PackageDocument) {
  await upload_save_resources(tpxp, collect_save_resources(tpxp));
  const resources = [...Object.values(tpxp.theatre.styles), ...Object.values(tpxp.audio)];
  if (!resources.every(({ url }) => is_url(url ?? ''))) throw new Error('An image or sound of the actor is not there.');
  return upload_document(tpxp, 'tpxp');
}

/** What a panel shows in place of the style's image, which may take too long to draw; mostly nothing. */
function stand_in_of({ id }: StyleRecord) {
  const image = get_style_url(id)?.base64_url;
  const picture = get_style_picture(id);
  // One that cannot be had now may come later.
  return image && picture !== image ? picture : undefined;
}

function open_backpack(close_toast: () => void) {
  report_bag_access('添加到我的背包');
  dispatch(show_dialog({ dialog_type: 'backpack' }));
  close_toast();
}

async function store_actor({ entity_id, type }: Request) {
  await forget_lost_uploads();
  const tpxp = generate_tpxp(entity_id);
  const { entity, styles } = tpxp.theatre;
  if (!all_procedure_calls_defined(entity.block_data_json))
    return void dispatch(show_toast({ content: 'procedure_def_no_find', type: 'error' }));

  const left_behind = names_left_behind(tpxp);
  const style = styles[entity.current_style_id];
  // Now: the user may delete the actor meanwhile.
  const stand_in = style && stand_in_of(style);
  const resource_url = await upload_actor_package(tpxp);
  const preview = stand_in ? await upload_style_image(stand_in) : (style?.url ?? '');
  const is_added = await (type === BACKPACKTYPE.TEAM
    ? add_to_team_backpack(resource_url, entity.name, preview)
    : add_to_my_backpack(entity.name, preview, resource_url));
  if (!is_added) throw new Error('The backpack did not take the actor.');
  // An open backpack selects its group again, and shows the actor.
  dispatch(action_set_selected_group_id(''));
  const btn = { text: 'backpack/default_group', on_click: open_backpack };
  dispatch(show_toast({ content: 'backpack/notice/add_material_success', type: 'success', btn }));
  tell_left_behind(left_behind);
}

/** The actors on their way. */
const under_way = new Set<string>();

/** Stores an actor of the open project as a package, and adds it to a backpack. */
export async function save_to_backpack_flow(request: Request) {
  if (!(await has_user())) return;
  const { entity_id } = request;
  // An impatient second press is meant for the same copy.
  if (under_way.has(entity_id)) return;
  under_way.add(entity_id);
  const id = `backpack ${entity_id}`;
  dispatch(show_toast({ id, content: 'audio/upload_status/uploading', type: 'loading', timeout: false }));
  try {
    await store_actor(request);
  } finally {
    under_way.delete(entity_id);
    dispatch(hide_toast(id));
  }
}
