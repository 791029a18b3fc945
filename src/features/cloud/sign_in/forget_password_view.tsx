import { useState } from 'react';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { ZuiIcon } from '#ui_kit/icons/zui_icon.tsx';
import { CodeField, CodeHint, Field, Submit, ViewLink } from './form_parts.tsx';
import { SignInView, useSignIn } from './sign_in_context.ts';
import { get_sign_in_message as message } from './sign_in_messages.ts';
import { get_reset_ticket, reset_password } from './sign_in_requests.ts';
import { rules, useForm } from './use_form.ts';

function ResetVerifyForm({ on_ticket }: { on_ticket(ticket: string): void }) {
  const form = useForm({
    known_phone: useSignIn().phone,
    is_complete: ({ phone, sms_code }) => Boolean(phone && sms_code),
    checks: [rules.phone, rules.sms_code],
    request: ({ phone, sms_code }) => get_reset_ticket(phone, sms_code),
    on_success: on_ticket,
  });
  return (
    <>
      <p className="sign-in-tip">{message('forget_password/verify')}</p>
      <Field
        form={form}
        name="phone"
        label="placeholder/mobile_phone"
        report="重置手机号"
        maxLength={100}
        autoComplete="tel"
        autofocus
      />
      <CodeField form={form} purpose="reset" />
      <CodeHint />
      <Submit form={form} text="next" report="重置下一步" />
    </>
  );
}

function ResetPasswordForm({ ticket, on_done }: { ticket: string; on_done(): void }) {
  const form = useForm({
    is_complete: ({ password, password_confirm }) => Boolean(password && password_confirm),
    checks: [rules.confirmation, rules.new_password],
    request: ({ password, password_confirm }) => reset_password(ticket, password, password_confirm),
    on_success: on_done,
  });
  const field = { form, report: '重置设置密码', autoComplete: 'new-password' };
  return (
    <>
      <p className="sign-in-tip">{message('reset_password_tip')}</p>
      <Field {...field} name="password" label="error/password/format" leave_rule={rules.new_password} autofocus />
      <Field {...field} name="password_confirm" label="placeholder/password_confirm" leave_rule={rules.confirmation} />
      <Submit form={form} text="finish" report="重置完成" />
    </>
  );
}

function ResetSuccessPanel() {
  const { switch_view } = useSignIn();
  return (
    <div className="sign-in-success">
      <ZuiIcon id="#zui_iconicon_chenggong" size={92} />
      <h2>{message('forget_password/success')}</h2>
      <p className="sign-in-tip">{message('forget_password/login_notice')}</p>
      <ZuiButton size="lg" width="100%" dataReport="用户信息-去登录" onClick={() => switch_view(SignInView.LOGIN)}>
        {message('go_to_login')}
      </ZuiButton>
    </div>
  );
}

/** Proves the phone number, then takes a new password. It signs nobody in. */
export function ForgetPasswordPanel() {
  const [ticket, set_ticket] = useState('');
  const [is_done, set_is_done] = useState(false);
  if (is_done) return <ResetSuccessPanel />;
  return (
    <>
      <h2>{message('reset_password')}</h2>
      {ticket ? (
        <ResetPasswordForm ticket={ticket} on_done={() => set_is_done(true)} />
      ) : (
        <ResetVerifyForm on_ticket={set_ticket} />
      )}
      <footer>
        <ViewLink to={SignInView.LOGIN} text="back_to_login" />
      </footer>
    </>
  );
}
