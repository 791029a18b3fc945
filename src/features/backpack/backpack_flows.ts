import { isAxiosError } from 'axios';
import { ask_to_sign_in, is_signed_out } from '#app/ask_to_sign_in.ts';
import { get_intl } from '#app/i18n/intl.ts';
import type { ActionCreator } from '#app/store/actions.ts';
import { app_store } from '#app/store/app_store.ts';
import { on_action } from '#app/store/on_action.ts';
import { show_toast } from '#app/store/toast_state.ts';
import * as requests from './backpack_actions.ts';
import * as api from './backpack_api.ts';
import * as slice from './backpack_state.ts';
import { save_to_backpack_flow } from './backpack_upload.ts';

const NOT_SIGNED_IN = 'User-Not-Authentication@User-Authorization';
const REFUSALS: Record<string, string | undefined> = {
  'Group-Number-Limit@Zoduvezar-IZA': 'backpack/group_limit',
  'Group-Name-Repeat@Zoduvezar-IZA': 'backpack/group_repeated',
  [NOT_SIGNED_IN]: 'backpack/notice/not_logged_in',
};

const { dispatch } = app_store;
const backpack = () => app_store.get_state().backpack_state;
const without = (materials: slice.BackpackMaterial[], material_id: string) =>
  materials.filter(({ id }) => id !== material_id);
const success = (notice: string, is_modified = false) =>
  show_toast({ content: `backpack/notice/${notice}${is_modified ? '_rm_illegal' : ''}`, type: 'success' });

function take_out_of_list(material_id: string) {
  dispatch(slice.action_set_materials(without(backpack().materials, material_id)));
  dispatch(slice.action_set_fetch_current_page(true));
}

/** A step that fails ends its flow with one notice. What has lacked a user is done after the sign-in. */
const serve = <P>(creator: ActionCreator<never, P>, flow: (payload: P, signal: AbortSignal) => Promise<unknown>) =>
  on_action(creator, async (payload, signal) => {
    try {
      await flow(payload, signal);
    } catch (error) {
      const refusal = isAxiosError(error) ? error.response?.data?.error_code : undefined;
      const code = is_signed_out(error) ? NOT_SIGNED_IN : refusal;
      const has_user = code === NOT_SIGNED_IN && ask_to_sign_in();
      dispatch(show_toast({ content: REFUSALS[code] ?? 'bad_network_notice', type: 'error' }));
      if (await has_user) dispatch({ type: creator.type, payload });
    }
  });

function serve_groups() {
  // The default group first, under its name in the editor's language; then the newest.
  serve(requests.action_fetch_groups, async (_, signal) => {
    const fetched = await api.list_backpack_groups().catch((error) => {
      dispatch(slice.action_set_loading_status(slice.LoadStatus.LOADED));
      throw error;
    });
    if (signal.aborted) return;
    const groups = fetched.toSorted(
      (a, b) => Number(b.is_default) - Number(a.is_default) || b.created_at - a.created_at,
    );
    if (groups[0]?.is_default) groups[0].name = get_intl().formatMessage({ id: 'backpack/default_group' });
    dispatch(slice.action_set_groups(groups));
  });
  serve(requests.action_add_group, async ({ name, is_modified }) => {
    await api.create_backpack_group(name);
    dispatch(success('create_group_success', is_modified));
    dispatch(requests.action_fetch_groups());
  });
  serve(requests.action_rename_group, async ({ group_id, name, is_modified }) => {
    await api.rename_backpack_group(group_id, name);
    dispatch(success('rename_success', is_modified));
    dispatch(requests.action_fetch_groups());
  });
  serve(requests.action_delete_group, async ({ group_id }) => {
    await api.delete_backpack_group(group_id);
    dispatch(requests.action_fetch_groups());
    dispatch(success('delete_success'));
  });
}

function serve_materials() {
  // After a removal the server's pages have moved up by one, so the last page is fetched again.
  serve(requests.action_fetch_materials, async ({ group_id }, signal) => {
    dispatch(slice.action_set_loading_status(slice.LoadStatus.LOADING));
    const { page: next_page, fetch_current_page } = backpack();
    const page = fetch_current_page ? Math.max(1, next_page - 1) : next_page;
    const is_wanted = () => !signal.aborted && backpack().selected_group_id === group_id;
    try {
      const { items } = await api.list_backpack_materials(group_id, (page - 1) * api.BACKPACK_PAGE_SIZE);
      if (!is_wanted()) return;
      const held = backpack().materials;
      if (fetch_current_page) dispatch(slice.action_set_fetch_current_page(false));
      dispatch(slice.action_set_materials([...held, ...items.filter(({ id }) => !held.some((one) => one.id === id))]));
      dispatch(slice.action_set_next_page(page + 1));
      dispatch(slice.action_set_loading_status(items.length ? slice.LoadStatus.LOADED : slice.LoadStatus.ALL_LOADED));
      if (items.length === 0 && held.length > 0) dispatch(show_toast({ content: 'material_loaded' }));
    } catch (error) {
      if (!is_wanted()) return;
      dispatch(slice.action_page_failed());
      throw error;
    }
  });
  serve(requests.action_delete_material, async ({ material_id }) => {
    await api.delete_backpack_material(material_id);
    dispatch(slice.action_set_selected_materials(without(backpack().selected_materials, material_id)));
    take_out_of_list(material_id);
  });
  serve(requests.action_set_material_group, async ({ group, material_id, cb }) => {
    await api.move_backpack_material(group.id, material_id);
    if (backpack().materials.some(({ id, group_id }) => id === material_id && group_id !== group.id))
      take_out_of_list(material_id);
    function show_group(close: () => void) {
      dispatch(slice.action_set_selected_group_id(group.id));
      close();
    }
    const btn = { text: group.name, disable_intl: true, on_click: show_group };
    dispatch(show_toast({ content: 'backpack/notice/success_moved_group', type: 'success', btn }));
    cb?.();
  });
  serve(requests.action_rename_material, async ({ material_id, name, is_modified }) => {
    await api.rename_backpack_material(name, material_id);
    dispatch(success('rename_success', is_modified));
    dispatch(slice.action_set_material_name({ id: material_id, name }));
  });
}

export function backpack_flows() {
  serve(requests.action_send_save_backpack_request, save_to_backpack_flow);
  serve_groups();
  serve_materials();
}
