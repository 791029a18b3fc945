import { get_auth_service } from '../auth_service.ts';
import type { SignInMessage } from './sign_in_messages.ts';

const FIELDS = ['phone', 'password', 'password_confirm', 'sms_code'] as const;
export type FieldName = (typeof FIELDS)[number];

/** An error belongs under a field, or with "other" above the submit button. */
export type SignInErrorType = FieldName | 'other';

export const getErrorTypeByMsg = (message: SignInMessage): SignInErrorType =>
  FIELDS.find((field) => message.startsWith(`error/${field}/`)) ?? 'other';

/** By the names of the account SDK's `ERROR` table. */
const MESSAGES: Record<string, SignInMessage | undefined> = {
  PWD_IS_NOT_EQUAL_TO_CONFIRMED_PWD: 'error/password_confirm/not_same',
  PHONE_UNREGISTERED: 'error/phone/unregisterd',
  INVALID_PHONE_NUMBER: 'error/phone/format',
  INVALID_PASSWORD: 'error/password/format',
  USER_NOT_EXIST: 'error/other/acc_or_pwd',
  USER_NOT_EXIST_OR_PWD_WRONG: 'error/other/acc_or_pwd',
  INVALID_CAPTCHA: 'error/sms_code/fail',
  VERIFY_CAPTCHA_FAIL: 'error/sms_code/fail',
  SEND_CAPTCHA_TOO_FRUQUENTLY: 'error/sms_code/frequent_resend',
  PHONE_REGISTERED: 'error/phone/registered',
  PHONE_BOUND_BY_OTHER_ACCOUNT: 'phone_bound_by_other_account',
};

/** What the dialog says of a failed request. Only the code is logged: a message may quote what the user typed. */
export function getErrorMsgType(error: unknown): SignInMessage {
  const name = get_auth_service().getErrorName(error);
  console.info('An account request failed:', name);
  return MESSAGES[name] ?? 'error/other/network';
}
