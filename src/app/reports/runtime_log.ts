import { is_online } from '#app/http/check_online.ts';
import { app_store } from '#app/store/app_store.ts';
import { report_runtime_log_event } from './analytics.ts';

type OpenWork = { project_id?: string; project_url?: string };
let get_open_work = (): OpenWork => ({});

/** Tells the log how to find out which work is open. */
export function connect_open_work(get: () => OpenWork) {
  get_open_work = get;
}

/** Reports a failure of the editor itself. Without a network it is dropped: it would only tell of the network. */
export function report_runtime_log(type: string, error: unknown, level = 'ERROR') {
  if (!is_online()) return;
  const [message, stack] = error instanceof Error ? [error.message, error.stack] : [error, undefined];
  const { project_id, project_url } = get_open_work();
  const { user_id } = app_store.get_state().userinfo_state;
  report_runtime_log_event(type, level, message, stack, { user_id, work_id: project_id, work_url: project_url });
}
