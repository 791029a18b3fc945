import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_top_origin, is_in_iframe } from '#app/url/url_params.ts';

let client: typeof import('@sentry/browser') | undefined;

/** Loads the error-tracking client; without a configured project nothing is tracked. */
export async function init_error_tracker() {
  const { error_tracking_dsn: dsn, env: environment } = get_client_config();
  if (!dsn) return;
  const loaded = await import('@sentry/browser');
  loaded.init({ dsn, environment });
  client = loaded;
}

export function set_error_tracker_user(id: string, username: string) {
  client?.setUser({ id, username });
}

export function capture_exception(error: string | Record<string, unknown> | Error) {
  if (!client) return;
  const fields: Record<string, unknown> = typeof error === 'string' ? { message: error } : { ...error };
  if (is_in_iframe()) fields.parentUrl ??= get_top_origin();
  const { work_id } = app_store.get_state().project_state;
  if (work_id) fields.work_id = work_id;
  client.captureException(error instanceof Error ? error : fields, { extra: fields });
}
