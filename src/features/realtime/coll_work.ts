/** Starting, joining and leaving the collaboration on a work. */

import { isAxiosError } from 'axios';
import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { when } from '#app/store/when.ts';
import { sleep } from '#app/utils/sleep.ts';
import { InviteError } from '#coll';
import { get_project_info, get_work_source, open_project_signal } from '#document/project_info.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { cloud_save_hooks } from '#features/cloud/save/cloud_save_hooks.ts';
import { action_fetch_tpx_urls_by_id } from '#files/load/project_fetch_actions.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { get_save_mark, is_unchanged_since } from '#files/save/saved_mark.ts';
import { init_timed_save } from '#files/save/timed_auto_save.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { create_coll_work, join_by_invite_code, leave_coll_work, remove_collaborator } from './coll_http_api.ts';
import { offer_coll_guide } from './guide/coll_first_visit.ts';
import { answer, confirm, offer_local_save, open_new_project } from './session/coll_dialogs.ts';
import { CollSession } from './session/coll_session.ts';
import { editor_page } from './session/editor_page.ts';
import { follow_members } from './session/members.ts';

let session: CollSession | undefined;

/** Ms for a save to bring offline edits to the others. */
const REJOIN_LIMIT = 10_000;

/** Ms without an answer. That a connection is lost may show much later. */
const ANSWER_LIMIT = 5000;

async function renew_if_it_hangs({ connection }: CollSession) {
  const { unanswered } = connection;
  for (let ms = 0; unanswered && connection.unanswered === unanswered; ms += 100) {
    if (ms >= ANSWER_LIMIT) return connection.renew();
    await sleep(100);
  }
}

/** Offline edits reach the work's history, but not the shared document from which it opens: that alone is no success. */
async function share_offline_edits() {
  const needs_connection = () => {
    const { is_coll_work, is_coll_work_connected } = app_store.get_state().project_state;
    // The session may be that of another work, which the user is joining.
    return is_coll_work && !is_coll_work_connected && (!session?.is_open() || session.has_unsent_edits);
  };
  if (session?.is_open()) await renew_if_it_hangs(session);
  if (!needs_connection()) return;
  if (!session?.connection.socket.active) rejoin();
  const { happens, stop } = when(() => !needs_connection());
  await Promise.race([happens, sleep(REJOIN_LIMIT)]);
  stop();
  if (needs_connection()) throw new Error('The co-edited work is offline.');
}
cloud_save_hooks.add({ co_editing: { saved: share_offline_edits, deleted: () => session?.end() } });

const project_origin = (): ProjectOrigin => ({ info: get_project_info(), work_source: get_work_source() });

function start_session(work_id: string, origin: ProjectOrigin, earlier = session) {
  session = new CollSession(work_id, editor_page(work_id, origin, rejoin), earlier);
  follow_members(session);
  return session;
}

/** Connects the open work again, where the user has gone on without the others. */
export function rejoin() {
  if (session?.is_open() && !session.connection.socket.connected) start_session(session.work_id, project_origin());
}

/**
 * Connects to a co-edited work, whose document then takes the place of the open project. When it does not, a co-edited
 * work that is open is joined again.
 */
export async function join_work(work_id: string, origin: ProjectOrigin, signal: AbortSignal) {
  const left = session?.work_id !== work_id && session?.is_open() ? session : undefined;
  const joining = start_session(work_id, origin);
  signal.addEventListener('abort', () => joining.cancel_join(), { once: true });
  const has_opened = await joining.has_opened;
  if (!has_opened && session === joining && left?.is_open()) {
    joining.end();
    start_session(left.work_id, project_origin(), left);
  }
  return has_opened;
}

/** Puts the open project in the place of the document that all co-editors hold. */
export const replace_shared_doc = (business_type: number) => session?.updateServerDoc(true, business_type);

export async function convert_to_coll_work() {
  const project = open_project_signal();
  const { work_id } = app_store.get_state().project_state;
  if (!work_id) return void app_store.dispatch(show_toast({ content: 'coll/delete_fail/no_save' }));
  try {
    await create_coll_work(work_id);
  } catch (error) {
    console.error('The work could not be shared', String(error));
    return show_error_toast('coll/transform_to_coll_work/fail');
  }
  // Impatient, the user may have shared it twice.
  if (project.aborted || app_store.get_state().project_state.is_coll_work) return;
  // Its document is on the way from here on: nothing has been disconnected.
  app_store.dispatch(action_set_project_state({ is_coll_work: true, is_coll_doc_uploading: true }));
  init_timed_save();
  start_session(work_id, project_origin());
}

export const remove_coll_member = (work_id: string, coll_user_id: number) =>
  remove_collaborator(work_id, coll_user_id).catch(() => show_error_toast('coll/delete_user_fail'));

export async function exit_coll_work(work_id: string) {
  const project = open_project_signal();
  const leaving = session;
  // The service cuts the line before it answers, as if it were lost. Nobody is told of one that is cut here.
  leaving?.connection.socket.disconnect();
  // Who is leaving finds no "Leave" to press again.
  app_store.dispatch(action_set_project_state({ coll_users: [] }));
  try {
    await leave_coll_work(work_id);
  } catch {
    // While it was slow, the user may have connected again: that session has its own ways back.
    if (!project.aborted && session === leaving) leaving?.connection.socket.connect();
    return show_error_toast('coll/exit_fail');
  }
  // The user may have gone on with another project.
  if (project.aborted) return;
  const has_unsent_edits = session?.has_unsent_edits;
  session?.end();
  if (has_unsent_edits) await offer_local_save('coll/unsent_changes/not_shared');
  open_new_project();
}

/** For a typed code. Whoever would rather stay with the open project is asked first, and becomes no member. */
export const join_by_typed_code = (code: string) =>
  after_unsaved_question(() => void join_coll_work_by_invite(code, true));

/** Opens the work of an invite and tells whether there is one; if not, the user hears why. `by_code`: it was typed. */
export async function join_coll_work_by_invite(invite_code: string, by_code = false) {
  const mark = get_save_mark();
  try {
    const id = await join_by_invite_code(invite_code);
    const open = () => app_store.dispatch(action_fetch_tpx_urls_by_id({ id }));
    // Of what was edited meanwhile, nobody has asked.
    if (is_unchanged_since(mark)) open();
    else after_unsaved_question(open);
    return true;
  } catch (error) {
    const refusal = isAxiosError(error) && error.response?.data?.data;
    if (refusal) explain_refusal(refusal, invite_code, by_code);
    return false;
  }
}

async function join_after_sign_in(invite_code: string) {
  if ((await ask_to_sign_in()) && (await join_coll_work_by_invite(invite_code)))
    app_events.once('load_tpx_success', offer_coll_guide);
}

function explain_refusal(refusal: { error_code: string; error_message: string }, code: string, by_code: boolean) {
  const btn_right = answer('coll/ok');
  switch (refusal.error_code) {
    case InviteError.Invalid: {
      // Local services cannot tell an expired code from a mistyped one or another computer's.
      const typed = get_client_config().uses_local_services ? 'unknown_code' : 'invite_code_error';
      const tip = `coll/add_coll/${by_code ? typed : 'invite_url_error'}`;
      return confirm({ title: 'coll/invite_url/enter_fail', tip, btn_right });
    }
    case InviteError.Full:
      return confirm({ title: 'coll/enter_coll_fail', tip: 'coll/user_limit', btn_right });
    case InviteError.SignedOut:
      return void join_after_sign_in(code);
    default:
      app_store.dispatch(show_toast({ content: refusal.error_message, type: 'error', disable_intl: true }));
  }
}
