import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { AckCode, CollRemovalReason, CollRole } from '#coll';
import { publish_presence } from '#document/edit/user_ops.ts';
import { get_project_info, new_project_info, set_project_info } from '#document/project_info.ts';
import { refresh_user_info } from '#features/cloud/account_session.ts';
import { is_user_saving, save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { keep_deleted_work } from '#features/cloud/save/store_version.ts';
import { init_timed_save } from '#files/save/timed_auto_save.ts';
import { get_collaborators } from '../coll_http_api.ts';
import { disconnectConfirm, eliminatedConfirm, offer_local_save, open_new_project } from './coll_dialogs.ts';
import type { CollSession } from './coll_session.ts';
import { close_finished_dialogs, hide_offline_notice, reload_work, set_state } from './editor_page.ts';

/** Shows who takes part in a work and who is there, and heeds what the server tells this user in person. */
export function follow_members(session: CollSession) {
  const { work_id, connection } = session;
  const { socket } = connection;

  async function fetch_members() {
    const members = await get_collaborators(work_id).catch(() => undefined);
    if (!members || !socket.connected) return;
    set_state({ coll_users: members.items, max_number_of_people: members.max_number_of_people });
  }

  /** The editor may have started without an answer to who is signed in: their own locks would keep them out. */
  async function recognise_user() {
    if (app_store.get_state().userinfo_state.is_login) return;
    await refresh_user_info();
    if (app_store.get_state().project_state.is_coll_work_connected) publish_presence();
  }

  /** What has not been sent is nowhere else. */
  async function leave() {
    if (session.has_unsent_edits) await offer_local_save('coll/unsent_changes/not_shared');
    open_new_project();
  }

  socket.on('join_ack', ({ code }) => {
    if (code !== AckCode.Ok && code !== AckCode.NoDocument) return;
    // A running program may keep the document waiting for long; the connection is there again.
    hide_offline_notice();
    void fetch_members();
    void recognise_user();
  });
  socket.on('svr_coll_user_change', (coll_users) => {
    set_state({ coll_users });
    socket.emit('get_online_user_list');
  });
  socket.on('svr_user_status_change', (online_users) => set_state({ online_users }));
  socket.on('get_online_user_list_ack', (online_users) => set_state({ online_users }));
  socket.on('svr_save_work', () => void save_to_cloud({ is_timed_task: true }));
  socket.on('svr_repeat_connect', () => {
    session.closeSocket();
    close_finished_dialogs();
    const go_on_here = () => {
      connection.take_over();
      reload_work(work_id);
    };
    disconnectConfirm(go_on_here, leave);
  });
  socket.on('svr_coll_user_eliminated', async ({ eliminated_code }) => {
    const { has_unsent_edits } = session;
    session.end();
    if (eliminated_code === CollRemovalReason.InviteUrlExpire) {
      app_store.dispatch(show_toast({ content: 'coll/invite_url_expire', type: 'notice' }));
      set_state({ is_coll_work: false });
      init_timed_save();
    } else {
      const is_deleted = eliminated_code === CollRemovalReason.WorkDel;
      const { project_name, role } = get_project_info();
      // What the author still saves becomes a new work: the deleted one would come back with the shared document.
      if (is_deleted && role === CollRole.Author && session.is_open()) {
        if (is_user_saving()) return keep_deleted_work();
        set_project_info(new_project_info({ project_name }));
      }
      // A collaborator cannot save them in any other way.
      if (has_unsent_edits) await offer_local_save('coll/unsent_changes/not_shared');
      eliminatedConfirm(is_deleted ? 'coll/work_delete_msg' : 'coll/user_delete_msg');
    }
  });
}
