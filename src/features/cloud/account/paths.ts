const at = (path: string) => `/tarsk/v3/web/accounts/${path}`;

export const Api = {
  REGISTER_SEND_CAPTCHA: at('captcha/register/phone/with-agreement'),
  RESET_PWD_CAPTCHA: at('captcha/password/reset'),
  REGISTER: at('register/phone/with-agreement'),
  RESET_PWD_TOKEN: at('captcha/password/check'),
  LOGIN_CAPTCHA: at('captcha/login/post-process'),
  RESET_PWD: at('password/reset'),
  LOGIN_PHONE: at('phone/login/post-process'),
  SET_PROFILE: at('info'),
  LOGIN_ACCOUNT: at('login'),
  CHECK_BIND_FOR_THIRD_PARTY: at('oauths'),
  LOGIN_WECHAT: at('oauth/wechat'),
  BIND_WECHAT: at('oauth/wechat/bind'),
  LOGIN_QQ: at('oauth/qq'),
  UNBIND_WECHAT: at('oauth/wechat/unbind'),
  BIND_PHONE_FOR_THIRD_PARTY: at('captcha/oauth'),
  BIND_QQ: at('oauth/qq/bind'),
  CREATE_USER_FOR_THIRD_PARTY: at('oauth/third-party'),
  UNBIND_QQ: at('oauth/qq/unbind'),
  SET_USERNAME: at('username'),
  GET_PROFILE: at('profile'),
  BIND_PHONE_CAPTCHA: at('captcha/phone/bind'),
  GET_AUTH: at('privacy'),
  BIND_PHONE: at('phone/bind'),
  GET_GRADE_LIST: at('grade-list'),
  BIND_PHONE_CHECK: at('phone/check'),
  LOGOUT: at('logout'),
  REBIND_PHONE_CAPTCHA: at('captcha/phone/change'),
  SEND_UNIVERSAL_CAPTCHA: at('captcha/common'),
  REBIND_PHONE: at('phone/change'),
  VERIFY_UNIVERSAL_CAPTCHA: at('captcha/common/check'),
  CHANGE_PWD_BY_OLD: at('password'),
  LOGIN_CAPTCHA_SILENCE: at('captcha/login/silence'),
  CHNAGE_PWD_BY_PHONE_CAPTCHA: at('captcha/password/update'),
  LOGIN_PHONE_SILENCE: at('phone/login/silence'),
  CHANGE_PWD_BY_PHONE: at('password/phone'),
  LOGIN_ACCOUNT_TICKET: at('login/security'),
  INIT_PASSWORD: at('password/setting'),
  SEND_EMAIL_REGISTERATION_CAPTCHA: at('email/captcha/send'),
  GET_AGREEMENTS: at('agreements'),
  VERIFY_EMAIL_REGISTERATION_CAPTCHA: at('email/captcha/check'),
  GET_AGREEMENTS_NEED_SIGN: at('agreements/need-sign'),
  REGISTER_BY_EMAIL: at('email/register'),
  SIGN_AGREEMENTS: at('agreements/sign'),
  VOICE_CAPTCHA: at('voice/captcha/send'),
  FIND_LATEST_PROTOCOL_LIST: at('protocol/list'),
};

export const TARSK_TOKEN_API = {
  REFRESH_TOKEN: at('tokens/refresh'),
  DELETE_TOKEN: at('tokens'),
  GET_TOKEN_FROM_OLD_COOKIE: at('tokens/convert'),
};

const TARSK_CAPTCHA_API = {
  GET_RULE: '/tarsk/captcha/graph/rule',
  GET_GEETEST_PARAMS: '/tarsk/captcha/graph/geetest/register_slide',
  CHECK_AND_GET_GEETEST_TICKET: '/tarsk/captcha/graph/tickets/geetest',
  CHECK_AND_GET_WATERPROOFWALL_TICKET: '/tarsk/captcha/graph/tickets/waterproof-wall',
};

export const PLATFORM_CAPTCHA_API = {
  GET_RULE: '/captcha/rule/v3',
  GET_GEETEST_PARAMS: '/captcha/geetest/register',
  CHECK_AND_GET_GEETEST_TICKET: '/captcha/geetest/verify',
  CHECK_AND_GET_TENCENT_TICKET: '/captcha/tencent',
  CHECK_AND_GET_NEXTDATA_TICKET: '/captcha/nextdata',
  CHECK_AND_GET_NETEASE_TICKET: '/captcha/netease',
  CHECK_AND_GET_ALIYUN_TICKET: '/captcha/aliyun',
};

export const PUBLIC_HEADERS = {
  Net:
    (globalThis.navigator as { connection?: { effectiveType?: string } } | undefined)?.connection?.effectiveType ?? '',
  'SDK-Account-Version': '0.16.0',
};

export const VelmoraApi = Object.freeze({
  Api,
  TARSK_CAPTCHA_API,
  PLATFORM_CAPTCHA_API,
  TARSK_TOKEN_API,
  PUBLIC_HEADERS,
});
