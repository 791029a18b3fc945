import { auth_config } from './auth_config.ts';
import { AuthTransport } from './auth_transport.ts';
import * as checks from './input_checks.ts';
import { Api } from './paths.ts';
import type { TokenRecord } from './token_manager.ts';

export type AccountInfo = { id: number; nickname: string; avatar_url: string };
type SignInAnswer = { auth?: { token: TokenRecord }; user_info: AccountInfo };
type PhoneLogin = { phone_number?: string; captcha?: string; agreement_ids?: number[] };
type Body = Record<string, unknown>;
type Call = {
  /** The captcha ticket of a call that a captcha guards. */
  ticket?: string;
  with_token?: boolean;
  params?: Body;
};

const NO_AGREEMENTS = [-1];
const PROFILE_KEYS = ['nickname', 'avatar_url', 'fullname', 'birthday', 'sex', 'qq', 'description', 'grade'];
const WITH_TOKEN = { with_token: true };

/** Members of a body that are checked, whichever call sends them. */
const MEMBER_CHECKS: Record<string, ((value: string) => void) | undefined> = {
  phone_number: checks.check_phone_number,
  old_phone_number: checks.check_phone_number,
  email: checks.validate_email_address,
  username: checks.check_username,
};

function check_members(body: Body = {}) {
  for (const [key, value] of Object.entries(body)) MEMBER_CHECKS[key]?.(value as string);
}

function phone_and_code(phone_number: string, captcha: string) {
  checks.check_phone_number(phone_number);
  checks.check_captcha(captcha);
  return { phone_number, captcha };
}

function new_password(password: string, confirm_password: string) {
  checks.check_password(password);
  checks.check_password(confirm_password);
  checks.check_if_pwd_equals_confirmed_pwd(password, confirm_password);
  return { password, confirm_password };
}

/** One method for each operation of the account service, which calls a verification code `captcha`. */
export class VelmoraAuth extends AuthTransport {
  private async call<T>(method: string, key: keyof typeof Api, data?: Body, { ticket, ...options }: Call = {}) {
    check_members(data ?? options.params);
    const headers = ticket === undefined ? {} : { 'X-Captcha-Ticket': ticket, 'X-Captcha-Id': auth_config.appid ?? '' };
    return this.dispatch_request<T>({ method, url: Api[key], data, headers, ...options });
  }

  /** A service that keeps the session in a cookie of its own answers without tokens. */
  private async sign_in(key: keyof typeof Api, data: Body, ticket?: string) {
    const answer = await this.call<SignInAnswer>('POST', key, data, { ticket });
    if (answer.status === 200 && answer.data?.auth) this.token.set(answer.data.auth.token);
    return answer;
  }

  private async sign_out(method: string, key: keyof typeof Api, data: Body) {
    const answer = await this.call(method, key, data, WITH_TOKEN);
    this.token.clear();
    return answer;
  }

  login_captcha(phone_number: string, ticket: string, pid?: string) {
    return this.call('POST', 'LOGIN_CAPTCHA', { phone_number, pid }, { ticket });
  }
  async login_phone(phone_number: string, captcha: string, pid = auth_config.pid, agreement_ids = NO_AGREEMENTS) {
    return this.sign_in('LOGIN_PHONE', { ...phone_and_code(phone_number, captcha), pid, agreement_ids });
  }
  login_account(identity: string, password: string, pid = auth_config.pid, agreement_ids = NO_AGREEMENTS) {
    return this.sign_in('LOGIN_ACCOUNT', { identity, password, pid, agreement_ids });
  }
  login_account_ticket(
    identity: string,
    password: string,
    pid: string | undefined,
    ticket: string,
    agreement_ids = NO_AGREEMENTS,
  ) {
    return this.sign_in('LOGIN_ACCOUNT_TICKET', { identity, password, pid, agreement_ids }, ticket);
  }
  login_captcha_silence(phone_number: string, ticket: string, pid?: string) {
    return this.call('POST', 'LOGIN_CAPTCHA_SILENCE', { phone_number, pid }, { ticket });
  }
  /** Takes (phone number, code, pid, agreement ids), or (a record, pid). */
  async login_phone_silence(first: string | PhoneLogin, second?: string, third?: string, ids?: number[]) {
    const given =
      typeof first === 'string'
        ? { phone_number: first, captcha: second, agreement_ids: ids, pid: third }
        : { ...first, pid: second };
    const { phone_number = '', captcha = '', agreement_ids = NO_AGREEMENTS, pid } = given;
    return this.sign_in('LOGIN_PHONE_SILENCE', {
      ...phone_and_code(phone_number, captcha),
      pid: pid || auth_config.pid,
      agreement_ids,
    });
  }
  login_wechat(code: string, agreement_ids = NO_AGREEMENTS, pid = auth_config.pid, appid?: string) {
    return this.sign_in('LOGIN_WECHAT', { code, pid, appid, agreement_ids });
  }
  login_qq(code: string, agreement_ids = NO_AGREEMENTS, pid = auth_config.pid) {
    return this.sign_in('LOGIN_QQ', { code, pid, agreement_ids });
  }
  async logout() {
    return this.sign_out('POST', 'LOGOUT', { refresh_token: this.token.get_refresh() });
  }

  register_send_captcha(phone_number: string, ticket: string, pid?: string) {
    return this.call('POST', 'REGISTER_SEND_CAPTCHA', { phone_number, pid }, { ticket });
  }
  async register(options: checks.RegisterOptions, pid = auth_config.pid) {
    checks.check_input_existence(options, ['phone_number', 'captcha', 'password', 'agreement_ids']);
    checks.check_register_options(options);
    return this.sign_in('REGISTER', { ...options, pid });
  }
  send_voice_captcha(
    { phone_number, type }: { phone_number: string; type: string },
    ticket: string,
    oauth_ticket?: string,
  ) {
    return this.sign_in('VOICE_CAPTCHA', { phone_number, type: type.toUpperCase(), oauth_ticket }, ticket);
  }
  email_register_send_captcha(email: string, ticket: string) {
    return this.call('POST', 'SEND_EMAIL_REGISTERATION_CAPTCHA', { email }, { ticket });
  }
  validate_email_register_captcha(email: string, captcha: string) {
    return this.call('POST', 'VERIFY_EMAIL_REGISTERATION_CAPTCHA', { email, captcha });
  }
  async register_email(
    { captchaTicket, password, rePassword }: Record<'captchaTicket' | 'password' | 'rePassword', string>,
    pid?: string,
  ) {
    new_password(password, rePassword);
    return this.call('POST', 'REGISTER_BY_EMAIL', { captchaTicket, password, rePassword, pid });
  }

  bind_phone_for_third_party(phone_number: string, oauth_ticket: string) {
    return this.call('POST', 'BIND_PHONE_FOR_THIRD_PARTY', { phone_number, oauth_ticket });
  }
  async create_user_for_third_party(oauth_ticket: string, captcha?: string, agreement_ids = NO_AGREEMENTS) {
    if (captcha) checks.check_captcha(captcha);
    return this.sign_in('CREATE_USER_FOR_THIRD_PARTY', { oauth_ticket, captcha: captcha || undefined, agreement_ids });
  }
  check_bind_for_third_party() {
    return this.call('GET', 'CHECK_BIND_FOR_THIRD_PARTY', undefined, WITH_TOKEN);
  }
  bind_wechat(code: string, appid?: string) {
    return this.call('POST', 'BIND_WECHAT', { code, appid }, WITH_TOKEN);
  }
  unbind_wechat() {
    return this.call('PATCH', 'UNBIND_WECHAT', undefined, WITH_TOKEN);
  }
  bind_qq(code: string, _ignored?: unknown, agreement_ids?: number[]) {
    return this.call('POST', 'BIND_QQ', { code, agreement_ids }, WITH_TOKEN);
  }
  unbind_qq() {
    return this.call('PATCH', 'UNBIND_QQ', undefined, WITH_TOKEN);
  }

  bind_phone_captcha(phone_number: string, ticket: string, pid?: string) {
    return this.call('POST', 'BIND_PHONE_CAPTCHA', { phone_number, pid }, { ticket, ...WITH_TOKEN });
  }
  async bind_phone(phone_number: string, captcha: string) {
    return this.call('PATCH', 'BIND_PHONE', phone_and_code(phone_number, captcha), WITH_TOKEN);
  }
  bind_phone_check(phone_number: string) {
    return this.call('GET', 'BIND_PHONE_CHECK', undefined, { params: { phone_number }, ...WITH_TOKEN });
  }
  rebind_phone_captcha(phone_number: string, old_phone_number: string, pid?: string) {
    return this.call('POST', 'REBIND_PHONE_CAPTCHA', { phone_number, old_phone_number, pid }, WITH_TOKEN);
  }
  async rebind_phone(phone_number: string, captcha: string) {
    return this.call('PATCH', 'REBIND_PHONE', phone_and_code(phone_number, captcha), WITH_TOKEN);
  }

  reset_pwd_captcha(phone_number: string, ticket: string, pid?: string) {
    return this.call('POST', 'RESET_PWD_CAPTCHA', { phone_number, pid }, { ticket });
  }
  async reset_pwd_token(phone_number: string, captcha: string) {
    return this.call<{ ticket?: string }>('POST', 'RESET_PWD_TOKEN', phone_and_code(phone_number, captcha));
  }
  async reset_pwd(ticket: string, password: string, confirm_password: string) {
    const data = { ticket, ...new_password(password, confirm_password) };
    const with_token = await this.token.get_access().then(Boolean, () => false);
    return this.call('PATCH', 'RESET_PWD', data, { with_token });
  }
  async init_password(password: string, confirm_password: string) {
    return this.call('PATCH', 'INIT_PASSWORD', new_password(password, confirm_password), WITH_TOKEN);
  }
  async change_pwd_by_old(old_password: string, password: string, confirm_password: string) {
    return this.sign_out('PATCH', 'CHANGE_PWD_BY_OLD', { old_password, ...new_password(password, confirm_password) });
  }
  change_pwd_by_phone_captcha(phone_number: string, pid?: string) {
    return this.call('POST', 'CHNAGE_PWD_BY_PHONE_CAPTCHA', { phone_number, pid }, WITH_TOKEN);
  }
  async change_pwd_by_phone(phone_number: string, captcha: string, password: string) {
    const proof = phone_and_code(phone_number, captcha);
    checks.check_password(password);
    return this.sign_out('PATCH', 'CHANGE_PWD_BY_PHONE', { ...proof, password });
  }

  send_universal_captcha(phone_number: string, ticket: string, pid?: string) {
    return this.call('POST', 'SEND_UNIVERSAL_CAPTCHA', { phone_number, pid }, { ticket });
  }
  async verify_universal_captcha(phone_number: string, captcha: string) {
    return this.call('POST', 'VERIFY_UNIVERSAL_CAPTCHA', phone_and_code(phone_number, captcha));
  }

  set_username(username: string) {
    return this.call('PATCH', 'SET_USERNAME', { username }, WITH_TOKEN);
  }
  async set_profile(profile: checks.Profile = {}) {
    checks.check_input_existence(profile, PROFILE_KEYS);
    checks.check_profile(profile);
    return this.call('PATCH', 'SET_PROFILE', { ...profile }, WITH_TOKEN);
  }
  get_profile() {
    return this.call<AccountInfo>('GET', 'GET_PROFILE', undefined, WITH_TOKEN);
  }
  get_auth() {
    return this.call('GET', 'GET_AUTH', undefined, WITH_TOKEN);
  }
  get_grade_list() {
    return this.call('GET', 'GET_GRADE_LIST');
  }

  get_agreements() {
    return this.call<{ id: number }[] | null>('GET', 'GET_AGREEMENTS');
  }
  get_agreements_need_sign() {
    return this.call('GET', 'GET_AGREEMENTS_NEED_SIGN');
  }
  sign_agreements(agreement_ids: number[], pid?: string) {
    return this.call('POST', 'SIGN_AGREEMENTS', { agreement_ids, pid });
  }
  find_latest_protocol_list(codeList: string[], pid?: string) {
    return this.call('POST', 'FIND_LATEST_PROTOCOL_LIST', { codeList, pid });
  }
}
