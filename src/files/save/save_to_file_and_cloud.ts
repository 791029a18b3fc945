import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { export_save, get_remembered_file } from './export_save.ts';
import { action_send_save_request, type SaveRequest } from './save_actions.ts';
import { saves_to_cloud } from './saves_to_cloud.ts';

const warning = { size: 20, id: '#iconalert_warningx' };

/** Other saves may end meanwhile: only the outcome of the entry's own one is told. */
function tell_outcome(entry: string, location: string) {
  const listen = (is_saved: boolean) => (ended_entry?: string) => {
    if (ended_entry !== entry) return;
    app_events.off('save_success', on_success);
    app_events.off('save_error', on_error);
    const notice = is_saved
      ? { content: 'project/client/success_save_cloud_and_save', type: 'success' }
      : { content: 'project/client/failed_save_cloud_and_save', type: 'custom', vxicon_props: warning };
    app_store.dispatch(show_toast({ ...notice, content_value: { location } }));
  };
  const [on_success, on_error] = [listen(true), listen(false)];
  app_events.on('save_success', on_success);
  app_events.on('save_error', on_error);
}

/** Saves to the cloud, and before that over the file that the desktop application remembers. One notice tells of both. */
export async function save_to_file_and_cloud(request: SaveRequest) {
  const entry = request.entry ?? 'file_and_cloud';
  const has_file = get_remembered_file() && (await export_save(true, !saves_to_cloud()));
  if (has_file && saves_to_cloud()) tell_outcome(entry, get_fs_helper()?.get_file_name() ?? '');
  app_store.dispatch(
    action_send_save_request({
      is_save_as: false,
      has_next_step: false,
      ...request,
      entry,
      show_toast_on_success: request.show_toast_on_success && !has_file,
    }),
  );
}
