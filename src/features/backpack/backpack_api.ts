import axios, { type AxiosRequestConfig } from 'axios';
import { get_api_origin } from '#app/config/client_config.ts';
import type { BackpackGroup, BackpackMaterial } from './backpack_state.ts';

export const BACKPACK_PAGE_SIZE = 25;

const group = (id: string) => `/web/backpacks/groups/${encodeURIComponent(id)}`;
const material = (id: string) => `/web/backpacks/materials/${encodeURIComponent(id)}`;

/** Shows no notice of its own, and rejects for any status but the expected one. */
async function send<T>(method: string, url: string, request: AxiosRequestConfig = {}, expected = 200) {
  const settings = {
    baseURL: get_api_origin(),
    withCredentials: true,
    validateStatus: (status: number) => status === expected,
  };
  return (await axios.request<T>({ method, url, ...settings, ...request })).data;
}

export const list_backpack_groups = () => send<BackpackGroup[]>('GET', '/web/backpacks/groups');
export const create_backpack_group = (name: string) => send('POST', '/web/backpacks/groups', { data: { name } });
export const rename_backpack_group = (group_id: string, name: string) =>
  send('PUT', group(group_id), { data: { name } });
export const delete_backpack_group = (group_id: string) => send('DELETE', group(group_id));

export const list_backpack_materials = (group_id: string, offset: number) =>
  send<{ items: BackpackMaterial[] }>('GET', `/web/v4/backpacks/materials/${encodeURIComponent(group_id)}/materials`, {
    params: { offset, limit: BACKPACK_PAGE_SIZE, sort: '-updated_at' },
  });
export const move_backpack_material = (group_id: string, material_id: string) =>
  send('PUT', material(material_id), { params: { group_id } });
export const rename_backpack_material = (name: string, material_id: string) =>
  send('PUT', material(material_id), { params: { name } });
export const delete_backpack_material = (material_id: string) => send('DELETE', material(material_id), {}, 204);
