import { get_client_config } from '#app/config/client_config.ts';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_events } from '#app/events/app_events.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { useText } from '#ui_kit/use_text.ts';
import type { AccountInfo } from '../account/velmora_auth.ts';
import { action_set_user_info_state, LoginType } from '../userinfo_state.ts';
import { SignInDialog } from './sign_in_dialog.tsx';
import { has_third_party_login } from './third_party_login.ts';

const close = () => app_store.dispatch(close_dialog({ dialog_type: 'sign_in' }));

function sign_in({ id, nickname, avatar_url }: AccountInfo) {
  // Whoever needs `has_signed` next reads it from the server.
  const user = { user_id: String(id), nickname, avatar: avatar_url, has_signed: undefined };
  app_store.dispatch(action_set_user_info_state({ ...user, auth_type: LoginType.VELMORA, is_login: true }));
  app_events.emit('sign_in_success');
  close();
}

/** The dialog "sign_in". */
export function SignInDialogComponent() {
  const text = useText();
  const hint = `sign_in_dialog/code_hint/${is_desktop_app() ? 'desktop' : 'terminal'}`;
  return (
    <SignInDialog
      language={text('language')}
      disableThirdParty={!has_third_party_login()}
      code_hint={get_client_config().uses_local_services ? text(hint) : undefined}
      on_signed_in={sign_in}
      on_close={close}
      reportMethod={report_click}
    />
  );
}
