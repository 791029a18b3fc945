import axios, { isAxiosError } from 'axios';
import { get_client_config } from '#app/config/client_config.ts';
import { CV_TYPE_DICT, type CVType } from '#cloud_data';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';

export const REQUEST_TIMEOUT = 20_000;

/** Shows no notice: each caller has its own. */
async function post<T>(path: string, body: object) {
  const url = `${get_client_config().cloud_storage_api}/tavlon/cv/tv4/${path}`;
  return (await axios.post<T>(url, body, { withCredentials: true, timeout: REQUEST_TIMEOUT })).data;
}

export const error_code_of = (error: unknown) =>
  isAxiosError<{ error_code?: string }>(error) ? error.response?.data?.error_code : undefined;

/** Gives the service's id of the new variable. */
export async function create_cv(name: string, work_id: string, type: CVType) {
  const { cvid } = await post<{ cvid?: string }>('variables', { work_id, name, type: CV_TYPE_DICT[type] });
  if (!cvid) throw new Error('The service gave no cvid.');
  return cvid;
}

export const delete_cv = (cvid: string, work_id: string) => post('variables/delete', { work_id, cvid });

/** Makes the service's variables of the work those of the open project. */
export const synchronize_cv = (work_id: string) =>
  post(
    `sync/${work_id}`,
    Object.values(cloud_variable_records()).map(({ cvid, type, name }) => ({ cvid, type: CV_TYPE_DICT[type], name })),
  );
