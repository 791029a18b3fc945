import axios, { type AxiosRequestConfig } from 'axios';
import { APPLICATION_VERSION } from '#app/config/application.ts';
import { get_api_origin, get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { get_work_source } from '#document/project_info.ts';
import { ESaveType, type SaveRequest } from '#document/save_request.ts';
import { StageType } from '#document/stage_size.ts';

/** How the work service writes the shape of the stage. */
const WorkOrientation = { [StageType.Vertical]: 1, [StageType.Landscape_4_3]: 2, [StageType.Landscape_16_9]: 3 };

/** Of a server that has gone silent. */
const ANSWER_TIMEOUT = 20_000;
/** A work that is stored after all would be there twice once the user has tried again. */
const STORE_TIMEOUT = 60_000;

/** Rejects unless `pick` finds its value in the answer; a refusal keeps its response. */
async function ask<Answer, T>(log_type: string, request: AxiosRequestConfig, pick: (answer: Answer) => T | undefined) {
  try {
    const value = pick(await http_request<Answer>({ ...request, withCredentials: true }));
    if (value === undefined) throw new Error(`${log_type}: no answer`);
    return value;
  } catch (error) {
    report_runtime_log(log_type, error);
    throw error;
  }
}

/** Whether the work may have as many cloud variables as it has. */
export async function check_cloud_variable_limit(signal?: AbortSignal) {
  const variables = Object.values(cloud_variable_records());
  if (variables.length === 0) return true;
  const count = (type: string) => variables.filter((variable) => variable.type === type).length;
  const url = `${get_client_config().cloud_storage_api}/tavlon/cv/variables-limit/check`;
  const data = {
    n_public_variable: count('public'),
    n_private_variable: count('private'),
    n_public_list: count('public_list'),
  };
  return ask(
    'SAVE_CLOUD_VARIABLE_LIMIT_ERROR',
    { url, method: 'POST', data, timeout: ANSWER_TIMEOUT, signal },
    (answer: { is_valid: boolean }) => answer.is_valid,
  );
}

const work_id_to_save = (is_save_as?: boolean) =>
  is_save_as ? undefined : app_store.get_state().project_state.work_id;

/** Gives the work's id. `unanswered_urls` are earlier versions that may have been stored, or may still arrive. */
export function save_work(
  name: string,
  work_url: string,
  preview: string | undefined,
  request: SaveRequest,
  unanswered_urls: string[],
) {
  const { project_state, theatre_state } = app_store.get_state();
  const data = {
    work_id: work_id_to_save(request.is_save_as),
    name,
    work_url,
    preview,
    orientation: WorkOrientation[theatre_state.stage_type],
    sample_id: project_state.base_sample_project_id,
    version: APPLICATION_VERSION,
    ...get_work_source(),
    save_type: request.save_type ?? ESaveType.AUTO,
    unanswered_urls,
  };
  const url = `${get_client_config().creation_api}/tavlon/r2/work`;
  return ask(
    'SAVE_WORK_ERROR',
    { url, method: 'POST', data, timeout: STORE_TIMEOUT },
    (answer: { id?: number; work_id?: number; replaced_url?: string; is_coll_work?: boolean }) => {
      const id = answer.id ?? answer.work_id;
      if (id === undefined) throw new Error('no work id return');
      return { work_id: String(id), replaced_url: answer.replaced_url, is_shared: answer.is_coll_work };
    },
  );
}

/** The name that the work will bear, which may differ from the one asked for. */
export function check_work_name(name: string, is_save_as?: boolean, signal?: AbortSignal) {
  const url = `${get_client_config().creation_api}/tavlon/work/checkname`;
  const params = { name, work_id: work_id_to_save(is_save_as) };
  return ask(
    'CHECK_PORJECT_NAME_ERROR',
    { url, params, timeout: ANSWER_TIMEOUT, signal },
    (answer: { name: string }) => answer.name,
  );
}

/** Shows no notice; gives nothing when the request fails. */
const post_quietly = (url: string, data: object) =>
  axios.post(url, data, { withCredentials: true }).catch(() => undefined);

export async function add_to_team_backpack(fodder_url: string, name: string, preview: string) {
  const data = { fodder_url, name, preview, type: get_client_config().type, is_old: 0 };
  return (await post_quietly(`${get_api_origin()}/api/backpack/`, data))?.data?.code === 200;
}

export async function add_to_my_backpack(name: string, preview_url: string, resource_url: string) {
  const data = { name, preview_url, resource_url, version: APPLICATION_VERSION };
  return (await post_quietly(`${get_api_origin()}/web/backpacks/materials`, data))?.status === 200;
}

/** Tells the store to which work files belong that were uploaded before it had an id. */
export async function bind_uploaded_urls(business_id: string, url_list: readonly string[]) {
  const url = `${get_api_origin('host_community')}/orlin/qiniu/upload/business/bind`;
  return (await post_quietly(url, { business_id, url_list }))?.status === 200;
}
