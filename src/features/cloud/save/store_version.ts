import { isAxiosError } from 'axios';
import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { hide_request_errors } from '#app/http/http_client.ts';
import { report_work_save, report_work_save_as, set_report_work_id } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { push_url_state } from '#app/utils/navigation.ts';
import { CollRole } from '#coll';
import {
  add_project_url,
  get_project_info,
  new_project_info,
  set_project_id,
  set_project_info,
} from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import type { SavedWork, SaveRequest } from '#document/save_request.ts';
import { is_project_loading } from '#files/load/running_loads.ts';
import { is_unchanged_since, set_saved_mark } from '#files/save/saved_mark.ts';
import { save_work } from '../cloud_work_api.ts';
import { cloud_save_hooks } from './cloud_save_hooks.ts';
import { bind_pending_resources } from './cloud_save_steps.ts';
import { SaveFailure, WORK_DELETED } from './save_failures.ts';
import { type Snapshot, take_over_name } from './snapshot.ts';

/** Another project may be opened at any wait, and must get neither this one's id nor its content. */
export function check_still_open(project: AbortSignal) {
  if (project.aborted || is_project_loading()) throw new SaveFailure('USER_CANCEL');
}

/** The user has the work open in another window, or on another computer, which has saved it since, or shared it. */
function tell_of_other_window({ replaced_url = '', is_shared }: Awaited<ReturnType<typeof save_work>>) {
  const { urls, is_coll_work } = get_project_info();
  if (is_coll_work || (!is_shared && (!replaced_url || urls.includes(replaced_url)))) return;
  const content = `save_snackbar/${is_shared ? 'shared' : 'saved'}_elsewhere`;
  app_store.dispatch(show_toast({ content, type: 'notice', timeout: 10_000 }));
}

/** An uploaded document on its way into the work's history. */
type Version = {
  request: SaveRequest;
  project: AbortSignal;
  snapshot: Snapshot;
  uploaded: { preview_url: string; tpx_url: string };
};

/** What was sent, and may be stored, though no answer has come: versions of the open work, and copies of it. */
const unanswered: { version: Version[]; copy: Version[] } = { version: [], copy: [] };
const kind_of = ({ is_save_as }: SaveRequest) => (is_save_as ? 'copy' : 'version');

const status_of = (error: unknown) => (isAxiosError(error) && error.response?.status) || 0;

/** Only a refusal says that a request has changed nothing: whoever fails, or asks for a sign-in, may have stored it before. */
const is_refusal = (error: unknown) => status_of(error) >= 400 && status_of(error) < 500 && status_of(error) !== 401;

/** Sent again, a version makes neither a second work nor a second version, and gets the same answer. */
async function send(version: Version) {
  const { request, project, snapshot, uploaded } = version;
  const kind = kind_of(request);
  const earlier = unanswered[kind].filter((one) => one.project === project && one !== version);
  const earlier_urls = earlier.map((one) => one.uploaded.tpx_url);
  unanswered[kind] = [...earlier, version];
  try {
    const { project_name } = snapshot.tpx;
    const answer = await save_work(project_name, uploaded.tpx_url, uploaded.preview_url, request, earlier_urls);
    unanswered[kind] = [];
    return answer;
  } catch (error) {
    if (is_refusal(error)) unanswered[kind] = earlier;
    throw error;
  }
}

const open_work_id = () => app_store.get_state().project_state.work_id;

/** The open work has been deleted while the user saves it: what they save becomes a new one. */
export function keep_deleted_work() {
  for (const { deleted } of cloud_save_hooks.entries.values()) deleted?.();
  set_project_info(new_project_info({ project_name: get_project_info().project_name }));
  // Until then nothing of it is saved.
  set_saved_mark(undefined);
  app_store.dispatch(show_toast({ content: 'save_snackbar/work_deleted', type: 'notice', timeout: 10_000 }));
}

/** Gives nothing when the open work has been deleted, perhaps after it had got this version. */
async function send_to_open_work(version: Version) {
  const { request, project } = version;
  const work_id = open_work_id();
  const check_wanted = () => {
    check_still_open(project);
    // What nobody has asked for makes no new work.
    if (request.is_timed_task && !open_work_id()) throw new SaveFailure('USER_CANCEL');
  };
  check_wanted();
  try {
    const answer = await send(version);
    check_wanted();
    return request.is_save_as || open_work_id() === work_id ? answer : undefined;
  } catch (error) {
    const is_deleted = isAxiosError(error) && error.response?.data?.error_code === WORK_DELETED;
    if (!is_deleted || !work_id || get_project_info().role !== CollRole.Author) throw error;
    check_wanted();
    // The service tells whoever has it open.
    if (request.is_timed_task) throw new SaveFailure('USER_CANCEL');
    if (open_work_id()) keep_deleted_work();
    return undefined;
  }
}

/** There is no way back: the service may have the version before it answers. */
export async function store(version: Version): Promise<SavedWork> {
  const { request, project, snapshot, uploaded } = version;
  const answer = await send_to_open_work(version);
  if (!answer) return store(version);
  const { work_id } = answer;
  // At once: whatever fails from here on, a retry makes no second work.
  set_project_id(work_id);
  const saved_mark = take_over_name(snapshot);
  if (request.is_save_as) {
    // Saving the copy would write over the original's file.
    get_fs_helper()?.clear_path();
    // The original's published name is not the copy's.
    app_store.dispatch(action_set_project_state({ published_status: 0, release_work_name: '' }));
  }
  tell_of_other_window(answer);
  add_project_url(uploaded.tpx_url);
  set_report_work_id(work_id);
  push_url_state(`#${work_id}`);
  for (const { saved } of cloud_save_hooks.entries.values()) await saved?.(work_id);
  check_still_open(project);
  app_store.dispatch(action_set_project_state({ timestamp: Date.now(), preview: uploaded.preview_url }));
  set_saved_mark(saved_mark);
  if (request.is_save_as) report_work_save_as();
  else report_work_save(request.is_timed_task ? 'auto' : 'manual');
  await bind_pending_resources(work_id);
  return { work_id, ...uploaded, work_name: snapshot.tpx.project_name };
}

/**
 * Ends the save that got no answer, before another begins: else there could be a second work, or the lost request could
 * arrive late and put the old version on top. Gives the work if that is all there is to save.
 */
export async function end_unanswered(request: SaveRequest, project: AbortSignal) {
  const version = unanswered[kind_of(request)].findLast((one) => one.project === project);
  if (!version) return undefined;
  const is_newest = is_unchanged_since(version.snapshot.mark);
  // What the clock has sent is wanted now that the user saves.
  version.request = { ...version.request, is_timed_task: request.is_timed_task };
  try {
    const work = await store(version);
    return is_newest ? work : undefined;
  } catch (error) {
    // A server that fails over this version may take the next, which names this one.
    if (!is_refusal(error) && status_of(error) < 500) throw error;
    hide_request_errors();
    return undefined;
  }
}
