import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';

const TOLD = 'told_damaged_file';

/** Stays until the user closes it, and does not come back: the services name the file as long as they run. */
export function tell_damaged_data() {
  const { damaged_file } = get_client_config();
  if (!damaged_file || page_storage.get(TOLD) === damaged_file) return;
  app_store.dispatch(
    show_snackbar({
      title: 'cloud/damaged/title',
      content: 'cloud/damaged/content',
      type: 'common',
      timeout: false,
      on_close: () => page_storage.set(TOLD, damaged_file),
    }),
  );
}
