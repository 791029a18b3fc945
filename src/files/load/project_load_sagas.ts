import { all, call, put, takeEvery, takeLatest } from 'typed-redux-saga';
import { report_click } from '#app/reports/analytics.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { FetchErrorCode } from './load_error.ts';
import { action_set_cancel_resource_state } from './load_progress_state.ts';
import { cancel_load, open_project } from './open_project.ts';
import {
  action_fetch_tpx_by_code,
  action_fetch_tpx_by_url,
  action_fetch_tpx_urls_by_id,
  action_fetch_tpxps_by_urls,
} from './project_fetch_actions.ts';
import {
  action_load_tpx,
  action_load_tpx_by_file,
  action_load_tpx_by_path,
  action_load_tpx_json,
  action_load_tpxp_jsons,
} from './project_load_actions.ts';
import { fetch_project_json } from './project_load_api.ts';
import type { ProjectSource } from './project_source.ts';

const open = ({ payload }: { payload: ProjectSource }) => void open_project(payload);

async function load_checked({ payload: { tpx_json, is_from_scratch } }: ReturnType<typeof action_load_tpx>) {
  if ((await open_project({ tpx_json })) && is_from_scratch) report_click('Scratch文件-导入成功');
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

/** The way to projects and packages for those who know only the store. */
export function* project_load_sagas() {
  yield* all([
    takeEvery(action_fetch_tpx_urls_by_id.match, open),
    takeEvery(action_fetch_tpx_by_code.match, open),
    takeEvery(action_fetch_tpx_by_url.match, open),
    takeEvery(action_load_tpx_json.match, open),
    takeEvery(action_load_tpx_by_file.match, open),
    takeEvery(action_load_tpx_by_path.match, open),
    takeEvery(action_load_tpx.match, load_checked),
    takeEvery(action_set_cancel_resource_state.match, cancel_load),
    takeLatest(action_fetch_tpxps_by_urls.match, fetch_packages),
  ]);
}
