import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import type { SaveRequest } from '#document/save_request.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { is_unsave_tpx } from '#files/save/saved_mark.ts';
import { is_at_work } from '#runtime/control/run_control.ts';

export const is_saved_to_cloud = () => Boolean(app_store.get_state().project_state.work_id) && !is_unsave_tpx();

/** Saves the work to the cloud, and shows the dialog if that succeeds, and no game was begun meanwhile. */
export async function show_after_save(dialog_type: string, entry?: SaveRequest['entry']) {
  if ((await save_to_cloud({ entry })) && !is_at_work()) app_store.dispatch(show_dialog({ dialog_type }));
}
