const NAMES = [
  'INVALID_INIT_PARAMS',
  'INVALID_PHONE_NUMBER',
  'INVALID_CAPTCHA',
  'INVALID_PASSWORD',
  'INVALID_USERNAME',
  'INVALID_NICKNAME',
  'INVALID_FULLNAME',
  'INVALID_QQ',
  'INVALID_DESCRIPTION',
  'INVALID_SEX',
  'INVALID_BIRTHDAY',
  'PWD_IS_NOT_EQUAL_TO_CONFIRMED_PWD',
  'NO_TOKEN',
  'REQUEST_TIMEOUT',
  'REQUEST_ERROR',
  'PHONE_REGISTERED',
  'PHONE_UNREGISTERED',
  'USER_NOT_EXIST_OR_PWD_WRONG',
  'USER_NOT_EXIST',
  'CANNOT_SET_FUTURE_DATE',
  'CANNOT_SET_USERNAME_REPEATEDLY',
  'USERNAME_EXIST',
  'NEED_TO_BIND_PHONE',
  'USE_BOUND_PHONE_TO_RECEIVE_CAPTCHA',
  'WRONG_OLD_PWD',
  'PWDS_DO_NOT_MATCH',
  'INIT_PWD_CAN_SET_ONLY_ONCE',
  'NEED_PRIMARY_ACCOUNT',
  'VERIFY_CAPTCHA_FAIL',
  'USER_PHONE_BOUND',
  'OLD_PHONE_WRONG',
  'ILLEGAL_OPERATION',
  'CANNOT_BIND_OLD_PHONE',
  'ILLEGAL_OAUTH_TICKET',
  'ILLEGAL_AUTHORIZATION_CATEGORY',
  'THIRD_PARTY_ACCOUNT_BOUND',
  'AUTHORIZATION_ACCOUNT_BOUND',
  'BIND_PHONE_OR_SET_USERNAME_AND_PWD',
  'SEND_CAPTCHA_TOO_FRUQUENTLY',
  'ILLEGAL_PID',
  'NICKNAME_EXIST',
  'PHONE_BOUND_BY_OTHER_ACCOUNT',
  'QQ_ERROR_RECEIVED',
  'WECHAR_ERROR_RECEIVED',
  'TOKEN_INVALID',
  'REFRESH_TOKEN_INVALID',
  'WRONG_TICKET',
  'COOKIE_INVALID',
  'Appid_NotFound',
  'Default_CaptchaRule_NotFound',
  'TencentCaptcha_Exception',
  'GeetestCaptcha_Exception',
  'INVALID_EMAIL_ADDRESS',
  'EMAIL_HAS_REGISTERED',
  'ACCOUNT_HAS_BLOCKED',
  'RECEIVABLE_CAPTCHA_TIMES_LIMITTED',
  'AGREEMENT_IDS',
] as const;

type ErrorName = (typeof NAMES)[number];

/** Numbered from -1. Gives the number of a name, and the name of a number. */
export const ERROR = Object.fromEntries(
  NAMES.flatMap((name, index) => [
    [name, index - 1],
    [index - 1, name],
  ]),
) as Record<ErrorName, number> & Record<number, ErrorName>;

/** By the `error_code` of the server's answer. */
export const SERVER_ERROR_MAP: Record<string, [name: ErrorName, message: string] | undefined> = {
  GCAP_1: ['INVALID_CAPTCHA', 'Invalid Ticket.'],
  AC3_0: ['PHONE_REGISTERED', 'Phone number is registered.'],
  AC3_1: ['PHONE_UNREGISTERED', 'Phone number is unregistered.'],
  AC3_2: ['USER_NOT_EXIST_OR_PWD_WRONG', "User doesn't exist or password is wrong."],
  AC3_3: ['USER_NOT_EXIST', "User doesn't exist."],
  AC3_4: ['CANNOT_SET_FUTURE_DATE', 'Cannot set a future date.'],
  AC3_5: ['CANNOT_SET_USERNAME_REPEATEDLY', 'Cannot set the username repeatedly.'],
  AC3_6: ['USERNAME_EXIST', 'Username is already existed.'],
  AC3_7: ['NEED_TO_BIND_PHONE', 'User need to bind a phone.'],
  AC3_8: ['USE_BOUND_PHONE_TO_RECEIVE_CAPTCHA', 'Need to use the bound phone to receive the captcha.'],
  AC3_9: ['WRONG_OLD_PWD', 'Wrong old password.'],
  AC3_10: ['PWDS_DO_NOT_MATCH', 'Passwords do not match.'],
  AC3_11: ['INIT_PWD_CAN_SET_ONLY_ONCE', 'Init-password can be set only once.'],
  AC3_12: ['NEED_PRIMARY_ACCOUNT', 'Primary account should exist.(one of email, username and phone number).'],
  AC3_13: ['VERIFY_CAPTCHA_FAIL', 'Fail when verifying the captcha.'],
  AC3_14: ['USER_PHONE_BOUND', 'User has bound a phone.'],
  AC3_15: ['OLD_PHONE_WRONG', 'Old phone number is wrong.'],
  AC3_16: ['ILLEGAL_OPERATION', 'Operation is illegal.'],
  AC3_17: ['CANNOT_BIND_OLD_PHONE', 'Cannot bind phone with a old phone number.'],
  AC3_18: ['ILLEGAL_OAUTH_TICKET', 'Oauth_ticket is illegal.'],
  AC3_19: ['ILLEGAL_AUTHORIZATION_CATEGORY', 'Authorization category is illegal.'],
  AC3_20: ['THIRD_PARTY_ACCOUNT_BOUND', 'Third-party account has been bound.'],
  AC3_21: ['AUTHORIZATION_ACCOUNT_BOUND', 'Account has been bound with the the same authorization account.'],
  AC3_22: ['BIND_PHONE_OR_SET_USERNAME_AND_PWD', 'Please bind a phone or set the username.'],
  AC3_23: ['SEND_CAPTCHA_TOO_FRUQUENTLY', 'Request captchas too fruquently.'],
  AC3_24: ['ILLEGAL_PID', 'Pid is illegal.'],
  AC3_25: ['NICKNAME_EXIST', 'Nickname is already existed.'],
  AC3_26: ['PHONE_BOUND_BY_OTHER_ACCOUNT', 'Phone has been bound by other account.'],
  C_1: ['QQ_ERROR_RECEIVED', 'Receive error from QQ when login with it.'],
  C_2: ['WECHAR_ERROR_RECEIVED', 'Receive error from WeChat when login with it.'],
  '10000000': ['TOKEN_INVALID', 'Access token is invalid.'],
  '10000001': ['REFRESH_TOKEN_INVALID', 'Refresh token is invalid.'],
  AC3_27: ['WRONG_TICKET', 'Ticket is wrong.'],
  '10000002': ['COOKIE_INVALID', 'Fail to convert cookie to token.'],
  '10017001': ['Appid_NotFound', 'AppidNotFoundException'],
  '10017002': ['Default_CaptchaRule_NotFound', 'DefaultCaptchaRuleNotFoundException'],
  '10017003': ['TencentCaptcha_Exception', 'TencentCaptchaException'],
  '10017004': ['GeetestCaptcha_Exception', 'GeetestCaptchaException'],
  AC3_61: ['EMAIL_HAS_REGISTERED', 'Email has registered.'],
  AC3_44: ['ACCOUNT_HAS_BLOCKED', 'Account has blocked in blacklist.'],
  AC3_48: ['RECEIVABLE_CAPTCHA_TIMES_LIMITTED', 'Reached the specified limitation of sending times.'],
};

type ErrorDetails = {
  message: string;
  error_code?: number | string;
  error_body?: unknown;
  error_origin_response?: unknown;
};

/** Every failure of the account SDK. */
export class VelmoraError extends Error {
  /** A number of `ERROR`, or the server's own code when it is unknown here. */
  readonly error_code?: number | string;
  readonly error_body?: unknown;
  readonly response: unknown;

  constructor({ message, error_code, error_body, error_origin_response }: ErrorDetails) {
    super(message);
    this.error_code = error_code;
    this.error_body = error_body;
    this.response = error_origin_response ?? { error_code, error_message: message, error_number: error_code || null };
  }
}

export const sdk_error = (name: ErrorName, message: string) => new VelmoraError({ error_code: ERROR[name], message });

export const is_sdk_error = (error: unknown, name: ErrorName) =>
  error instanceof VelmoraError && error.error_code === ERROR[name];
