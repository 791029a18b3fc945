import { isAxiosError } from 'axios';
import { is_signed_out, with_user } from '#app/ask_to_sign_in.ts';
import { WORK_TYPE } from '#app/config/application.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { get_file_path, get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { LoadErrorCode } from '#document/load_error_code.ts';
import { WorkSourceLabel } from '#document/project_document.ts';
import { new_project_info } from '#document/project_info.ts';
import { get_requested_origin, type ProjectOrigin, type RequestedOrigin } from '#document/project_origin.ts';
import { is_tpx } from './check_tpx.ts';
import { FetchErrorCode, LoadError } from './load_error.ts';
import { is_of_earlier_editor } from './prepare_tpx.ts';
import {
  decode_share_code,
  fetch_project_json,
  fetch_sample_project_url,
  fetch_work_info,
} from './project_load_api.ts';

export type ProjectSource =
  /** A work of the cloud. */
  | { id: string; open_as?: ProjectOrigin['open_as'] }
  /** What a share code stands for; `pid` names the application that gave it. */
  | { code: string; pid: string }
  | (RequestedOrigin & { url: string })
  /** A document. It has not been checked yet, so it may be anything. */
  | (RequestedOrigin & { tpx_json: unknown })
  /** A document that is made first, unless the signal aborts. Whoever makes it tells of a failure. */
  | { make: (signal: AbortSignal) => Promise<unknown> }
  /** A file that the user has chosen or dropped. */
  | { file: File; is_drag?: boolean }
  /** A file of this computer: in the desktop application only. */
  | { path: string };

/** How the server refuses a work. */
const refusals: Record<string, FetchErrorCode | undefined> = {
  '40204003': FetchErrorCode.API_FETCH_URLS_BY_ID_PERMISSION_ERROR,
  '40204002': FetchErrorCode.API_FETCH_URLS_BY_WORK_NO_EXIST,
  '40204007': FetchErrorCode.API_FETCH_URLS_BY_WORK_DELETE,
  '40200003': FetchErrorCode.API_FETCH_URLS_BY_OPERATION_ERROR,
};

export async function find_work({ id, open_as }: Extract<ProjectSource, { id: string }>): Promise<ProjectOrigin> {
  try {
    const fetch_info = () => fetch_work_info(id);
    // Some links also open for somebody who is not signed in.
    const { ide_type, origin } = await fetch_info().catch((error) => {
      if (is_signed_out(error)) return with_user(fetch_info);
      throw error;
    });
    if (!origin.info.is_coll_work && !origin.info.project_url) throw new Error('The work has no document.');
    if (ide_type !== WORK_TYPE)
      app_store.dispatch(show_toast({ content: `open_project_notice/${ide_type}_project_create_new_${WORK_TYPE}` }));
    return { ...origin, open_as };
  } catch (error) {
    const refusal = isAxiosError(error) && refusals[String(error.response?.data?.error_code)];
    throw new LoadError(refusal || FetchErrorCode.API_FETCH_URLS_BY_ID_OTHER_ERROR, error);
  }
}

async function find_shared_project(code: string, pid: string): Promise<{ url?: string; origin?: ProjectOrigin }> {
  const { api, sample_project } = get_client_config();
  if (pid === api.pid) return { url: await decode_share_code(code) };
  if (pid !== sample_project.pid) throw new Error('Invalid pid');
  const work_source = { work_source_label: WorkSourceLabel.SAMPLE };
  return { url: await fetch_sample_project_url(code), origin: { sample_id: code, work_source } };
}

export async function find_by_code({ code, pid }: Extract<ProjectSource, { code: string }>) {
  try {
    const { url, origin } = await find_shared_project(code, pid);
    if (!url) throw new Error('The code stands for no project.');
    return { url, origin };
  } catch (error) {
    const is_lost_line = isAxiosError(error) && !error.response;
    const code = is_lost_line ? 'API_FETCH_URLS_BY_ID_OTHER_ERROR' : 'API_FETCH_URL_BY_CODE';
    throw new LoadError(FetchErrorCode[code], error);
  }
}

async function read_file(read: () => string | Promise<string>, code: LoadErrorCode): Promise<unknown> {
  const text = await Promise.resolve()
    .then(read)
    .catch((error) => {
      throw new LoadError(LoadErrorCode.READ_FILE_FAILED, error);
    });
  if (!text.trim()) throw new LoadError(LoadErrorCode.EMPTY_FILE);
  try {
    const tpx_json: unknown = JSON.parse(text);
    if (is_tpx(tpx_json) && is_of_earlier_editor(tpx_json.version)) report_click('tpx兼容-本地打开tpx');
    return tpx_json;
  } catch (error) {
    throw new LoadError(code, error);
  }
}

/** Where the project comes from, as far as that is known before its document is there. */
export function origin_of(source: ProjectSource): ProjectOrigin {
  if ('url' in source) {
    const origin = get_requested_origin(source);
    return { ...origin, info: new_project_info({ ...origin.info, project_url: source.url }) };
  }
  if ('tpx_json' in source) return get_requested_origin(source);
  if ('path' in source) return { file_path: source.path };
  return 'file' in source ? { file_path: get_file_path(source.file) } : {};
}

/** Through the desktop window, which then notices when somebody else writes a file that a save would write over. */
function read_chosen(file: File) {
  const path = get_file_path(file);
  return path && /\.tpx4$/i.test(path) ? (get_fs_helper()?.read_file(path) ?? '') : file.text();
}

/** Gives the document, which may be anything. */
export async function read_document(
  source: Exclude<ProjectSource, { id: string } | { code: string }>,
  signal: AbortSignal,
) {
  if ('tpx_json' in source) return source.tpx_json;
  if ('make' in source) return source.make(signal);
  if ('path' in source)
    return read_file(() => get_fs_helper()?.read_file(source.path) ?? '', LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR);
  if ('file' in source) {
    const code = source.is_drag ? LoadErrorCode.DRAG_TPX_ERROR : LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR;
    return read_file(() => read_chosen(source.file), code);
  }
  const tpx_json = await fetch_project_json(source.url);
  if (!is_tpx(tpx_json) || !tpx_json.version) throw new Error(`There is no project at ${source.url}.`);
  return tpx_json;
}
