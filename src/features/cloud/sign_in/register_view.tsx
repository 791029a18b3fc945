import { useState } from 'react';
import { AgreementCheckbox, CodeField, CodeHint, Field, Submit, ViewLink } from './form_parts.tsx';
import { SignInView, useSignIn } from './sign_in_context.ts';
import { get_sign_in_message as message } from './sign_in_messages.ts';
import { register_account } from './sign_in_requests.ts';
import { rules, useForm } from './use_form.ts';

/** A new account is signed in at once, which closes the dialog. */
export function RegisterPanel() {
  const [is_agreed, set_is_agreed] = useState(false);
  const { phone, on_signed_in } = useSignIn();
  const form = useForm({
    known_phone: phone,
    is_complete: ({ phone, password, sms_code }) => Boolean(phone && sms_code) && password.length >= 6 && is_agreed,
    checks: [rules.phone, rules.sms_code],
    request: ({ phone, password, sms_code }) => register_account(phone, password, sms_code),
    on_success: on_signed_in,
  });
  return (
    <>
      <h2>{message('new_user_sign_up')}</h2>
      <Field
        form={form}
        name="phone"
        label="placeholder/mobile_phone"
        report="注册手机号"
        maxLength={100}
        autoComplete="tel"
        autofocus={!form.values.phone}
      />
      <Field
        form={form}
        name="password"
        label="placeholder/password_n_tip"
        report="注册设置密码"
        autoComplete="new-password"
        leave_rule={rules.password}
        autofocus={Boolean(form.values.phone)}
      />
      <CodeField form={form} purpose="register" />
      <CodeHint />
      <Submit form={form} text="register" report="注册完成" />
      <AgreementCheckbox form={form} is_agreed={is_agreed} onCheckChange={set_is_agreed} />
      <footer>
        <ViewLink to={SignInView.LOGIN} text="back_to_login" />
      </footer>
    </>
  );
}
