import { all, call, delay, put, takeLatest } from 'typed-redux-saga';
import { app_events } from '#app/events/app_events.ts';
import { report_work_save, report_work_save_as, set_report_work_id } from '#app/reports/analytics.ts';
import { capture_exception } from '#app/reports/error_tracker.ts';
import { show_sign_in } from '#app/show_sign_in.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { push_url_state } from '#app/utils/navigation.ts';
import { cancel_requests } from '#assets/resources/upload_cancel_registry.ts';
import { describe_upload_error } from '#assets/resources/upload_reports.ts';
import { CollRole } from '#coll';
import { generate_tpx } from '#document/builders/generate_tpx.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { get_project_info, type ProjectInfo, set_project_id, set_project_url } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { running_load } from '#files/load/running_load.ts';
import { bring_timer_in_line } from '#files/save/export_save.ts';
import { run_next_step, run_next_step_error } from '#files/save/next_step_task.ts';
import * as actions from '#files/save/save_actions.ts';
import { get_save_hash, set_saved_hash } from '#files/save/saved_mark.ts';
import { init_timed_save } from '#files/save/timed_auto_save.ts';
import { check_cloud_variable_limit, check_work_name, save_work } from '../cloud_work_api.ts';
import { HistoryMessageType, is_history_preview, post_history_message } from '../history/history_page_bridge.ts';
import { set_sign_in_success_callback } from '../sign_in_callbacks.ts';
import { cloud_save_hooks } from './cloud_save_hooks.ts';
import * as steps from './cloud_save_steps.ts';
import { forget_lost_uploads } from './lost_uploads.ts';
import { SaveFailure, tell_save_failure } from './save_failures.ts';

const PROGRESS_DIALOG_DELAY = 6000;
/** The save button goes on turning for this long, so that a quick save is seen. */
const AFTERGLOW = 1000;

let progress_timer: ReturnType<typeof setTimeout> | undefined;

function close_progress_dialog() {
  clearTimeout(progress_timer);
  app_store.dispatch(close_dialog({ dialog_type: 'saving_progress' }));
}

const add_unit = () => app_store.dispatch(actions.action_add_save_resource_state());

/** Another project may be opened at any wait, and must get neither this one's id nor its content. */
function check_still_open(project: ProjectInfo) {
  if (project !== get_project_info() || running_load.is_on()) throw new SaveFailure('USER_CANCEL');
}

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
function* upload(tpx: ProjectDocument, resources: Snapshot['resources'], project: ProjectInfo) {
  yield* put(actions.action_set_save_resource_state({ save_resource: resources.length + 3, saved_resource: 0 }));
  yield* call(steps.upload_ai_lab_data, tpx);
  yield* call(steps.upload_save_resources, tpx, resources, add_unit);
  check_still_open(project);
  const preview_url = yield* call(steps.upload_cover);
  add_unit();
  const tpx_url = yield* call(() => steps.upload_document(tpx, 'tpx4'));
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

function* store_work(request: actions.SaveRequest, project: ProjectInfo) {
  const { is_coll_work, role } = app_store.get_state().project_state;
  if (!is_coll_work) cancel_requests();
  yield* call(forget_lost_uploads);
  check_still_open(project);
  const snapshot = take_snapshot(request.is_save_as);
  const { tpx } = snapshot;
  clearTimeout(progress_timer);
  if (!is_coll_work || role === CollRole.Author)
    tpx.project_name = yield* call(check_work_name, tpx.project_name, request.is_save_as);

  const show_progress = () => app_store.dispatch(show_dialog({ dialog_type: 'saving_progress' }));
  if (!request.is_timed_task) progress_timer = setTimeout(show_progress, PROGRESS_DIALOG_DELAY);
  const { preview_url, tpx_url } = yield* upload(tpx, snapshot.resources, project);
  clearTimeout(progress_timer);

  check_still_open(project);
  const work_id = yield* call(save_work, tpx.project_name, tpx_url, preview_url, request);
  check_still_open(project);
  // At once: whatever fails from here on, a retry makes no second work.
  yield* put(action_set_project_state({ work_id, ...(request.is_save_as && { published_status: 0 }) }));
  set_project_id(work_id);
  set_project_url(tpx_url);
  set_report_work_id(work_id);
  push_url_state(`#${work_id}`);

  for (const { saved } of cloud_save_hooks.entries.values()) if (saved) yield* call(saved, work_id);
  check_still_open(project);
  mark_as_saved(snapshot, preview_url);
  if (request.is_save_as) report_work_save_as();
  else report_work_save(request.is_timed_task ? 'auto' : 'manual');
  yield* call(steps.bind_pending_resources, work_id);
  return { work_id, preview_url, tpx_url, work_name: tpx.project_name };
}

function* save_flow({ payload: request }: ReturnType<typeof actions.action_send_save_request>) {
  if (is_history_preview()) return post_history_message(HistoryMessageType.SHOW_PREVENT_SAVE_TOAST);
  const { entry = 'auto', is_timed_task } = request;
  const project = get_project_info();
  try {
    for (const { check } of cloud_save_hooks.entries.values()) check?.();
    if (!app_store.get_state().userinfo_state.is_login) {
      yield* call(show_sign_in);
      run_next_step_error();
      // Whoever signs in to save has otherwise saved nothing.
      if (!request.has_next_step)
        set_sign_in_success_callback(() => app_store.dispatch(actions.action_send_save_request(request)));
      return;
    }
    if (!(yield* call(check_cloud_variable_limit))) throw new SaveFailure('CLOUD_VAR_CHECK');
    check_still_open(project);
    yield* put(actions.action_set_is_saving_state());
    const work = yield* store_work(request, project);
    close_progress_dialog();
    yield* delay(AFTERGLOW);
    yield* put(actions.action_set_save_end_state());
    if (request.show_toast_on_success) yield* put(show_toast({ content: 'project/save_success', type: 'success' }));
    if (!is_timed_task) init_timed_save();
    // On the next turn: the step may send a save request, which would cancel this flow.
    if (request.has_next_step) setTimeout(run_next_step, 0, work);
    app_events.emit('save_success', entry);
  } catch (error) {
    capture_exception({ key: 'SAVE_ERROR', error: describe_upload_error(error) });
    yield* put(actions.action_set_save_end_state());
    run_next_step_error();
    close_progress_dialog();
    app_events.emit('save_error', entry);
    tell_save_failure(error, request);
  }
}

/** The running save then fails at its upload, without a notice. */
function* cancel_flow() {
  cancel_requests();
  yield* put(actions.action_set_save_end_state());
  close_progress_dialog();
}

export function* save_flows() {
  yield* all([
    takeLatest(actions.action_send_save_request.match, save_flow),
    takeLatest(actions.action_send_save_cancel_request.match, cancel_flow),
  ]);
}
