import { ask_to_sign_in, SignedOut } from '#app/ask_to_sign_in.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_events } from '#app/events/app_events.ts';
import { http_request } from '#app/http/http_client.ts';
import { desktop_version_tag, get_visit_source, report_start, set_report_user_id } from '#app/reports/analytics.ts';
import { set_error_tracker_user } from '#app/reports/error_tracker.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { action_load_tpx_json } from '#files/load/project_load_actions.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { get_auth_service, NOT_LOGIN } from './auth_service.ts';
import { action_set_user_info_state, LoginType, SIGNED_OUT } from './userinfo_state.ts';

type UserDetails = {
  id: number;
  nickname: string;
  avatar_url: string;
  has_signed: boolean;
  /** Some servers say 1 for yes and 2 for no. */
  has_seen_primary_course: boolean | number;
};

const tell_bad_network = () => show_error_toast('bad_network_notice');

let starting: Promise<void> | undefined;

/** Resolves when the account SDK is ready. After a failed load the next call tries again. */
export function init_account() {
  const service = get_auth_service();
  starting ??= service
    .init()
    .then(() => service.initYrra(get_client_config().api.pid, 'tavlon'))
    .catch((error) => {
      starting = undefined;
      throw error;
    });
  return starting;
}

/** Asks the account service whether someone is signed in, and else the user to do so: the guard of what needs a user. */
export async function check_login() {
  try {
    await init_account();
    await get_auth_service().checkAuthLogin();
    return true;
  } catch (error) {
    if ((error as Error).message === NOT_LOGIN) return ask_to_sign_in();
    tell_bad_network();
    return false;
  }
}

export async function fetch_user_info() {
  const url = `${get_client_config().api.host}/web/users/details`;
  // The service has no body for somebody whom it does not know.
  const details = await http_request<UserDetails | ''>({ url, withCredentials: true });
  if (!details) throw new SignedOut();
  const { id, nickname, avatar_url, has_signed } = details;
  const has_seen_primary_course = Number(details.has_seen_primary_course) === 1;
  return { user_id: String(id), nickname, avatar: avatar_url, has_signed, has_seen_primary_course };
}

/** Any failure counts as signed out. */
export async function refresh_user_info(report = false, toast = false): Promise<void> {
  const { user_id } = app_store.get_state().userinfo_state;
  const user = await fetch_user_info().catch(() => undefined);
  const shown_id = app_store.get_state().userinfo_state.user_id;
  // Somebody has signed in or out since, and a slow answer does not know of it.
  if (shown_id !== user_id && shown_id !== user?.user_id) return refresh_user_info(report, toast);
  app_store.dispatch(
    action_set_user_info_state(user ? { ...user, is_login: true, auth_type: LoginType.VELMORA } : SIGNED_OUT),
  );
  if (report && is_desktop_app()) {
    const source = { channel: get_visit_source(document.referrer), version: desktop_version_tag() };
    report_start({ user_id: user?.user_id ?? '0', is_login: user ? 1 : 0, ...source });
  }
  if (!user) return;
  if (toast) app_store.dispatch(show_toast({ content: 'sign_in_dialog/login_success', type: 'success' }));
  if (!app_store.get_state().dialog_state.display.sign_in) return;
  // On a slow network the user has been asked to sign in before this answer came.
  app_events.emit('sign_in_success');
  app_store.dispatch(close_dialog({ dialog_type: 'sign_in' }));
}

/** A co-edited work cannot stay open without its user; any other does. */
export async function logout() {
  try {
    await init_account();
    await get_auth_service().logout();
    app_store.dispatch(action_set_user_info_state(SIGNED_OUT));
    if (!app_store.get_state().project_state.is_coll_work) return;
    app_store.dispatch(action_load_tpx_json({ tpx_json: get_new_project_tpx() }));
  } catch {
    tell_bad_network();
  }
}

/** Lets reports name the user who is signed in, and other windows show them: a browser has one user at a time. */
export function watch_user_changes() {
  const windows = new BroadcastChannel('user');
  let known_id = '';
  let is_behind = false;
  function catch_up() {
    // The server knows a co-editor by the user with whom the connection began.
    if (!is_behind || app_store.get_state().project_state.is_coll_work) return;
    is_behind = false;
    void refresh_user_info();
  }
  app_store.subscribe(() => {
    catch_up();
    const { user_id, nickname } = app_store.get_state().userinfo_state;
    if (user_id === known_id) return;
    known_id = user_id;
    windows.postMessage(user_id);
    set_error_tracker_user(user_id, nickname);
    set_report_user_id(user_id);
  });
  windows.onmessage = ({ data }) => {
    is_behind = data !== known_id;
    catch_up();
  };
}
