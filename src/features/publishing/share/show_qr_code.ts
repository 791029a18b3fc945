import { has_user, with_user } from '#app/ask_to_sign_in.ts';
import { was_told } from '#app/http/told_errors.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { generate_tpxc } from '#document/builders/generate_tpxc.ts';
import { one_at_a_time } from '#document/one_at_a_time.ts';
import { open_project_signal } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { forget_lost_uploads } from '#features/cloud/save/lost_uploads.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { is_missing_here } from '../is_missing_here.ts';
import { prepare_upload } from '../prepare_upload.ts';
import { show_after_save } from '../show_after_save.ts';

/** The phone preview: uploads a compiled copy of the work, saves the work and shows the QR code of that copy. */
export const show_qr_code = one_at_a_time(async () => {
  const { dispatch } = app_store;
  if (is_save_running() || is_missing_here('phone_preview')) return;
  if (!(await has_user())) return;
  dispatch(show_toast({ content: 'saving_tip' }));
  const project = open_project_signal();
  try {
    await forget_lost_uploads();
    const upload = prepare_upload(generate_tpxc());
    const tpxc_url = await with_user(() => upload());
    if (project.aborted) return;
    dispatch(action_set_project_state({ tpxc_url }));
    await show_after_save('qrcode');
  } catch (error) {
    console.warn('The phone preview failed', error);
    if (!was_told(error)) dispatch(show_toast({ content: 'upload_error/network_error', type: 'error' }));
  }
});
