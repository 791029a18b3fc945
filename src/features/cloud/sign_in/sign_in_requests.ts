/** The requests of the dialog's forms. Those that need a captcha give nothing when it is failed or closed. */
import type { AccountInfo } from '../account/velmora_auth.ts';
import { init_account } from '../account_session.ts';
import { get_auth_service } from '../auth_service.ts';

export type SmsPurpose = keyof typeof SEND_CALLS;

const SEND_CALLS = { login: 'login_captcha', register: 'register_send_captcha', reset: 'reset_pwd_captcha' } as const;

const service = get_auth_service();

async function auth() {
  await init_account();
  return service.getAuth();
}

const pass_captcha = (identity: string) =>
  new Promise<{ ticket: string; was_asked: boolean } | undefined>((resolve, reject) => {
    service
      .getCaptcha(
        identity,
        (ticket, was_asked) => resolve({ ticket, was_asked }),
        () => resolve(undefined),
      )
      .catch(reject);
  });

export async function login_by_password(identity: string, password: string): Promise<AccountInfo | undefined> {
  const calls = await auth();
  const captcha = await pass_captcha(identity);
  if (!captcha) return undefined;
  const answer = captcha.was_asked
    ? calls.login_account_ticket(identity, password, service.getPid(), captcha.ticket)
    : calls.login_account(identity, password);
  return (await answer).data.user_info;
}

export const login_by_sms = async (phone: string, code: string) =>
  (await (await auth()).login_phone(phone, code)).data.user_info;

/** Tells whether a code was sent. */
export async function send_sms_code(phone: string, purpose: SmsPurpose) {
  const calls = await auth();
  const captcha = await pass_captcha(phone);
  if (captcha) await calls[SEND_CALLS[purpose]](phone, captcha.ticket, service.getPid());
  return Boolean(captcha);
}

/** The ticked checkbox accepts every agreement that the service lists; the SDK refuses an empty list. */
export async function register_account(phone_number: string, password: string, captcha: string) {
  const calls = await auth();
  const agreement_ids = await service.getAgreements();
  return (await calls.register({ phone_number, password, captcha, agreement_ids })).data.user_info;
}

export const get_reset_ticket = async (phone: string, code: string) =>
  (await (await auth()).reset_pwd_token(phone, code)).data?.ticket;

export const reset_password = async (ticket: string, password: string, confirmation: string) =>
  (await auth()).reset_pwd(ticket, password, confirmation);
