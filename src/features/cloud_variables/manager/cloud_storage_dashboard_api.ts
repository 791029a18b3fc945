/*
 * Wraps the requests of the cloud storage dashboard in typed functions. They all go through `ask`,
 * which builds the address, sends the user's credentials, reports a failure under its own code and
 * passes it on. Callers therefore have to handle a rejection themselves.
 */
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { REQUEST_TIMEOUT } from '../cloud_variable_api.ts';
import type { CloudProjectEntry, DashboardSummary, DashboardWorkInfo } from './cloud_manager_state.ts';

/** Rejects on every failure, which is reported under `code`. */
async function ask<T>(code: string, path: string, method = 'GET') {
  // Reads the configuration at each request, not when the module loads.
  const url = `${get_client_config().cloud_storage_api}/tavlon/cv/dashboard/${path}`;
  try {
    // `await` is needed here: a promise returned without it would reject outside this `try`, and
    // nothing would be reported.
    return await http_request<T>({ url, method, withCredentials: true, timeout: REQUEST_TIMEOUT });
  } catch (error) {
    report_runtime_log(code, error, 'ERROR');
    // Thrown again so that the caller can stop its later steps or, when paging, ask for the same
    // page again.
    throw error;
  }
}

export const get_dashboard_works = (page: number, limit: number) =>
  ask<CloudProjectEntry[]>('REQUEST_PROJECTS_ERROR', `works?page=${page}&limit=${limit}`);

export const get_dashboard_work_info = (work_id: string) =>
  ask<DashboardWorkInfo>('REQUEST_PROJECT_INFO_ERROR', `works/${work_id}`);

export const delete_work_private_variables = (work_id: string) =>
  ask('DELETE_PRIVATE_VARIABLES_ERROR', `works/${work_id}/private-variables`, 'DELETE');

export const get_dashboard_summary = () => ask<DashboardSummary>('REQUEST_DASHBOARD_SUMMARY_ERROR', 'summary');

/**
 * Serves both the user's own refresh, which takes over every field that comes, and the step after
 * a deletion, which takes `n_used` alone.
 */
export const get_capacity_correction = () => ask<DashboardSummary>('SET_SUMMARY_INFO_ERROR', 'capacity/correction');

export const expand_capacity = () =>
  ask<{ total_capacity: number }>('EXPAND_CLOUD_TOTAL_CAPACITY', 'capacity/expand', 'POST');
