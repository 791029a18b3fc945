import { isAxiosError } from 'axios';
import { all, call, put, takeEvery, takeLatest } from 'typed-redux-saga';
import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import * as requests from './backpack_actions.ts';
import * as api from './backpack_api.ts';
import * as slice from './backpack_state.ts';
import { save_to_backpack_flow } from './backpack_upload.ts';

type Payload<K extends keyof typeof requests> = (typeof requests)[K] extends (payload: infer P) => unknown ? P : never;

const NOT_SIGNED_IN = 'User-Not-Authentication@User-Authorization';
const REFUSALS: Record<string, string | undefined> = {
  'Group-Number-Limit@Zoduvezar-IZA': 'backpack/group_limit',
  'Group-Name-Repeat@Zoduvezar-IZA': 'backpack/group_repeated',
  [NOT_SIGNED_IN]: 'backpack/notice/not_logged_in',
};

const backpack = () => app_store.get_state().backpack_state;
const without = (materials: slice.BackpackMaterial[], material_id: string) =>
  materials.filter(({ id }) => id !== material_id);
const success = (notice: string, is_modified = false) =>
  show_toast({ content: `backpack/notice/${notice}${is_modified ? '_rm_illegal' : ''}`, type: 'success' });

/** A step that fails ends its flow with one notice. */
const with_error_notice = <P>(flow: (payload: P) => Generator) =>
  function* ({ payload }: { type: string; payload: P }) {
    try {
      yield* call(flow, payload);
    } catch (error) {
      const code = isAxiosError(error) ? error.response?.data?.error_code : undefined;
      if (code === NOT_SIGNED_IN) void ask_to_sign_in();
      yield* put(show_toast({ content: REFUSALS[code] ?? 'bad_network_notice', type: 'error' }));
    }
  };

/** The default group first, under its name in the editor's language; then the newest. */
function* fetch_groups() {
  const fetched = yield* call(api.list_backpack_groups);
  const groups = fetched.toSorted((a, b) => Number(b.is_default) - Number(a.is_default) || b.created_at - a.created_at);
  if (groups[0]?.is_default) groups[0].name = get_intl().formatMessage({ id: 'backpack/default_group' });
  yield* put(slice.action_set_groups(groups));
}

function* add_group({ name, is_modified }: Payload<'action_add_group'>) {
  yield* call(api.create_backpack_group, name);
  yield* put(success('create_group_success', is_modified));
  yield* put(requests.action_fetch_groups());
}

function* rename_group({ group_id, name, is_modified }: Payload<'action_rename_group'>) {
  yield* call(api.rename_backpack_group, group_id, name);
  yield* put(success('rename_success', is_modified));
  yield* put(requests.action_fetch_groups());
}

function* delete_group({ group_id }: Payload<'action_delete_group'>) {
  yield* call(api.delete_backpack_group, group_id);
  yield* put(requests.action_fetch_groups());
  yield* put(success('delete_success'));
}

/** After a removal the server's pages have moved up by one, so the last page is fetched again. */
function* fetch_materials({ group_id }: Payload<'action_fetch_materials'>) {
  yield* put(slice.action_set_loading_status(slice.LoadStatus.LOADING));
  const { page: next_page, fetch_current_page } = backpack();
  const page = fetch_current_page ? Math.max(1, next_page - 1) : next_page;
  try {
    const { items } = yield* call(api.list_backpack_materials, group_id, (page - 1) * api.BACKPACK_PAGE_SIZE);
    const { selected_group_id, materials: held } = backpack();
    if (selected_group_id !== group_id) return;
    if (fetch_current_page) yield* put(slice.action_set_fetch_current_page(false));
    yield* put(slice.action_set_materials([...held, ...items.filter(({ id }) => !held.some((one) => one.id === id))]));
    yield* put(slice.action_set_next_page(page + 1));
    yield* put(slice.action_set_loading_status(items.length ? slice.LoadStatus.LOADED : slice.LoadStatus.ALL_LOADED));
    if (items.length === 0 && held.length > 0) yield* put(show_toast({ content: 'material_loaded' }));
  } catch (error) {
    if (backpack().selected_group_id !== group_id) return;
    yield* put(slice.action_page_failed());
    throw error;
  }
}

function* take_out_of_list(material_id: string) {
  yield* put(slice.action_set_materials(without(backpack().materials, material_id)));
  yield* put(slice.action_set_fetch_current_page(true));
}

function* delete_material({ material_id }: Payload<'action_delete_material'>) {
  yield* call(api.delete_backpack_material, material_id);
  yield* put(slice.action_set_selected_materials(without(backpack().selected_materials, material_id)));
  yield* take_out_of_list(material_id);
}

function* move_material({ group, material_id, cb }: Payload<'action_set_material_group'>) {
  yield* call(api.move_backpack_material, group.id, material_id);
  if (backpack().materials.some(({ id, group_id }) => id === material_id && group_id !== group.id))
    yield* take_out_of_list(material_id);
  function show_group(close: () => void) {
    app_store.dispatch(slice.action_set_selected_group_id(group.id));
    close();
  }
  const btn = { text: group.name, disable_intl: true, on_click: show_group };
  yield* put(show_toast({ content: 'backpack/notice/success_moved_group', type: 'success', btn }));
  cb?.();
}

function* rename_material({ material_id, name, is_modified }: Payload<'action_rename_material'>) {
  yield* call(api.rename_backpack_material, name, material_id);
  yield* put(success('rename_success', is_modified));
  yield* put(slice.action_set_material_name({ id: material_id, name }));
}

export function* backpack_flows() {
  yield* all([
    takeLatest(requests.action_send_save_backpack_request.match, with_error_notice(save_to_backpack_flow)),
    takeLatest(requests.action_fetch_groups.match, with_error_notice(fetch_groups)),
    takeEvery(requests.action_add_group.match, with_error_notice(add_group)),
    takeEvery(requests.action_rename_group.match, with_error_notice(rename_group)),
    takeEvery(requests.action_delete_group.match, with_error_notice(delete_group)),
    takeLatest(requests.action_fetch_materials.match, with_error_notice(fetch_materials)),
    takeEvery(requests.action_delete_material.match, with_error_notice(delete_material)),
    takeEvery(requests.action_set_material_group.match, with_error_notice(move_material)),
    takeEvery(requests.action_rename_material.match, with_error_notice(rename_material)),
  ]);
}
