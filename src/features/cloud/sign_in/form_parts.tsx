import { type ReactNode, useEffect, useRef, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { open_url } from '#app/utils/navigation.ts';
import { to_usual_width } from '#app/utils/texts.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { ZuiCheckbox } from '#ui_kit/inputs/zui_checkbox.tsx';
import { ZuiInput, type ZuiInputProps } from '#ui_kit/inputs/zui_input.tsx';
import { ZuiSpinner } from '#ui_kit/progress/zui_spinner.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { SignInView, useSignIn } from './sign_in_context.ts';
import type { FieldName } from './sign_in_errors.ts';
import { get_sign_in_message as message, type SignInMessage } from './sign_in_messages.ts';
import { type SmsPurpose, send_sms_code } from './sign_in_requests.ts';
import { type Form, type Rule, rules } from './use_form.ts';

const RESEND_SECONDS = 60;

const AGREEMENTS = [
  ['《用户协议》', '_userserviceProtocol'],
  ['《隐私协议》', '_privacyProtocol'],
  ['《儿童隐私保护协议》', '_childrenPrivacyProtectProtocol'],
];

export function ViewLink({ to, text }: { to: SignInView; text: SignInMessage }) {
  const { switch_view } = useSignIn();
  return (
    <button type="button" className="sign-in-link" onClick={() => switch_view(to)}>
      {message(text)}
    </button>
  );
}

/** Keeps its room while empty, so that nothing moves under the pointer. */
const ErrorLine = ({ error }: { error?: SignInMessage }) => (
  <div className="sign-in-error" role="alert">
    {error && message(error)}
    {error === 'error/phone/unregisterd' && <ViewLink to={SignInView.REGISTER} text="register_now" />}
    {error === 'error/phone/registered' && <ViewLink to={SignInView.LOGIN} text="login_now" />}
  </div>
);

type FieldProps = Pick<ZuiInputProps, 'maxLength' | 'autofocus' | 'autoComplete'> & {
  form: Form;
  name: FieldName;
  label: SignInMessage;
  /** Reported when the field is left. */
  report?: string;
  /** Checked when the field is left with a text in it. */
  leave_rule?: Rule;
  /** Stands in the field, in place of the clear button. */
  children?: ReactNode;
};

export function Field({ form, name, label, report, leave_rule, children, ...input }: FieldProps) {
  const shared = useSignIn();
  const text = useText();
  const is_password = name.startsWith('password');
  function leave() {
    if (report) shared.report(`用户信息-${report}`);
    if (leave_rule && form.values[name]) form.set_error(name, leave_rule(form.values));
  }
  return (
    <div className="sign-in-field">
      <ZuiInput
        {...input}
        size="lg"
        type={is_password ? 'password' : 'text'}
        placeholder={message(label)}
        value={form.values[name]}
        isError={Boolean(form.errors[name])}
        clearBtn={!children}
        clearLabel={text(sign_names.clear)}
        getInputEl={(element) => Object.assign(form.inputs, { [name]: element })}
        onChange={({ currentTarget }) => {
          // Phone numbers, codes and account names have no wide signs; a password may.
          const value = is_password ? currentTarget.value : to_usual_width(currentTarget.value);
          form.type(name, value);
          if (name === 'phone') shared.keep_phone(value);
        }}
        onEnterDown={form.submit}
        onBlur={leave}
      />
      {children}
      <ErrorLine error={form.errors[name]} />
    </div>
  );
}

/** Whole seconds until the next code may be asked for. */
function useCountdown(sent_at: number) {
  const [, set_tick] = useState(0);
  const left = Math.max(0, Math.ceil(RESEND_SECONDS - (Date.now() - sent_at) / 1000));
  const is_running = left > 0;
  useEffect(() => {
    if (!is_running) return;
    const timer = setInterval(() => set_tick((tick) => tick + 1), 1000);
    return () => clearInterval(timer);
  }, [is_running]);
  return left;
}

const CODE_REPORTS = { login: '登录验证码', register: '注册验证码', reset: '重置验证码' };

export function CodeField({ form, purpose }: { form: Form; purpose: SmsPurpose }) {
  const { smsTimeStamp, on_code_sent } = useSignIn();
  const seconds = useCountdown(smsTimeStamp);
  const asked_for = useRef<string>(undefined);
  async function send() {
    const { phone } = form.values;
    // The second click of a double click would be refused as too frequent, as if there were no code.
    if (asked_for.current === phone) return;
    asked_for.current = phone;
    const is_sent = await form.attempt([rules.phone], () => send_sms_code(phone, purpose));
    asked_for.current = undefined;
    if (!is_sent) return;
    on_code_sent();
    form.inputs.sms_code?.focus();
  }
  const report = CODE_REPORTS[purpose];
  return (
    <Field
      form={form}
      name="sms_code"
      label="placeholder/code"
      maxLength={10}
      autoComplete="off"
      report={purpose === 'register' ? report : undefined}
    >
      <button
        type="button"
        className="sign-in-link sign-in-get-code"
        disabled={seconds > 0}
        data-report-click={`用户信息-${report}`}
        onClick={send}
      >
        {message('btn_code')}
        {seconds > 0 && `(${seconds})`}
      </button>
    </Field>
  );
}

export function CodeHint() {
  const { code_hint } = useSignIn();
  return code_hint && <p className="sign-in-hint">{code_hint}</p>;
}

export const Submit = ({ form, text, report }: { form: Form; text: SignInMessage; report: string }) => (
  <>
    <ErrorLine error={form.errors.other} />
    <ZuiButton
      size="lg"
      width="100%"
      aria-label={message(text)}
      aria-busy={form.isRequesting}
      disable={!form.can_submit}
      dataReport={`用户信息-${report}`}
      onClick={form.submit}
    >
      {form.isRequesting ? <ZuiSpinner size={18} /> : message(text)}
    </ZuiButton>
  </>
);

export type Agreement = { is_agreed: boolean; onCheckChange(is_agreed: boolean): void };

export const AgreementCheckbox = ({ form, is_agreed, onCheckChange }: Agreement & { form: Form }) => (
  <div className="sign-in-agreement" lang="zh">
    <ZuiCheckbox
      id="sign_in_consent"
      checked={is_agreed}
      label="我已阅读并同意"
      onChange={onCheckChange}
      onEnterDown={form.submit}
    />
    <span>
      <label htmlFor="sign_in_consent">我已阅读并同意</label>
      {AGREEMENTS.map(([title, page]) => (
        <button
          key={page}
          type="button"
          className="sign-in-link"
          onClick={() => open_url(`${get_client_config().creation_cdn_path}/926/protocols/${page}.html`)}
        >
          {title}
        </button>
      ))}
    </span>
  </div>
);
