import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';

/** Works in the cloud belong to an account; without one they are saved to files of this computer. */
export const uses_cloud = () => app_store.get_state().userinfo_state.is_login && !is_desktop_offline_mode();
