import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { action_set_socket_status } from '#document/theatre/theatre_actions.ts';
import { start_work } from '#runtime/control/run_control.ts';
import { run_hooks } from '#runtime/control/run_hooks.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { handle_ranking_result, hide_ranking } from '../ranking/ranking.ts';
import { create_cloud_domain_functions } from './cloud_functions.ts';
import { change_cloud_list, cloud_session, get_cv_specs, set_cloud_value } from './cloud_session.ts';
import { CloudVariableSocket } from './cloud_variable_socket.ts';

/** The socket of a start that waits for the service's values. */
let joining: CloudVariableSocket | undefined;

const id_of = (cvid: string) => Object.values(cloud_variable_records()).find((one) => String(one.cvid) === cvid)?.id;
const show_status = (status?: 'disconnect' | 'reconnect') => app_store.dispatch(action_set_socket_status(status));

function start_locally(reason: 'not_signed_in' | 'not_saved' | 'other') {
  app_store.dispatch(show_toast({ content: `cloud_variable/fail/${reason}`, timeout: 4000 }));
  start_work();
  if (reason === 'not_signed_in') void ask_to_sign_in();
}

function join(work_id: string, authorization_type: number) {
  const host = get_client_config().wss_cloud_storage_api;
  const socket = new CloudVariableSocket(
    { host, work_id, authorization_type },
    {
      on_join_success(values) {
        for (const { id, cvid } of Object.values(cloud_variable_records())) {
          const value = values.get(String(cvid));
          if (value !== undefined) cloud_session.values.set(id, value);
        }
        // After a reconnection the program starts again, with the service's values.
        if (!joining) return get_vorn().get_runtime_manager().restart();
        joining = undefined;
        cloud_session.socket = socket;
        start_work();
      },
      on_join_failed(reason) {
        cloud_session.socket = undefined;
        if (!joining) return show_status('disconnect');
        joining = undefined;
        // Only the service knows that the session has ended.
        start_locally(reason === 'auth_error' ? 'not_signed_in' : 'other');
      },
      on_variable(cvid, value) {
        const id = id_of(cvid);
        if (id && !joining) set_cloud_value(get_vorn(), id, value);
      },
      on_list_actions(cvid, actions) {
        const id = id_of(cvid);
        if (id && !joining) change_cloud_list(get_vorn(), id, actions);
      },
      on_ranking: handle_ranking_result,
      on_status: show_status,
    },
  );
  joining = socket;
}

/** The program always starts: with the service's values, or with local ones and a notice. */
export function start_with_cloud_values() {
  if (joining || cloud_session.socket) return;
  const { userinfo_state, project_state } = app_store.get_state();
  const { auth_type } = userinfo_state;
  if (auth_type === undefined && is_desktop_offline_mode()) start_locally('other');
  else if (auth_type === undefined) start_locally('not_signed_in');
  else if (project_state.work_id) join(project_state.work_id, auth_type);
  else start_locally('not_saved');
}

function stop_cloud_variables() {
  (joining ?? cloud_session.socket)?.close_socket();
  joining = undefined;
  cloud_session.socket = undefined;
  cloud_session.values.clear();
  if (app_store.get_state().theatre_state.socket_status) show_status(undefined);
}

export function init_cloud_variables() {
  function_groups.add({ cloud_variables: create_cloud_domain_functions });
  run_hooks.add({ cloud_variables: { variables: get_cv_specs, stop: hide_ranking, end: stop_cloud_variables } });
  project_hooks.add({ cloud_run: { close: stop_cloud_variables } });
  // A reload ends the run, too.
  addEventListener('pagehide', () => cloud_session.socket?.flush());
}
