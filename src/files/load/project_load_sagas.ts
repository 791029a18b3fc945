import { report_click } from '#app/reports/analytics.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { on_action } from '#app/store/on_action.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { note_addition } from '#document/additions.ts';
import { open_project_signal } from '#document/project_info.ts';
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
  action_load_tpx_json,
  action_load_tpxp_jsons,
} from './project_load_actions.ts';
import { fetch_project_json } from './project_load_api.ts';

type PackageUrl = { url: string; name: string };

async function fetch_package({ url, name }: PackageUrl) {
  const tpxp = (await fetch_project_json(url)) as { theatre?: { entity?: { name: string } } };
  if (tpxp.theatre?.entity) tpxp.theatre.entity.name = name;
  return tpxp;
}

/** For the project that is open now. One that cannot be fetched does not keep the others from it. */
async function fetch_packages(urls: PackageUrl[]) {
  const signal = open_project_signal();
  const results = await Promise.allSettled(urls.map(fetch_package));
  if (signal.aborted) return;
  const tpxp_jsons = results.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []));
  const failed = results.find((result) => result.status === 'rejected');
  if (failed) {
    report_runtime_log(FetchErrorCode.CDN_FETCH_TPX_BY_URL_ERROR, failed.reason);
    app_store.dispatch(show_toast({ content: 'open_project_error/bad_network_notice', type: 'error' }));
  }
  if (tpxp_jsons.length > 0) app_store.dispatch(action_load_tpxp_jsons({ tpxp_jsons }));
}

/** The way to projects and packages for those who know only the store. */
export function project_load_sagas() {
  on_action(action_fetch_tpx_urls_by_id, open_project);
  on_action(action_fetch_tpx_by_code, open_project);
  on_action(action_fetch_tpx_by_url, open_project);
  on_action(action_load_tpx_json, open_project);
  on_action(action_load_tpx_by_file, open_project);
  on_action(action_load_tpx, async ({ tpx_json, is_from_scratch }) => {
    if ((await open_project({ tpx_json })) && is_from_scratch) report_click('Scratch文件-导入成功');
  });
  on_action(action_set_cancel_resource_state, cancel_load);
  on_action(action_fetch_tpxps_by_urls, ({ urls }) => note_addition(fetch_packages(urls)));
}
