import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

/** The local services stand in for neither the phone player nor the packager. Then the user is told. */
export function is_missing_here(service: 'phone_preview' | 'convert_to_exe') {
  const is_missing = Boolean(get_client_config().uses_local_services);
  if (is_missing) app_store.dispatch(show_toast({ content: `missing_service/${service}`, type: 'notice' }));
  return is_missing;
}
