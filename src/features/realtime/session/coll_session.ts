import { get_client_config } from '#app/config/client_config.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { hide_toast, remove_toast, show_toast, type ToastPayload } from '#app/store/toast_state.ts';
import { AckCode, CollRemovalReason, CollRole, DocBusinessType } from '#coll';
import { publish_presence } from '#document/edit/user_ops.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { get_current_tpx_version, get_project_info } from '#document/project_info.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { action_set_project_state, type ProjectState } from '#document/project_state.ts';
import type { DocOpList } from '#document/store/doc_op.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_show_restore_history_page } from '#features/cloud/restore_history_list_state.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { mirror_user_states } from '#features/presence/co_editor_effects.ts';
import { action_fetch_tpx_urls_by_id } from '#files/load/project_fetch_actions.ts';
import { init_timed_save } from '#files/save/timed_auto_save.ts';
import { is_running, stop_if_running } from '#runtime/control/run_control.ts';
import { close_all_dialogs } from '#ui_kit/dialogs/close_all_dialogs.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import { get_collaborators } from '../coll_http_api.ts';
import { type CollCallbacks, CollConnection } from '../connection/coll_connection.ts';
import { shared_ops } from '../connection/shared_ops.ts';
import * as dialogs from './coll_dialogs.ts';
import { is_open, load_saved_copy, load_server_doc } from './load_work.ts';
import { doc_to_share, set_resource_urls, upload_resources } from './shared_doc.ts';
import { watch_workspace_locks } from './workspace_locks.ts';

const OFFLINE_TOAST = 'off_line';

const set_state = (state: Partial<ProjectState>) => app_store.dispatch(action_set_project_state(state));
const toast = (payload: ToastPayload) => app_store.dispatch(show_toast(payload));

/** An unfinished drawing or recording stays open, for the document that comes next. */
const close_finished_dialogs = () => has_draft() || close_all_dialogs();

/** Whether a document still has what this user is on. A load shows the loader, and goes on to the end. */
function keeps_selection({ theatre: { scenes, actors, styles } }: ProjectDocument) {
  const { loader_state, theatre_state } = app_store.get_state();
  const entity = actors[theatre_state.current_entity] ?? scenes[theatre_state.current_entity];
  const shown_style = theatre_state.scenes[theatre_state.current_scene]?.current_style_id ?? '';
  return !loader_state.is_show && Boolean(entity && scenes[theatre_state.current_scene] && styles[shown_style]);
}

/**
 * The editor's part in one co-edited work. It outlives its socket, until another project opens: what is edited offline
 * must be known when the work is joined again.
 */
export class CollSession implements CollCallbacks {
  readonly work_id: string;
  private readonly origin: ProjectOrigin;
  private readonly connection: CollConnection;
  private readonly locks = watch_workspace_locks((id) => this.connection.release_lock(id));
  private readonly unsubscribe: (() => void)[];
  /** A new one for each join. Unset without a connection. */
  private join: object | undefined;
  /** Of the latest join, until it is in the store. */
  private server_doc: ProjectDocument | undefined;
  private local_save_offer: Promise<void> | undefined;
  private is_loading = false;
  private tell_opened = (_: boolean) => {};
  /** Settles when the work has opened, or will not: each later join concerns only those who are in the work. */
  readonly has_opened = new Promise<boolean>((resolve) => {
    this.tell_opened = resolve;
  });

  constructor(work_id: string, origin: ProjectOrigin, earlier?: CollSession) {
    this.work_id = work_id;
    this.origin = origin;
    const is_continued = earlier?.work_id === work_id && is_open(work_id);
    this.connection = new CollConnection(
      { url: get_client_config().wss_coll_api, work_id },
      project_doc_adapter,
      this,
      is_continued ? earlier.connection : undefined,
    );
    this.listen_to_members();
    let was_busy = this.is_busy();
    this.unsubscribe = [
      project_doc_adapter.observe({ edited: (ops) => this.forward(ops), replaced: (doc) => this.doc_replaced(doc) }),
      app_store.subscribe(() => {
        if (was_busy === this.is_busy()) return;
        was_busy = !was_busy;
        // After a run, the stage is rebuilt first.
        queueMicrotask(() => this.connection.applyBufferOperation());
      }),
    ];
  }

  get has_unsent_edits(): boolean {
    return this.connection.has_unsent_edits;
  }

  end() {
    for (const stop of this.unsubscribe.splice(0)) stop();
    this.closeSocket();
    this.locks.stop();
  }

  /** Makes the open project the document of all co-editors. */
  async updateServerDoc(force?: boolean, business_type?: number) {
    const urls = await this.upload_resources();
    if (!is_open(this.work_id) || !this.connection.socket.active) return;
    if (!urls) return this.onUploadError();
    project_doc_adapter.setDoc(doc_to_share());
    this.connection.updateServerDoc(force, business_type);
  }

  is_busy() {
    return is_running() || app_store.get_state().loader_state.is_show;
  }

  async onJoinSuccess(has_document: boolean) {
    const { connection } = this;
    const was_open = is_open(this.work_id);
    const join = {};
    this.join = join;
    void this.fetch_members();
    if (!has_document) {
      if (!was_open && !(await this.load(() => load_saved_copy(this.origin)))) return this.closeSocket();
      this.tell_opened(true);
      return this.updateServerDoc();
    }
    if (was_open && connection.has_offline_resources) {
      const has_urls = await this.upload_offline_resources();
      if (this.join !== join) return;
      if (!has_urls) return this.onUploadError();
    }
    let merge = connection.merge();
    if (was_open && merge.has_conflict) {
      this.local_save_offer ??= dialogs.offer_local_save();
      await this.local_save_offer;
      this.local_save_offer = undefined;
      if (this.join !== join) return;
      merge = connection.merge();
    }
    connection.send(merge);
    const has_caught_up = was_open && keeps_selection(merge.doc) && connection.catch_up(merge);
    if (!has_caught_up && !(await this.open(merge.doc, join))) return;
    if (get_project_info().role !== CollRole.Author) toast({ content: 'coll/join_socket_success', type: 'success' });
  }

  /** Gives nothing after a failure. */
  private upload_resources() {
    // What is added from here on misses this upload, and must bring its own URL.
    set_state({ is_coll_doc_uploading: true });
    return upload_resources().catch(() => undefined);
  }

  private async upload_offline_resources() {
    const urls = await this.upload_resources();
    if (!urls || !is_open(this.work_id)) return false;
    set_resource_urls(urls);
    this.connection.add_resource_urls(urls);
    return true;
  }

  /** From here on, the user waits for the load, and may cancel that. */
  private async load(open: () => Promise<boolean>) {
    this.is_loading = true;
    const has_loaded = await open();
    this.is_loading = false;
    this.tell_opened(has_loaded);
    return has_loaded;
  }

  /** Tells whether the editor has it and the connection still stands. */
  private async open(doc: ProjectDocument, join: object) {
    this.server_doc = doc;
    const is_outdated = doc.version < get_current_tpx_version();
    const has_loaded = await this.load(() => load_server_doc(doc, this.origin, is_outdated));
    if (this.join !== join) return false;
    const { url_index, role } = get_project_info();
    // In the place of a damaged document. The author replaces it for everybody, unless somebody can still work on it.
    const is_saved_copy = has_loaded && url_index >= 0;
    const is_alone = app_store.get_state().project_state.online_users.length <= 1;
    if (!has_loaded || (is_saved_copy && !(is_alone && role === CollRole.Author))) {
      this.closeSocket();
      return false;
    }
    if (is_saved_copy || is_outdated) await this.updateServerDoc(true);
    else publish_presence();
    return true;
  }

  onReady() {
    set_state({ is_coll_work_connected: true, is_coll_doc_uploading: false });
    mirror_user_states();
    if (!app_store.get_state().loader_state.is_show) publish_presence();
    app_store.dispatch(hide_toast(OFFLINE_TOAST));
  }

  onLocks: CollCallbacks['onLocks'] = (list) => this.locks.apply_lock_list(list);

  onDocReplaced(business_type?: number) {
    stop_if_running();
    if (business_type !== DocBusinessType.RESTORE_HISTORY_VERSION) return this.reloadWork();
    dialogs.confirm_restored_version(() => {
      app_store.dispatch(action_show_restore_history_page(false));
      app_store.dispatch(hide_toast('history_page/toast/notice'));
      close_finished_dialogs();
      this.reloadWork();
    });
  }

  onRestoredMeanwhile() {
    this.closeSocket();
    this.onDocReplaced(DocBusinessType.RESTORE_HISTORY_VERSION);
  }

  onTooFarBehind() {
    toast({ content: 'coll/too_far_behind', type: 'notice' });
    this.reloadWork();
  }

  onScriptsReplaced() {
    toast({ content: 'coll/scripts_replaced', type: 'notice' });
  }

  onDisconnect() {
    this.go_offline();
    // The last one may still be on its way out.
    app_store.dispatch(remove_toast(OFFLINE_TOAST));
    toast({ id: OFFLINE_TOAST, content: 'coll/socket_offline', type: 'error', timeout: false });
  }

  onReconnectAttempt() {
    toast({ content: 'coll/reconnect_socket' });
  }

  /** The user waits no longer. Of the open work it must still be known what is edited from here on. */
  cancel_join() {
    if (this.is_loading) return;
    if (!is_open(this.work_id)) return this.end();
    this.closeSocket();
    this.onDisconnect();
  }

  onJoinError() {
    // Another project in the place of the open work would take its offline edits along.
    if (is_open(this.work_id)) this.fail('coll/socket_error/try_later');
    else this.fail('coll/socket_error/try_later', ['coll/default_work', dialogs.open_new_project]);
  }

  onUploadError() {
    this.fail('coll/upload_fail');
  }

  onServerApplyOpError() {
    this.fail('coll/option_fail/exit_socket');
  }

  onClientApplyOpError(error: unknown) {
    report_runtime_log('APPLY_CLIENT_OP_ERROR', error, 'ERROR');
    this.fail('coll/ot_use_fail/exit_socket');
  }

  private fail(content: string, other: [string, (() => void)?] = ['coll/edit_off_line']) {
    this.closeSocket();
    if (is_open(this.work_id)) this.onDisconnect();
    dialogs.warn_of_failure(content, () => this.reloadWork(), other);
  }

  private reloadWork() {
    app_store.dispatch(action_fetch_tpx_urls_by_id({ id: this.work_id }));
  }

  private closeSocket() {
    this.tell_opened(false);
    this.connection.close();
    this.go_offline();
    set_state({ coll_users: [] });
    app_store.dispatch(hide_toast(OFFLINE_TOAST));
  }

  private go_offline() {
    this.join = undefined;
    this.server_doc = undefined;
    set_state({ is_coll_work_connected: false, is_coll_doc_uploading: false, online_users: [] });
    this.locks.apply_lock_list([]);
    const doc = project_doc_adapter.getDoc();
    if (doc?.extra) project_doc_adapter.setDoc({ ...doc, extra: { ...doc.extra, user_state: {} } });
    mirror_user_states();
  }

  private forward(list: DocOpList) {
    const ops = shared_ops(list, app_store.get_state().common_state.ui_cfg?.op_sync_optionally);
    if (ops.length > 0) this.connection.submit({ ops, lock: this.locks.claim(ops) });
  }

  /** In the very moment: no edit of another project may reach the others. */
  private doc_replaced(doc: ProjectDocument | null) {
    if (doc === this.server_doc) this.connection.start();
    else if (!is_open(this.work_id)) {
      // Of another project, nothing is to reach this one later on.
      this.connection.stop();
      // Without any, the document could not be opened: a saved copy of the work may follow.
      if (doc) this.end();
    }
    // An older version of the work, which will be uploaded.
    else if (this.connection.is_started) this.connection.stop();
  }

  private async fetch_members() {
    const members = await get_collaborators(this.work_id).catch(() => undefined);
    if (!members || !this.connection.socket.connected) return;
    set_state({ coll_users: members.items, max_number_of_people: members.max_number_of_people });
  }

  private listen_to_members() {
    const { socket } = this.connection;
    // A running program may keep the document waiting for long; the connection is there again.
    socket.on('join_ack', ({ code }) => code === AckCode.Ok && app_store.dispatch(hide_toast(OFFLINE_TOAST)));
    socket.on('svr_coll_user_change', (coll_users) => {
      set_state({ coll_users });
      socket.emit('get_online_user_list');
    });
    socket.on('svr_user_status_change', (online_users) => set_state({ online_users }));
    socket.on('get_online_user_list_ack', (online_users) => set_state({ online_users }));
    socket.on('svr_save_work', () => void save_to_cloud({ is_timed_task: true }));
    socket.on('svr_repeat_connect', () => {
      this.closeSocket();
      close_finished_dialogs();
      dialogs.disconnectConfirm(() => this.reloadWork());
    });
    socket.on('svr_coll_user_eliminated', ({ eliminated_code }) => {
      this.end();
      if (eliminated_code === CollRemovalReason.InviteUrlExpire) {
        toast({ content: 'coll/invite_url_expire', type: 'notice' });
        set_state({ is_coll_work: false });
        init_timed_save();
      } else {
        const is_deleted = eliminated_code === CollRemovalReason.WorkDel;
        dialogs.eliminatedConfirm(is_deleted ? 'coll/work_delete_msg' : 'coll/user_delete_msg');
      }
    });
  }
}
