import { sdk_error } from './errors.ts';

export type RegisterOptions = { phone_number: string; password: string; captcha: string; agreement_ids: number[] };
export type Profile = {
  nickname?: string;
  avatar_url?: string;
  fullname?: string;
  birthday?: number;
  sex?: number;
  qq?: string;
  description?: string;
  grade?: number;
};

const pattern_check = (label: string, code: Parameters<typeof sdk_error>[0], pattern: RegExp) => (value: string) => {
  if (pattern.test(value)) return;
  const quoted = label === 'password' ? '' : ` "${value}"`;
  throw sdk_error(code, `Invalid ${label}${quoted}, it should match the RegExp ${pattern}.`);
};

const PASSWORD = String.raw`^[a-zA-Z0-9\_\-@#?!~$^&\*\(\)\/%<>,\.;:"+=|\\{}\[\]]{6,20}$`;
/** Matched unit by unit, so the halves of the two symbols beyond U+FFFF each count. */
const NO_NICKNAME_SYMBOLS = '☀-☂ϟ☉☼☾☽♁♨❄-❆☃☁✉℡℻☎☏✂✄✆✎-✒✇℗©®🅏🆏⚐⚑⚆-⚉⚞-⚠⚬-⚯☊㋀-㋋㏠-㏩ ㏪-㏾㍘-㍰㏂㏘♳-♺♲♻-♽⚀-⚅';

export const check_phone_number = pattern_check('phone_number', 'INVALID_PHONE_NUMBER', /^1[3456789]\d{9}$/);
export const validate_email_address = pattern_check(
  'email_address',
  'INVALID_EMAIL_ADDRESS',
  /^\w+@[a-z0-9]+\.[a-z]{2,4}/,
);
export const check_captcha = pattern_check('captcha', 'INVALID_CAPTCHA', /^\d{6}$/);
export const check_password = pattern_check('password', 'INVALID_PASSWORD', new RegExp(PASSWORD));
export const check_username = pattern_check('username', 'INVALID_USERNAME', /^[a-zA-Z]{1}\w{5,29}$/);
export const check_nickname = pattern_check(
  'nickname',
  'INVALID_NICKNAME',
  new RegExp(`^[^\\s${NO_NICKNAME_SYMBOLS}]{1,20}$`),
);
export const check_fullname = pattern_check(
  'fullname',
  'INVALID_FULLNAME',
  /^([\u4e00-\u9fa5]{2,20}|[a-zA-Z](\s?[a-zA-Z]){3,29})$/,
);
export const check_qq = pattern_check('qq', 'INVALID_QQ', /^\d{5,20}$/);

export function check_description(description: string) {
  if (description.length > 50)
    throw sdk_error('INVALID_DESCRIPTION', 'Invalid description, it should contains only 0 - 50 characters.');
}

export function check_sex(sex: unknown) {
  if (sex !== 0 && sex !== 1) throw sdk_error('INVALID_SEX', `Invalid sex "${sex}", it should be 0 or 1.`);
}

export function check_birthday(birthday: unknown) {
  if (!Number.isInteger(birthday))
    throw sdk_error('INVALID_BIRTHDAY', `Invalid birthday "${birthday}", it should be a integer number.`);
}

export function check_agreement_ids(ids?: number[]) {
  if (!ids?.length) throw sdk_error('AGREEMENT_IDS', 'agreement_ids should not be an empty array.');
}

export function check_if_pwd_equals_confirmed_pwd(password: string, confirmation: string) {
  if (password !== confirmation)
    throw sdk_error('PWD_IS_NOT_EQUAL_TO_CONFIRMED_PWD', 'Password is not equal to confirmed password.');
}

export function check_register_options({ phone_number, password, captcha, agreement_ids }: RegisterOptions) {
  check_phone_number(phone_number);
  check_password(password);
  check_captcha(captcha);
  check_agreement_ids(agreement_ids);
}

export function check_profile({ birthday, sex, fullname, nickname, qq, description }: Profile) {
  if (birthday) check_birthday(birthday);
  if (sex) check_sex(sex);
  if (fullname) check_fullname(fullname);
  if (nickname) check_nickname(nickname);
  if (qq) check_qq(qq);
  if (description) check_description(description);
}

/** Logs the keys that a call does not know. It refuses nothing. */
export function check_input_existence(input: object | undefined, allowed: string[]) {
  for (const key of Object.keys(input ?? {}))
    if (!allowed.includes(key)) console.error(`Yrra SDK error: 请确认 ${key} 参数是否合法`);
}
