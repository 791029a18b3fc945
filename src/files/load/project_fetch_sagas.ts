import { isAxiosError } from 'axios';
import { all, call, put, takeLatest } from 'typed-redux-saga';
import { WORK_TYPE } from '#app/config/application.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { action_show_loader } from '#app/store/loader_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { WorkSourceLabel } from '#document/project_document.ts';
import { new_project_info } from '#document/project_info.ts';
import { is_tpx } from './check_tpx.ts';
import { FetchErrorCode, LoadError } from './load_error.ts';
import { end_failed_load } from './load_failure.ts';
import {
  action_fetch_tpx_by_code,
  action_fetch_tpx_by_url,
  action_fetch_tpx_urls_by_id,
  action_fetch_tpxps_by_urls,
  action_open_coll_work,
} from './project_fetch_actions.ts';
import { action_load_tpx_json, action_load_tpxp_jsons } from './project_load_actions.ts';
import {
  decode_share_code,
  fetch_project_json,
  fetch_sample_project_url,
  fetch_work_info,
} from './project_load_api.ts';
import { get_requested_origin, type ProjectOrigin } from './project_origin.ts';
import { unless_cancelled } from './unless_cancelled.ts';

const show_loader = () => action_show_loader({ is_show: true, type: 'loading_project' });

/** How the server refuses a work. */
const refusals: Record<string, FetchErrorCode | undefined> = {
  '40204003': FetchErrorCode.API_FETCH_URLS_BY_ID_PERMISSION_ERROR,
  '40204002': FetchErrorCode.API_FETCH_URLS_BY_WORK_NO_EXIST,
  '40204007': FetchErrorCode.API_FETCH_URLS_BY_WORK_DELETE,
  '40200003': FetchErrorCode.API_FETCH_URLS_BY_OPERATION_ERROR,
};

function work_error(error: unknown) {
  const refusal = isAxiosError(error) && refusals[String(error.response?.data?.error_code)];
  return new LoadError(refusal || FetchErrorCode.API_FETCH_URLS_BY_ID_OTHER_ERROR, error);
}

function* fetch_by_id({ payload: { id, open_as } }: ReturnType<typeof action_fetch_tpx_urls_by_id>) {
  yield* put(show_loader());
  try {
    const work = yield* unless_cancelled(() => fetch_work_info(id));
    if (!work) return;
    const { ide_type, origin } = work;
    const { info } = origin;
    if (ide_type !== WORK_TYPE) {
      yield* put(show_toast({ content: `open_project_notice/${ide_type}_project_create_new_${WORK_TYPE}` }));
    }
    if (info.is_coll_work) {
      yield* put(action_open_coll_work({ id, origin }));
    } else {
      if (!info.project_url) throw new Error('The work has no document.');
      yield* put(action_fetch_tpx_by_url({ url: info.project_url, origin: { ...origin, open_as } }));
    }
  } catch (error) {
    yield* end_failed_load(work_error(error));
  }
}

async function find_shared_project(code: string, pid: string): Promise<{ url?: string; origin?: ProjectOrigin }> {
  const { api, sample_project } = get_client_config();
  if (pid === api.pid) return { url: await decode_share_code(code) };
  if (pid !== sample_project.pid) throw new Error('Invalid pid');
  const work_source = { work_source_label: WorkSourceLabel.SAMPLE };
  return { url: await fetch_sample_project_url(code), origin: { sample_id: code, work_source } };
}

function* fetch_by_code({ payload: { code, pid } }: ReturnType<typeof action_fetch_tpx_by_code>) {
  yield* put(show_loader());
  try {
    const found = yield* unless_cancelled(() => find_shared_project(code, pid));
    if (!found) return;
    const { url, origin } = found;
    if (!url) throw new Error('The code stands for no project.');
    yield* put(action_fetch_tpx_by_url({ url, origin }));
  } catch (error) {
    yield* end_failed_load(new LoadError(FetchErrorCode.API_FETCH_URL_BY_CODE, error));
  }
}

function* fetch_by_url({ payload }: ReturnType<typeof action_fetch_tpx_by_url>) {
  const { url } = payload;
  const origin = get_requested_origin(payload);
  yield* put(show_loader());
  try {
    const tpx_json = yield* unless_cancelled(() => fetch_project_json(url));
    if (tpx_json === undefined) return;
    if (!is_tpx(tpx_json) || !tpx_json.version) throw new Error(`There is no project at ${url}.`);
    const info = new_project_info({ ...origin.info, project_url: url });
    yield* put(action_load_tpx_json({ tpx_json, origin: { ...origin, info } }));
  } catch (error) {
    yield* end_failed_load(error, origin);
  }
}

async function fetch_package({ url, name }: { url: string; name: string }) {
  const tpxp = (await fetch_project_json(url)) as { theatre?: { entity?: { name: string } } };
  if (tpxp.theatre?.entity) tpxp.theatre.entity.name = name;
  return tpxp;
}

/** One that cannot be fetched does not keep the others from the project. */
function* fetch_packages({ payload: { urls } }: ReturnType<typeof action_fetch_tpxps_by_urls>) {
  const results = yield* call(() => Promise.allSettled(urls.map(fetch_package)));
  const tpxp_jsons = results.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []));
  const failed = results.find((result) => result.status === 'rejected');
  if (failed) {
    report_runtime_log(FetchErrorCode.CDN_FETCH_TPX_BY_URL_ERROR, failed.reason);
    yield* put(show_toast({ content: 'open_project_error/bad_network_notice', type: 'error' }));
  }
  if (tpxp_jsons.length > 0) yield* put(action_load_tpxp_jsons({ tpxp_jsons }));
}

/** Fetches projects and packages from the maker's servers, and hands them to those who open them. */
export function* project_fetch_sagas() {
  yield* all([
    takeLatest(action_fetch_tpx_urls_by_id.match, fetch_by_id),
    takeLatest(action_fetch_tpx_by_code.match, fetch_by_code),
    takeLatest(action_fetch_tpx_by_url.match, fetch_by_url),
    takeLatest(action_fetch_tpxps_by_urls.match, fetch_packages),
  ]);
}
