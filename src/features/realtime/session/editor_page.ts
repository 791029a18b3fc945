import { get_client_config } from '#app/config/client_config.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { hide_toast, remove_toast, show_toast, type ToastPayload, update_toast } from '#app/store/toast_state.ts';
import { sleep } from '#app/utils/sleep.ts';
import { CollRole } from '#coll';
import { publish_presence } from '#document/edit/user_ops.ts';
import { keep_own_variables_apart } from '#document/effects/variables_apart.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { get_current_tpx_version, get_project_info, open_project_signal } from '#document/project_info.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { action_set_project_state, type ProjectState } from '#document/project_state.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_show_restore_history_page } from '#features/cloud/restore_history_list_state.ts';
import { mirror_user_states } from '#features/presence/co_editor_effects.ts';
import { open_project } from '#files/load/open_project.ts';
import { is_at_work, stop_if_running } from '#runtime/control/run_control.ts';
import { close_all_dialogs } from '#ui_kit/dialogs/close_all_dialogs.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import { open_socket } from '../connection/coll_connection.ts';
import { shared_ops } from '../connection/shared_ops.ts';
import * as dialogs from './coll_dialogs.ts';
import type { EditorPage, Failure, Notice } from './coll_session.ts';
import { is_open, load_saved_copy, load_server_doc } from './load_work.ts';
import { make_shareable, set_resource_urls, upload_resources } from './shared_doc.ts';
import { watch_workspace_locks } from './workspace_locks.ts';

const OFFLINE_TOAST = 'off_line';

/** What is told of the connection. Each is out of date with the next. */
const CONNECTION_TOASTS = ['joined', 'reconnecting', OFFLINE_TOAST];

const notices: Record<Notice, ToastPayload> = {
  joined: { id: 'joined', content: 'coll/join_socket_success', type: 'success' },
  offline: {
    id: OFFLINE_TOAST,
    content: 'coll/socket_offline',
    tip: 'coll/socket_offline/go_on',
    type: 'error',
    timeout: false,
  },
  reconnecting: { id: 'reconnecting', content: 'coll/reconnect_socket' },
  too_far_behind: { content: 'coll/too_far_behind', type: 'notice' },
  edits_lost: { content: 'coll/edits_lost', type: 'notice' },
};

const failures: Record<Failure, string> = {
  join: 'coll/socket_error/try_later',
  upload: 'coll/upload_fail',
  refused: 'coll/option_fail/exit_socket',
  out_of_step: 'coll/ot_use_fail/exit_socket',
};

/** Ms */
const MOMENT = 3000;

/** In the notice that stays while the connection is lost: two would contradict each other. Tells whether there is one. */
function tell_reconnecting() {
  const { toasts } = app_store.get_state().toast_state;
  if (!toasts.some(({ id, closed }) => id === OFFLINE_TOAST && !closed)) return false;
  const say = ({ content }: ToastPayload) => app_store.dispatch(update_toast({ id: OFFLINE_TOAST, content }));
  say(notices.reconnecting);
  setTimeout(say, MOMENT, notices.offline);
  return true;
}

export const set_state = (state: Partial<ProjectState>) => app_store.dispatch(action_set_project_state(state));
export const hide_offline_notice = () => app_store.dispatch(hide_toast(OFFLINE_TOAST));

/** An unfinished drawing or recording stays open, for the document that comes next. */
export const close_finished_dialogs = () => has_draft() || close_all_dialogs();

export const reload_work = (id: string) => open_project({ id });

/** Ms before a failed upload is tried again. */
const UPLOAD_PAUSES = [1000, 5000];

async function upload_patiently() {
  const project = open_project_signal();
  for (const pause of [...UPLOAD_PAUSES, undefined]) {
    if (project.aborted) break;
    try {
      return await upload_resources();
    } catch (error) {
      console.error('Images and sounds could not be uploaded', String(error));
      if (pause) await sleep(pause);
    }
  }
  return undefined;
}

/** These pass without the user's doing. */
const PASSING: Failure[] = ['join', 'upload'];

/** Ms from such a failure to the next attempt. */
const OFFLINE_PAUSE = 30_000;

/** The work that connects again by itself, as the user knows. Until then, nobody asks once more. */
let offline_work: string | undefined;
let next_attempt: ReturnType<typeof setTimeout> | undefined;

const is_busy = () => is_at_work() || app_store.get_state().loader_state.is_show;

/** The page in which a work is co-edited. */
export const editor_page = (work_id: string, origin: ProjectOrigin, rejoin: () => void): EditorPage => ({
  store: project_doc_adapter,
  connect: (query) => open_socket(get_client_config().wss_coll_api, query),
  is_open: () => is_open(work_id),
  is_busy,

  on_busy_change(listener) {
    let was_busy = is_busy();
    return app_store.subscribe(() => {
      if (was_busy === is_busy()) return;
      was_busy = !was_busy;
      // After a run, the stage is rebuilt first.
      queueMicrotask(listener);
    });
  },

  keeps_selection({ theatre: { scenes, actors, styles } }) {
    const { theatre_state } = app_store.get_state();
    const entity = actors[theatre_state.current_entity] ?? scenes[theatre_state.current_entity];
    const shown_style = theatre_state.scenes[theatre_state.current_scene]?.current_style_id ?? '';
    return Boolean(entity && scenes[theatre_state.current_scene] && styles[shown_style]);
  },

  async open_document(doc: ProjectDocument) {
    const is_outdated = doc.version < get_current_tpx_version();
    if (!(await load_server_doc(doc, origin, is_outdated))) return undefined;
    const { url_index, role } = get_project_info();
    // In the place of a damaged document. The author replaces it for everybody, unless somebody can still work on it.
    const is_saved_copy = url_index >= 0;
    if (!is_saved_copy) keep_own_variables_apart();
    const is_alone = app_store.get_state().project_state.online_users.length <= 1;
    if (is_saved_copy && !(is_alone && role === CollRole.Author)) return undefined;
    return is_saved_copy || is_outdated ? 'other' : 'shared';
  },

  open_saved_copy: () => load_saved_copy(origin),
  upload_resources: upload_patiently,
  set_resource_urls,
  make_shareable,

  async offer_local_save() {
    set_state({ is_coll_doc_outdated: true });
    await dialogs.offer_local_save();
    set_state({ is_coll_doc_outdated: false });
  },

  publish_presence,

  show_connection(state) {
    if (state === 'connected') offline_work = undefined;
    if (state === 'uploading') return void set_state({ is_coll_doc_uploading: true });
    set_state({ is_coll_work_connected: state === 'connected', is_coll_doc_uploading: false });
    mirror_user_states();
    if (state === 'lost') set_state({ online_users: [] });
    if (state === 'closed') set_state({ coll_users: [] });
    if (state !== 'lost') hide_offline_notice();
  },

  tell(notice) {
    if (notice === 'joined' && get_project_info().role === CollRole.Author) return;
    if (notice === 'reconnecting' && tell_reconnecting()) return;
    const toast = notices[notice];
    if (toast.id) for (const id of CONNECTION_TOASTS) app_store.dispatch(remove_toast(id));
    app_store.dispatch(show_toast(toast));
  },

  warn(failure, error) {
    if (error) report_runtime_log('APPLY_CLIENT_OP_ERROR', error, 'ERROR');
    const try_later = () => {
      offline_work = work_id;
      clearTimeout(next_attempt);
      next_attempt = setTimeout(() => offline_work === work_id && rejoin(), OFFLINE_PAUSE);
    };
    const is_here = is_open(work_id);
    const is_passing = PASSING.includes(failure);
    if (is_here && is_passing && offline_work === work_id) return try_later();
    const reconnect = () => {
      // The work may not be found on this line either: the open one would stay offline.
      try_later();
      void reload_work(work_id);
    };
    // Another project in the place of the open work would take its offline edits along.
    const leaves = failure === 'join' && !is_here;
    const other: Parameters<typeof dialogs.warn_of_failure>[2] = leaves
      ? ['coll/default_work', dialogs.open_new_project]
      : ['coll/edit_off_line', () => is_passing && try_later()];
    dialogs.warn_of_failure(failures[failure], reconnect, other);
  },

  async reload(is_older_version) {
    stop_if_running();
    if (!is_older_version) return reload_work(work_id);
    set_state({ is_coll_doc_outdated: true });
    const is_wanted = await dialogs.tell_restored_version();
    await dialogs.local_save_is_settled();
    let reloading: Promise<boolean> | undefined;
    // Nobody can go on with the document that is open; but another project may be on its way.
    if (is_wanted || (is_open(work_id) && !app_store.get_state().loader_state.is_show)) {
      app_store.dispatch(action_show_restore_history_page(false));
      app_store.dispatch(hide_toast('history_page/toast/notice'));
      close_finished_dialogs();
      reloading = reload_work(work_id);
    }
    set_state({ is_coll_doc_outdated: false });
    return reloading;
  },

  watch_locks: watch_workspace_locks,
  ops_to_share: (ops) => shared_ops(ops, app_store.get_state().common_state.ui_cfg?.op_sync_optionally),
});
