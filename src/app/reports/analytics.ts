import { v4 as new_id } from 'uuid';
import { APPLICATION_VERSION } from '#app/config/application.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_iframe_platform, is_in_iframe } from '#app/url/url_params.ts';
import { AnalyticsTracker } from './analytics_tracker.ts';

/** What users do, and what goes wrong while the program runs, go to the collecting service as two products. */
const ui_tracker = new AnalyticsTracker();
const runtime_log_tracker = new AnalyticsTracker();

let user_id = '0';
let work_id = '';
let session_id = '';

function report_environment() {
  const { platform } = get_client_config();
  if (is_in_iframe()) return get_iframe_platform() ?? platform;
  return is_desktop_app() ? app_store.get_state().common_state.ui_cfg?.mode : platform;
}

export function init_analytics(product_code = 'tavlon') {
  const { velmora_data, domain, ip_lookup } = get_client_config();
  const { url, route } = velmora_data;
  const settings = { cookie_domain: domain, ip_lookup, time_server_url: location.origin };
  ui_tracker.init({ ...settings, product_code, url: `${url}/${route.tavlon}` });
  runtime_log_tracker.init({ ...settings, product_code: 'sysinfo', url: `${url}/${route.sysinfo}` });
  for (const tracker of [ui_tracker, runtime_log_tracker]) tracker.ext({ env: report_environment() });
}

/** Lets the next `init_analytics` restart the runtime log with its new environment. */
export const destroy_runtime_log_tracker = () => runtime_log_tracker.destory();

export const set_report_user_id = (id: string | number | undefined) => {
  user_id = String(id || '0');
};
export const set_report_work_id = (id: string | number | undefined) => {
  work_id = String(id ?? '');
};

/** Where a visit came from: the host of a URL, else what the page's own URL says. */
export function get_visit_source(url?: string) {
  if (url) return url.replace(/^https?:\/\//, '').split('/')[0] ?? '';
  return new URLSearchParams(location.search).get('from') ?? (is_desktop_app() ? 'desktop_tavlon4' : '');
}

export const desktop_version_tag = () => `desktop-${APPLICATION_VERSION}`;

export function report_runtime_log_event(
  type: string,
  level: string,
  message: unknown,
  stack?: string,
  optional_msg?: object,
) {
  const segmentation = { level, type, message, stack, optional_msg };
  runtime_log_tracker.add_event({ key: 'tavlon_runtime_log', segmentation });
}

const MAX_UPLOADS_PER_EVENT = 100;

/** Takes the entries out of the list. */
export function report_cdn_uploads(entries: unknown[]) {
  while (entries.length) {
    const data = entries.splice(0, MAX_UPLOADS_PER_EVENT);
    runtime_log_tracker.add_event({ key: 'cdn_upload', segmentation: { data } });
  }
}

const report = (key: string, segmentation: object) => ui_tracker.add_event({ key, segmentation: { ...segmentation } });
const report_of_user = (key: string, fields: object) => report(key, { user_id, ...fields });

export const report_click = (button: string) => report_of_user('tavlon_click', { button, new_user: '' });
export const report_start = (fields: { user_id: string; is_login: 0 | 1; channel: string; version: string }) =>
  report('start', fields);
const report_typed_event = (key: string, type: string, type_detail: string) =>
  report_of_user(key, { type, type_detail });

type ElementFields = {
  first_label?: string;
  second_label?: string;
  exposed_location?: string;
  exposed_page?: string;
  element_id?: string | number;
  element_type?: string;
};
export const report_element_event = (key: string, fields: ElementFields) => report_of_user(key, fields);

type SampleFields = { exposed_location: string; exposed_page: string; sample_product_list: unknown };
export const report_sample_exposure = (key: string, fields: SampleFields) => report_of_user(key, fields);

export const report_material_button_click = (button: string, scene?: string) =>
  report_of_user('material_button_click', { page: location.pathname, type: 'TAVLON', scene, button });
export const report_material_up = (material_type: string) => report_of_user('material_up', { material_type });
export const report_material_preview = (material_id: string | number, material_page: string) =>
  report_of_user('material_preview', { type: 'Tavlon采集弹窗-采下来', material_id, material_page });
export function report_material_add(choice_num: number, add_num: number) {
  if (choice_num) report_of_user('material_add', { choice_num, add_num });
}
export const report_material_exposure = (material_page: string, material_id: unknown) =>
  report_of_user('material_exposure', { material_page, material_id });
export const start_material_window_timer = () => ui_tracker.start_event('material_window_pop');
export const end_material_window_timer = (page_id: string) =>
  ui_tracker.end_event({ key: 'material_window_pop', segmentation: { user_id, page_id } });

const material_pages = { category_page: '分类页', search_result_page: '搜索结果页' };
export const report_default_material_chosen = (page: keyof typeof material_pages, material_id: unknown) =>
  report_of_user('default_material_chosen', { type: 'TAVLON', material_page: material_pages[page], material_id });

const material_kinds = { default: '默认素材', mall: '素材商城' };
export const report_material_search = (
  kind: keyof typeof material_kinds,
  num_of_result: number,
  num_of_choice: number,
) => report_of_user('material_search', { type: `tavlon${material_kinds[kind]}`, num_of_result, num_of_choice });

export const report_bag_access = (access_info: string) => report_of_user('bag_access_info', { access_info });
export const report_bag_operation = (type: string, detail: string) =>
  report_typed_event('bag_group_opera', type, detail);
export const start_bag_timer = () => ui_tracker.start_event('bag_pop');
const end_bag_timer = (page_id: string) => ui_tracker.end_event({ key: 'bag_pop', segmentation: { user_id, page_id } });
export const end_bag_timer_zentrova = () => end_bag_timer('档转坊');
export const end_bag_timer_rename_dialog = () => end_bag_timer('变量重命处理弹窗');

export const report_lab_blocks_added = (block_types: string[]) =>
  report_of_user('add_block_type_from_lab', { block_types });

/** What happens to one work between its opening and the next one's. */
const report_work = (event_type: string, fields: object = {}) =>
  report('work_create', { session_id, user_id, work_id, event_type, ...fields });

export function report_work_open() {
  session_id = new_id();
  report_work('work_open');
}
export function report_work_save_as() {
  const last_session = session_id;
  session_id = new_id();
  report_work('work_save_as', { last_session });
}
export const report_work_blur = () => report_work('work_blur');
export const report_work_focus = () => report_work('work_focus');
export const report_work_save = (save_type: 'auto' | 'manual') => report_work('work_save', { save_type });
export const report_painter_action = (action: string, is_save?: boolean) =>
  report_work(`painter_${action}`, { is_save });
export const report_library_action = (action: string, add_num?: number) =>
  report_work(`library_${action}`, { add_num });

export const report_block_search = (keyword: string) => report_of_user('block_search', { block_keyword: keyword });
export const report_global_search = (keyword: string) => report_of_user('global_search', { block_keyword: keyword });
export const report_tutorial_video_time = (max_watch_time: number) => report('toturial_video_time', { max_watch_time });
