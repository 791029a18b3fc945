import { SignedOut, with_user } from '#app/ask_to_sign_in.ts';
import { app_events } from '#app/events/app_events.ts';
import { report_work_save, report_work_save_as, set_report_work_id } from '#app/reports/analytics.ts';
import { capture_exception } from '#app/reports/error_tracker.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { push_url_state } from '#app/utils/navigation.ts';
import { sleep } from '#app/utils/sleep.ts';
import { describe_upload_error } from '#assets/resources/upload_reports.ts';
import { CollRole } from '#coll';
import { generate_tpx } from '#document/builders/generate_tpx.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { add_project_url, get_project_info, open_project_signal, set_project_id } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import type { SavedWork, SaveRequest } from '#document/save_request.ts';
import { is_project_loading } from '#files/load/running_loads.ts';
import { bring_timer_in_line } from '#files/save/export_save.ts';
import * as actions from '#files/save/save_actions.ts';
import { get_save_hash, has_unsaved_changes, set_saved_hash } from '#files/save/saved_mark.ts';
import { init_timed_save } from '#files/save/timed_auto_save.ts';
import { check_cloud_variable_limit, check_work_name, save_work } from '../cloud_work_api.ts';
import { HistoryMessageType, is_history_preview, post_history_message } from '../history/history_page_bridge.ts';
import { cloud_save_hooks } from './cloud_save_hooks.ts';
import * as steps from './cloud_save_steps.ts';
import { forget_lost_uploads } from './lost_uploads.ts';
import { SaveFailure, tell_save_failure, tell_save_success } from './save_failures.ts';
import { upload_cover } from './work_cover.ts';

const PROGRESS_DIALOG_DELAY = 6000;
/** The save button goes on turning for this long, so that a quick save is seen. */
const AFTERGLOW = 1000;

/** The project as it is at this moment. What the user changes afterwards stays unsaved. */
function take_snapshot(is_save_as?: boolean) {
  bring_timer_in_line();
  const tpx = generate_tpx(is_save_as);
  project_doc_ops.toolbox.set_hidden_toolbox(tpx.hidden_toolbox.toolbox, tpx.hidden_toolbox.blocks);
  const { work_name: typed_name } = app_store.get_state().project_state;
  return { tpx, typed_name, hash: get_save_hash(), resources: steps.collect_save_resources(tpx) };
}
type Snapshot = ReturnType<typeof take_snapshot>;

/** Progress counts one unit for each resource, one for the cover and two for the document. */
async function upload({ tpx, resources }: Snapshot, signal: AbortSignal) {
  const add_unit = () => app_store.dispatch(actions.action_add_save_resource_state());
  app_store.dispatch(
    actions.action_set_save_resource_state({ save_resource: resources.length + 3, saved_resource: 0 }),
  );
  await steps.upload_ai_lab_data(tpx, signal);
  await steps.upload_save_resources(tpx, resources, { signal, on_progress: add_unit });
  const preview_url = await upload_cover(signal);
  add_unit();
  const tpx_url = await steps.upload_document(tpx, 'tpx4', signal);
  add_unit();
  add_unit();
  return { preview_url, tpx_url };
}

function mark_as_saved({ tpx, hash, typed_name }: Snapshot, preview = '') {
  const is_unchanged = get_save_hash() === hash;
  const { work_name } = app_store.get_state().project_state;
  const name = work_name === typed_name ? tpx.project_name : work_name;
  app_store.dispatch(action_set_project_state({ work_name: name, timestamp: Date.now(), preview }));
  // The name counts in the hash, and the service may have given another.
  set_saved_hash(is_unchanged ? get_save_hash() : hash);
}

/** Another project may be opened at any wait, and must get neither this one's id nor its content. */
function check_still_open(project: AbortSignal) {
  if (project.aborted || is_project_loading()) throw new SaveFailure('USER_CANCEL');
}

/** The request that stored a new work and got no answer. Repeated, it makes no second work but gives the first one's id. */
let unanswered: { project: AbortSignal; tpx_url: string; repeat: () => ReturnType<typeof save_work> } | undefined;

/** Gives a new work the id under which the service may have stored it already. */
async function recover_work_id(project: AbortSignal) {
  if (unanswered?.project !== project) return;
  const { repeat, tpx_url } = unanswered;
  const stored = await repeat().catch(() => undefined);
  check_still_open(project);
  if (!stored) return;
  set_project_id(stored.work_id);
  add_project_url(tpx_url);
}

/** The user has the work open in another window, or on another computer, which has saved it since. */
function tell_of_other_window(replaced_url = '') {
  const { urls, is_coll_work } = get_project_info();
  if (!replaced_url || urls.includes(replaced_url) || is_coll_work) return;
  app_store.dispatch(show_toast({ content: 'save_snackbar/saved_elsewhere', type: 'notice', timeout: 10_000 }));
}

type Uploaded = Awaited<ReturnType<typeof upload>>;

/** Makes the uploaded document a version of the work. There is no way back: the service may have it before it answers. */
async function store(request: SaveRequest, project: AbortSignal, name: string, { preview_url, tpx_url }: Uploaded) {
  const send = () => save_work(name, tpx_url, preview_url, request);
  const is_new = !request.is_save_as && !app_store.get_state().project_state.work_id;
  if (is_new) unanswered = { project, tpx_url, repeat: send };
  const { work_id, replaced_url } = await send();
  unanswered = undefined;
  check_still_open(project);
  // At once: whatever fails from here on, a retry makes no second work.
  set_project_id(work_id);
  if (request.is_save_as) app_store.dispatch(action_set_project_state({ published_status: 0 }));
  tell_of_other_window(replaced_url);
  add_project_url(tpx_url);
  set_report_work_id(work_id);
  push_url_state(`#${work_id}`);
  return work_id;
}

async function upload_and_store(request: SaveRequest, project: AbortSignal, cancelled: AbortSignal) {
  const uploads = AbortSignal.any([project, cancelled]);
  if (!(await check_cloud_variable_limit())) throw new SaveFailure('CLOUD_VAR_CHECK');
  await forget_lost_uploads();
  check_still_open(project);
  await steps.upload_embedded_clips(uploads);
  await recover_work_id(project);
  const snapshot = take_snapshot(request.is_save_as);
  const { tpx } = snapshot;
  const { is_coll_work, role } = app_store.get_state().project_state;
  if (!is_coll_work || role === CollRole.Author)
    tpx.project_name = await check_work_name(tpx.project_name, request.is_save_as, uploads);
  const uploaded = await upload(snapshot, uploads);
  if (uploads.aborted) throw new SaveFailure('USER_CANCEL');
  clearTimeout(progress_timer);
  const work_id = await store(request, project, tpx.project_name, uploaded);

  for (const { saved } of cloud_save_hooks.entries.values()) await saved?.(work_id);
  check_still_open(project);
  mark_as_saved(snapshot, uploaded.preview_url);
  if (request.is_save_as) report_work_save_as();
  else report_work_save(request.is_timed_task ? 'auto' : 'manual');
  await steps.bind_pending_resources(work_id);
  return { work_id, ...uploaded, work_name: tpx.project_name };
}

let progress_timer: ReturnType<typeof setTimeout> | undefined;

function close_progress_dialog() {
  clearTimeout(progress_timer);
  app_store.dispatch(close_dialog({ dialog_type: 'saving_progress' }));
}

/** By the user, while a save runs. */
let cancellation = new AbortController();

/** Ends the uploads of the running save. A work that is being stored already is stored. */
export function cancel_save() {
  cancellation.abort();
  close_progress_dialog();
}

async function store_work(request: SaveRequest, project: AbortSignal): Promise<SavedWork> {
  cancellation = new AbortController();
  // Before the first request: whoever sees nothing happen presses again.
  app_store.dispatch(actions.action_set_is_saving_state());
  const show_progress = () => app_store.dispatch(show_dialog({ dialog_type: 'saving_progress' }));
  if (!request.is_timed_task) progress_timer = setTimeout(show_progress, PROGRESS_DIALOG_DELAY);
  try {
    const work = await upload_and_store(request, project, cancellation.signal);
    close_progress_dialog();
    await sleep(AFTERGLOW);
    return work;
  } finally {
    close_progress_dialog();
    app_store.dispatch(actions.action_set_save_end_state());
  }
}

/** Whether the open project is that work, as it was saved. */
const is_still = ({ work_id }: SavedWork) =>
  work_id === app_store.get_state().project_state.work_id && !has_unsaved_changes();

async function save(request: SaveRequest, project: AbortSignal, before?: SavedWork): Promise<SavedWork | undefined> {
  const { entry = 'auto' } = request;
  try {
    check_still_open(project);
    for (const { check } of cloud_save_hooks.entries.values()) check?.();
    const is_stored = before && !request.is_save_as && is_still(before);
    const work = is_stored ? before : await with_user(() => store_work(request, project));
    tell_save_success(request);
    if (!request.is_timed_task) init_timed_save();
    app_events.emit('save_success', entry);
    return cancellation.signal.aborted ? undefined : work;
  } catch (error) {
    // Otherwise the user would not sign in, so no save has begun.
    if (!(error instanceof SignedOut)) {
      capture_exception({ key: 'SAVE_ERROR', error: describe_upload_error(error) });
      app_events.emit('save_error', entry);
    }
    // Of a project that is gone, nobody waits to hear.
    tell_save_failure(project.aborted ? new SaveFailure('USER_CANCEL') : error, request);
    return undefined;
  }
}

let running: Promise<SavedWork | undefined> | undefined;

/** Gives what the save under way will give, if there is one. */
export const running_save = () => running;

/**
 * Saves the open project to the cloud. Gives the saved work; nothing when it was not saved, which the user has been told,
 * or when the user has given it up. A save that was asked for during another waits for that, and stores the work again
 * only if it has changed meanwhile.
 */
export async function save_to_cloud(request: SaveRequest = {}): Promise<SavedWork | undefined> {
  if (is_history_preview()) {
    post_history_message(HistoryMessageType.SHOW_PREVENT_SAVE_TOAST);
    return undefined;
  }
  const project = open_project_signal();
  const own = Promise.resolve(running).then((before) => save(request, project, before));
  running = own;
  try {
    return await own;
  } finally {
    if (running === own) running = undefined;
  }
}
