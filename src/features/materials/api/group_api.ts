/** The user's own groups and what is in them. Every change tells the user how it went. */

import type { AxiosRequestConfig } from 'axios';
import { http_request } from '#app/http/http_client.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { split_file_name } from '#app/utils/files.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { DEFAULT_GROUP_NAME } from '../group_names.ts';
import {
  LIBRARY_PAGE_SIZE,
  type MaterialGroup,
  type MaterialItem,
  type MaterialPage,
  type MaterialType,
} from '../material_library.ts';
import { show_material_request_error, show_material_toast } from '../material_toast.ts';
import type { MaterialSearch } from './library_api.ts';
import {
  community_url,
  failure_of,
  get_or_tell,
  is_signed_in,
  material_request,
  page_range,
  path,
  to_page,
} from './material_request.ts';

const groups_url = (route = '') => community_url(`/web/materials/groups${route}`);

/** The default group is shown in the editor's language. */
export const group_display_name = (name: string) =>
  name === DEFAULT_GROUP_NAME ? get_intl().formatMessage({ id: 'material_dialog/sidebar/my_group' }) : name;

/** In the user's order with the default group first, or the latest changed first. */
export async function fetch_material_groups(sort: 'ORDINAL' | 'UPDATED' = 'ORDINAL'): Promise<MaterialGroup[]> {
  const answer = is_signed_in() && (await get_or_tell<MaterialPage<MaterialGroup>>(groups_url(), { params: { sort } }));
  const groups = answer ? to_page(answer).items : [{ id: '0', name: DEFAULT_GROUP_NAME, is_default: true }];
  return groups.map((group) => ({ ...group, name: group_display_name(group.name) }));
}

async function get_materials(route: string, page: number, { file_type, keyword }: MaterialSearch) {
  const params = { ...page_range(page, LIBRARY_PAGE_SIZE), file_type, name: keyword || undefined };
  return to_page(await get_or_tell<MaterialPage>(groups_url(route), { params }));
}

export const fetch_group_materials = (group_id: string, page: number, search: MaterialSearch) =>
  get_materials(path`/${group_id}/materials/`, page, search);

export const fetch_all_group_materials = (page: number, search: MaterialSearch) =>
  get_materials('/materials/', page, search);

/** `with_replace`: characters were taken out of the name. */
export function show_name_accepted(change: 'create' | 'rename', with_replace: boolean) {
  show_material_toast(`material_dialog/toast/${change}_success${with_replace ? '_with_replace' : ''}`, 'success');
}

async function send_name(change: 'create' | 'rename', request: AxiosRequestConfig, with_replace: boolean) {
  const answer = await http_request({ ...request, withCredentials: true }).catch(() => undefined);
  if (answer) show_name_accepted(change, with_replace);
  else show_material_toast(`material_dialog/toast/${change}_fail`, 'error');
  return Boolean(answer);
}

export const create_material_group = (name: string, with_replace: boolean) =>
  send_name('create', { url: groups_url(), method: 'POST', data: { name } }, with_replace);

export const rename_material_group = (group_id: string, name: string, with_replace: boolean) =>
  send_name('rename', { url: groups_url(path`/${group_id}`), method: 'PUT', data: { name } }, with_replace);

/** `ordinal` is the group's new index in the whole list. */
export async function sort_material_group(group_id: string, ordinal: number) {
  try {
    await material_request(groups_url(path`/${group_id}/sort`), { method: 'PUT', params: { ordinal } });
    return true;
  } catch {
    show_material_request_error();
    return false;
  }
}

async function send_delete(route: string) {
  try {
    await material_request(groups_url(route), { method: 'DELETE' });
    show_material_toast('material_dialog/toast/delete_success', 'success');
    return true;
  } catch {
    show_material_toast('material_dialog/toast/delete_error', 'error');
    return false;
  }
}

export const delete_material_group = (group_id: string) => send_delete(path`/${group_id}`);

export const delete_material = (material_id: string, group?: MaterialGroup) =>
  send_delete(group ? path`/${group.id}/material/${material_id}` : path`/materials/${material_id}`);

export const show_moved = (target: MaterialGroup) =>
  show_material_toast('material_dialog/toast/move_success', 'success', { group: target.name });

export async function move_material(material_id: string, target: MaterialGroup) {
  try {
    const params = { group_id: target.id };
    await material_request(groups_url(path`/materials/${material_id}`), { method: 'PUT', params });
    show_moved(target);
    return true;
  } catch (error) {
    // That is how the server says that the group has this material already.
    const toast = failure_of(error).status === 500 ? 'material_exiseted_in_group' : 'move_fail';
    show_material_toast(`material_dialog/toast/${toast}`, 'error', { group: target.name });
    return false;
  }
}

/** Gives the new material; nothing after a failure, and while nobody is signed in. */
export async function upload_material(group_id: string, file: File, file_type: MaterialType) {
  try {
    const resource_url = await get_resource_manager().save_to_cdn(file, { file_type: file.type, bucket: 'static' });
    if (!resource_url) return undefined;
    const { material, group } = await material_request<{ material: MaterialItem; group: MaterialGroup }>(
      groups_url(path`/${group_id}/material`),
      { method: 'POST', data: { name: split_file_name(file.name).file_name, file_type, resource_url } },
    );
    show_material_toast('material_dialog/toast/upload_success', 'success', { group: group_display_name(group.name) });
    return material;
  } catch {
    show_material_toast('material_dialog/toast/upload_fail', 'error');
    return undefined;
  }
}
