import type { AxiosRequestConfig } from 'axios';
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import type { CollUser } from '#coll';

async function ask<T>(method: string, path: string, request: AxiosRequestConfig = {}, root = '/coll/tavlon') {
  const url = `${get_client_config().coll_api}${root}/${path}`;
  return (await http_request<{ data: T }>({ ...request, method, url, withCredentials: true })).data;
}

export const create_coll_work = (work_id: string) => ask('POST', work_id);

export const get_collaborators = (work_id: string) =>
  ask<{ items: CollUser[]; max_number_of_people: number }>('GET', `collaborator/${work_id}`, {
    params: { current_page: 1, page_size: 100 },
  });

export const remove_collaborator = (work_id: string, coll_user_id: number) =>
  ask('DELETE', `collaborator/${work_id}`, { params: { coll_user_id } });

/** Without an invite. */
export const add_collaborators = (work_id: string, coll_user_ids: number[]) =>
  ask('POST', 'addCollaborators', { data: { work_id, coll_user_ids } }, '/api/coll/tavlon');

export const leave_coll_work = (work_id: string) => ask('DELETE', `collaborator/leave-coll-himself/${work_id}`);

export const get_invite_code = async (work_id: string) =>
  (await ask<{ invite_code: string }>('GET', `collaborator/code/${work_id}`)).invite_code;

export const delete_invite_code = (work_id: string) => ask('DELETE', `collaborator/code/${work_id}`);

/** Gives the id of the work. */
export const join_by_invite_code = async (invite_code: string) =>
  String(await ask<number>('POST', 'collaborator/code/add-collaborator', { data: { invite_code } }));
