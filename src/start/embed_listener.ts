import { get_client_config } from '#app/config/client_config.ts';
import { apply_ui_config } from '#app/config/load_ui_config.ts';
import { answer_embedding_page, keep_load_info } from '#app/embed/embed_api.ts';
import { is_trusted_origin } from '#app/embed/trusted_origin.ts';
import { app_store } from '#app/store/app_store.ts';
import type { PartialUiConfig } from '#app/store/common_state.ts';
import { is_in_iframe } from '#app/url/url_params.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { action_fetch_tpx_by_url, action_fetch_tpx_urls_by_id } from '#files/load/project_fetch_actions.ts';
import { action_load_tpx_json } from '#files/load/project_load_actions.ts';

type LoadRequest = { tpx_url?: string; work_id?: string | number; info?: unknown };

/** What keeps the editor from a load or a save just now. */
function busy_with() {
  const { save_state, loader_state } = app_store.get_state();
  if (save_state.is_saving) return 'Tavlon is saving.';
  return loader_state.is_show ? 'Tavlon is loading project.' : undefined;
}

function load(request: LoadRequest = {}) {
  const { tpx_url, work_id, info } = request;
  const error_msg = busy_with();
  if (error_msg) return answer_embedding_page('load', { status: 'error', error_msg }, info);
  if (!tpx_url && !work_id) {
    console.error('No tpx info in msg');
    answer_embedding_page('load', { status: 'error', error_msg: 'No tpx_url or work_id.' }, info);
  }
  keep_load_info(info);
  if (work_id) app_store.dispatch(action_fetch_tpx_urls_by_id({ id: String(work_id) }));
  else if (tpx_url) app_store.dispatch(action_fetch_tpx_by_url({ url: tpx_url }));
  else app_store.dispatch(action_load_tpx_json({ tpx_json: get_blank_project_tpx() }));
}

async function save({ info }: { info?: unknown } = {}) {
  const error_msg = busy_with();
  if (error_msg) return answer_embedding_page('save', { status: 'error', error_msg }, info);
  const work = await save_to_cloud();
  const { work_id, tpx_url } = work ?? {};
  answer_embedding_page('save', work ? { status: 'success', work_id, tpx_url } : { status: 'error' }, info);
}

const requests = {
  tavlon_set_ui: {
    log: '收到UI配置，更新中...',
    answer: (switches: PartialUiConfig = {}) => apply_ui_config(switches),
  },
  tavlon_load_tpx: { log: '收到加载作品信息，加载中...', answer: load },
  tavlon_save: { log: '收到保存作品信息，保存中...', answer: save },
};

/** Lets the page around the editor set its features, and load and save works. */
export function init_embed_listener() {
  if (!is_in_iframe()) return;
  window.addEventListener('message', ({ data, origin }) => {
    const type = data?.type as keyof typeof requests;
    if (!Object.hasOwn(requests, type) || !is_trusted_origin(origin)) return;
    const { env } = get_client_config();
    if (env === 'development' || env.includes('test')) console.log(`[Tavlon] - ${requests[type].log}`);
    requests[type].answer(data.content ?? undefined);
  });
}
