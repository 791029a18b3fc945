import { has_user, with_user } from '#app/ask_to_sign_in.ts';
import { was_told } from '#app/http/told_errors.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { CollRole } from '#coll';
import { fetch_user_info } from '#features/cloud/account_session.ts';
import { open_agreement_dialog } from '#features/cloud/agreement/open_agreement_dialog.tsx';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { is_saved_to_cloud, show_after_save } from './show_after_save.ts';

const tell_bad_network = (error?: unknown) =>
  void (was_told(error) || app_store.dispatch(show_toast({ content: 'bad_network_notice' })));

function onSignSuccess() {
  app_store.dispatch(show_toast({ content: '恭喜你成功签订协议，可以发布作品啦', disable_intl: true }));
  app_store.dispatch(action_set_user_info_state({ has_signed: true }));
}

/** A sign-in does not tell, so the service is asked when it is first needed. Without an answer the user knows why. */
async function has_signed_agreement() {
  const known = app_store.get_state().userinfo_state.has_signed;
  if (known !== undefined) return known;
  const has_signed = await with_user(fetch_user_info).then((user) => user.has_signed, tell_bad_network);
  app_store.dispatch(action_set_user_info_state({ has_signed }));
  return has_signed;
}

/** Leads the author to the release dialog. Whoever has to sign the community agreement first asks again afterwards. */
export async function publish(open_release_directly: boolean) {
  if (app_store.get_state().project_state.role !== CollRole.Author) return;
  if (!(await has_user())) return;
  const has_signed = await has_signed_agreement();
  if (has_signed === undefined) return;
  if (!has_signed)
    return open_agreement_dialog({ onSignSuccess, onSignError: tell_bad_network }).catch(tell_bad_network);
  if (is_save_running()) return;
  if (open_release_directly || is_saved_to_cloud()) app_store.dispatch(show_dialog({ dialog_type: 'release' }));
  else await show_after_save('release', 'publish_btn');
}
