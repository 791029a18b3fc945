import { useEffect, useRef, useState } from 'react';
import { type FieldName, getErrorMsgType, getErrorTypeByMsg, type SignInErrorType } from './sign_in_errors.ts';
import type { SignInMessage } from './sign_in_messages.ts';

export type Values = Record<FieldName, string>;
/** Gives the error of a broken rule. */
export type Rule = (values: Values) => SignInMessage | false;

const is_phone = (text: string) => /^1[3-9]\d{9}$/.test(text);

export const rules = {
  phone: ({ phone }) => !is_phone(phone) && 'error/phone/format',
  sms_code: ({ sms_code }) => !/^\d{6}$/.test(sms_code) && 'error/sms_code/fail',
  password: ({ password }) => (password.length < 6 || password.length > 20) && 'error/password/format',
  new_password: ({ password }) => !/^[a-z\d]{6,20}$/i.test(password) && 'error/password/characters',
  confirmation: (values) => values.password !== values.password_confirm && 'error/password_confirm/not_same',
} satisfies Record<string, Rule>;

type FormSettings<T> = {
  /** Typed in another view. What is no phone number, but a name or an e-mail address, is left out. */
  known_phone?: string;
  is_complete(values: Values): boolean;
  /** Checked in this order before anything is sent. */
  checks: Rule[];
  request(values: Values): Promise<T | undefined>;
  on_success(result: T): void;
  /** A password that is refused has to be typed again. */
  empties_password?: boolean;
};

export type Form = ReturnType<typeof useForm>;

/** The fields, errors and one running request of a form. An answer that comes after the form was left is dropped. */
export function useForm<T>({
  known_phone = '',
  is_complete,
  checks,
  request,
  on_success,
  empties_password,
}: FormSettings<T>) {
  const [values, set_values] = useState<Values>(() => ({
    phone: is_phone(known_phone) ? known_phone : '',
    password: '',
    password_confirm: '',
    sms_code: '',
  }));
  const [errors, set_errors] = useState<Partial<Record<SignInErrorType, SignInMessage>>>({});
  const [isRequesting, set_is_requesting] = useState(false);
  const inputs = useRef<Partial<Record<SignInErrorType, HTMLElement>>>({}).current;
  const is_shown = useRef(true);
  useEffect(() => {
    is_shown.current = true;
    return () => {
      is_shown.current = false;
    };
  }, []);

  const set_error = (field: FieldName, message: SignInMessage | false) =>
    set_errors((all) => ({ ...all, [field]: message || undefined }));

  function refuse(message: SignInMessage) {
    const type = getErrorTypeByMsg(message);
    const types_again = empties_password && (type === 'password' || message === 'error/other/acc_or_pwd');
    set_errors({ [inputs[type] ? type : 'other']: message });
    if (types_again) set_values((typed) => ({ ...typed, password: '' }));
    inputs[types_again ? 'password' : type]?.focus();
  }

  /** Runs a request if the rules allow it, and shows why not or why it failed. */
  async function attempt<R>(rules: Rule[], run: () => Promise<R>) {
    set_errors({});
    const broken = rules.map((rule) => rule(values)).find(Boolean);
    if (broken) return void refuse(broken);
    return run().catch((error) => void refuse(getErrorMsgType(error)));
  }

  const can_submit = is_complete(values);
  async function submit() {
    if (isRequesting || !can_submit) return;
    set_is_requesting(true);
    const result = await attempt(checks, () => request(values));
    set_is_requesting(false);
    if (result && is_shown.current) on_success(result);
  }

  function type(field: FieldName, text: string) {
    set_values((typed) => ({ ...typed, [field]: text }));
    set_error(field, false);
  }

  return { values, errors, inputs, isRequesting, can_submit, type, set_error, attempt, submit };
}
