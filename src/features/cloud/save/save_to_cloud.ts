import { SignedOut, with_user } from '#app/ask_to_sign_in.ts';
import { app_events } from '#app/events/app_events.ts';
import { capture_exception } from '#app/reports/error_tracker.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, show_dialog } from '#app/store/dialog_state.ts';
import { sleep } from '#app/utils/sleep.ts';
import { describe_upload_error } from '#assets/resources/upload_reports.ts';
import { CollRole } from '#coll';
import { open_project_signal } from '#document/project_info.ts';
import type { SavedWork, SaveRequest } from '#document/save_request.ts';
import { take_back_failure } from '#files/save/failure_notices.ts';
import * as actions from '#files/save/save_actions.ts';
import { has_unsaved_changes } from '#files/save/saved_mark.ts';
import { init_timed_save } from '#files/save/timed_auto_save.ts';
import { is_at_work } from '#runtime/control/run_control.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import { check_cloud_variable_limit, check_work_name } from '../cloud_work_api.ts';
import { HistoryMessageType, is_history_preview, post_history_message } from '../history/history_page_bridge.ts';
import { cloud_save_hooks } from './cloud_save_hooks.ts';
import * as steps from './cloud_save_steps.ts';
import { forget_lost_uploads } from './lost_uploads.ts';
import { SaveFailure, tell_save_failure, tell_save_success } from './save_failures.ts';
import { type Snapshot, take_snapshot } from './snapshot.ts';
import { check_still_open, end_unanswered, store } from './store_version.ts';
import { upload_cover } from './work_cover.ts';

const PROGRESS_DIALOG_DELAY = 6000;
/** The save button goes on turning for this long, so that a quick save is seen. */
const AFTERGLOW = 1000;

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

async function upload_and_store(request: SaveRequest, project: AbortSignal, cancelled: AbortSignal) {
  const uploads = AbortSignal.any([project, cancelled]);
  if (!(await check_cloud_variable_limit(uploads))) throw new SaveFailure('CLOUD_VAR_CHECK');
  await forget_lost_uploads();
  check_still_open(project);
  await steps.upload_embedded_clips(uploads);
  const snapshot = take_snapshot(request.is_save_as);
  const { tpx } = snapshot;
  const { is_coll_work, role } = app_store.get_state().project_state;
  if (!is_coll_work || role === CollRole.Author)
    tpx.project_name = await check_work_name(tpx.project_name, request.is_save_as, uploads);
  const uploaded = await upload(snapshot, uploads);
  if (uploads.aborted) throw new SaveFailure('USER_CANCEL');
  clearTimeout(progress_timer);
  return store({ request, project, snapshot, uploaded });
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

async function store_work(get_request: () => SaveRequest, project: AbortSignal): Promise<SavedWork> {
  cancellation = new AbortController();
  // Before the first request: whoever sees nothing happen presses again.
  app_store.dispatch(actions.action_set_is_saving_state());
  // Whoever has begun to play meanwhile goes on playing.
  const show_progress = () => is_at_work() || app_store.dispatch(show_dialog({ dialog_type: 'saving_progress' }));
  if (!get_request().is_timed_task) progress_timer = setTimeout(show_progress, PROGRESS_DIALOG_DELAY);
  try {
    for (;;) {
      const work =
        (await end_unanswered(get_request(), project)) ??
        (await upload_and_store(get_request(), project, cancellation.signal));
      close_progress_dialog();
      await sleep(AFTERGLOW);
      // Deleted since, the work is a new project.
      if (project.aborted || app_store.get_state().project_state.work_id) return work;
    }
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
  const get_work_id = () => app_store.get_state().project_state.work_id;
  const original = get_work_id();
  /** What is left to do: as soon as there is a copy, that is the open work, and saved like any other. */
  const get_rest = () => ({ ...request, is_save_as: request.is_save_as && get_work_id() === original });
  if (!request.is_timed_task) take_back_failure();
  try {
    check_still_open(project);
    for (const { check } of cloud_save_hooks.entries.values()) check?.();
    const is_stored = before && !request.is_save_as && is_still(before);
    // The clock may come in the middle of a game or a drawing: it asks nobody to sign in then.
    const may_ask = () => !(request.is_timed_task && (is_at_work() || has_draft()));
    const work = is_stored ? before : await with_user(() => store_work(get_rest, project), may_ask);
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
    tell_save_failure(project.aborted ? new SaveFailure('USER_CANCEL') : error, get_rest());
    return undefined;
  }
}

type RunningSave = { work: Promise<SavedWork | undefined>; project: AbortSignal; is_timed_task?: boolean };
/** The first is under way; each other one waits for the one before. */
const running: RunningSave[] = [];

const of_open_project = () => running.filter(({ project }) => !project.aborted);

/** Gives what the last of the open project's saves under way will give, if there is one. */
export const running_save = () => of_open_project().at(-1)?.work;

export const is_user_saving = () => of_open_project().some(({ is_timed_task }) => !is_timed_task);

/**
 * Saves the open project to the cloud. Gives the saved work; nothing when it was not saved, which the user has been told,
 * or when the user has given it up or opened another project since. A save that was asked for during another waits for
 * that, and stores the work again only if it has changed meanwhile.
 */
export async function save_to_cloud(request: SaveRequest = {}): Promise<SavedWork | undefined> {
  if (is_history_preview()) {
    post_history_message(HistoryMessageType.SHOW_PREVENT_SAVE_TOAST);
    return undefined;
  }
  // The one before may wait for an answer, with nobody at the computer: its questions would pile up.
  if (request.is_timed_task && of_open_project().some(({ is_timed_task }) => is_timed_task)) return undefined;
  const project = open_project_signal();
  const work = Promise.resolve(running.at(-1)?.work).then((before) => save(request, project, before));
  const own = { work, project, is_timed_task: request.is_timed_task };
  running.push(own);
  try {
    const saved = await work;
    return project.aborted ? undefined : saved;
  } finally {
    running.splice(running.indexOf(own), 1);
  }
}
