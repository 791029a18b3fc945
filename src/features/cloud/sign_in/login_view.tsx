import { useState } from 'react';
import { ZuiIcon } from '#ui_kit/icons/zui_icon.tsx';
import { ZuiToast } from '#ui_kit/notices/zui_toast.tsx';
import { type Agreement, AgreementCheckbox, CodeField, CodeHint, Field, Submit, ViewLink } from './form_parts.tsx';
import { SignInView, useSignIn } from './sign_in_context.ts';
import { get_sign_in_message as message } from './sign_in_messages.ts';
import { login_by_password, login_by_sms } from './sign_in_requests.ts';
import { start_third_party_login, type ThirdParty } from './third_party_login.ts';
import { rules, useForm } from './use_form.ts';

function PasswordLoginForm(agreement: Agreement) {
  const form = useForm({
    is_complete: ({ phone, password }) => Boolean(phone && password) && agreement.is_agreed,
    checks: [rules.password],
    request: ({ phone, password }) => login_by_password(phone, password),
    on_success: useSignIn().on_signed_in,
    empties_password: true,
  });
  return (
    <>
      <Field
        form={form}
        name="phone"
        label="placeholder/username"
        report="输入账号"
        maxLength={100}
        autoComplete="username"
        autofocus
      />
      <Field
        form={form}
        name="password"
        label="placeholder/password"
        report="输入账号密码"
        autoComplete="current-password"
      />
      <Submit form={form} text="login" report="密码登录" />
      <AgreementCheckbox form={form} {...agreement} />
    </>
  );
}

function SmsLoginForm(agreement: Agreement) {
  const form = useForm({
    is_complete: ({ phone, sms_code }) => Boolean(phone && sms_code) && agreement.is_agreed,
    checks: [rules.phone, rules.sms_code],
    request: ({ phone, sms_code }) => login_by_sms(phone, sms_code),
    on_success: useSignIn().on_signed_in,
  });
  return (
    <>
      <Field
        form={form}
        name="phone"
        label="placeholder/mobile_phone"
        report="输入手机号"
        maxLength={11}
        autoComplete="tel"
        autofocus
      />
      <CodeField form={form} purpose="login" />
      <CodeHint />
      <Submit form={form} text="login" report="短信登录" />
      <AgreementCheckbox form={form} {...agreement} />
    </>
  );
}

const TABS = { sign_in_with_password: PasswordLoginForm, sign_in_with_sms: SmsLoginForm };
type LoginMode = keyof typeof TABS;

const THIRD_PARTIES = [
  { kind: 'wechat', name: 'WeChat', icon: '#zui_iconweixin', report: '用户信息-微信登录' },
  { kind: 'qq', name: 'QQ', icon: '#zui_iconQQ1', report: '用户信息-QQ登录' },
] as const;

export function LoginView({ disableThirdParty }: { disableThirdParty: boolean }) {
  const { on_signed_in } = useSignIn();
  const [mode, set_mode] = useState<LoginMode>('sign_in_with_password');
  const [is_agreed, set_is_agreed] = useState(false);
  function choose(tab: LoginMode) {
    if (tab !== mode) set_is_agreed(false);
    set_mode(tab);
  }
  function sign_in_with(kind: ThirdParty) {
    if (is_agreed) start_third_party_login(kind, on_signed_in);
    else
      ZuiToast.custom({
        colorType: 'dark',
        content: '请阅读并同意用户协议、隐私协议、儿童隐私保护协议',
        uniqueType: 'agreement',
      });
  }
  const Form = TABS[mode];
  return (
    <>
      <div className="sign-in-tabs" role="tablist">
        {(Object.keys(TABS) as LoginMode[]).map((tab) => (
          <button key={tab} type="button" role="tab" aria-selected={tab === mode} onClick={() => choose(tab)}>
            {message(tab)}
          </button>
        ))}
      </div>
      <Form is_agreed={is_agreed} onCheckChange={set_is_agreed} />
      <footer>
        {!disableThirdParty && (
          <div className="sign-in-others">
            {THIRD_PARTIES.map(({ kind, name, icon, report }) => (
              <button
                key={kind}
                type="button"
                aria-label={name}
                data-report-click={report}
                onClick={() => sign_in_with(kind)}
              >
                <ZuiIcon id={icon} size={37} />
              </button>
            ))}
          </div>
        )}
        <ViewLink to={SignInView.FORGET_PASSWORD} text="find_password" />
        <hr />
        <ViewLink to={SignInView.REGISTER} text="sign_up_account" />
      </footer>
    </>
  );
}
