import './sign_in_dialog.css';
import { useState } from 'react';
import { ZuiDialog } from '#ui_kit/dialogs/zui_dialog.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import type { AccountInfo } from '../account/velmora_auth.ts';
import { ForgetPasswordPanel } from './forget_password_view.tsx';
import { LoginView } from './login_view.tsx';
import { RegisterPanel } from './register_view.tsx';
import { SignInContext, SignInView } from './sign_in_context.ts';
import { set_sign_in_language } from './sign_in_messages.ts';

type SignInDialogProps = {
  language: string;
  disableThirdParty: boolean;
  code_hint?: string;
  /** By whichever way, registration included. */
  on_signed_in(account: AccountInfo): void;
  on_close(): void;
  reportMethod(name: string): void;
};

const VIEW_NAMES = {
  [SignInView.REGISTER]: '注册',
  [SignInView.LOGIN]: '登录',
  [SignInView.FORGET_PASSWORD]: '找回密码',
};

/** Signs in, registers, or resets a password. A view that is left forgets what was typed in it, but for the phone number. */
export function SignInDialog({
  language,
  disableThirdParty,
  code_hint,
  on_signed_in,
  on_close,
  reportMethod,
}: SignInDialogProps) {
  const [view, set_view] = useState<SignInView>(SignInView.LOGIN);
  const [smsTimeStamp, set_sms_time_stamp] = useState(0);
  const [phone, keep_phone] = useState('');
  const text = useText();
  set_sign_in_language(language);
  const shared = {
    smsTimeStamp,
    phone,
    keep_phone,
    code_hint,
    on_signed_in,
    report: reportMethod,
    on_code_sent: () => set_sms_time_stamp(Date.now()),
    switch_view(next: SignInView) {
      reportMethod(`用户信息-${VIEW_NAMES[view]}`);
      set_view(next);
    },
  };
  return (
    <ZuiDialog
      show
      className="sign-in"
      top="center"
      centerShowUp
      maskClose={false}
      closeBtn
      closeLabel={text(sign_names.close)}
      closeAnimation={false}
      header={null}
      footer={null}
      onClose={on_close}
    >
      <SignInContext value={shared}>
        {view === SignInView.LOGIN && <LoginView disableThirdParty={disableThirdParty} />}
        {view === SignInView.REGISTER && <RegisterPanel />}
        {view === SignInView.FORGET_PASSWORD && <ForgetPasswordPanel />}
      </SignInContext>
      <div id="captcha_container" />
    </ZuiDialog>
  );
}
