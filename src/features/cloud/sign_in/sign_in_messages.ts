/** The sign-in dialog's own texts, by their id after "sign_in_dialog/". */
const MESSAGES = {
  'error/password_confirm/not_same': [
    '两次输入的密码不一致，请重新输入',
    'The two passwords did not match',
    '兩次輸入的密碼不一致，請重新輸入',
  ],
  'error/phone/unregisterd': ['手机号未注册，', 'Phone is not registered, ', '手機號未註冊，'],
  'error/other/acc_or_pwd': ['用户名或密码不正确', 'The username or the password is wrong', '用戶名或密碼不正確'],
  'error/phone/registered': ['手机号已注册，', 'Phone is registered, ', '手機號已註冊，'],
  'error/phone/format': ['手机格式不正确', 'Phone number format is incorrect.', '手機格式不正確'],
  'error/password/format': ['请输入6-20位密码', 'Password length must be between 6 and 20', '請輸入6-20位密碼'],
  'error/password/characters': [
    '请输入6-20位字母或数字',
    'Enter 6 to 20 letters (A to Z) and digits',
    '請輸入6-20位字母或數字',
  ],
  'error/sms_code/fail': ['验证码错误，请重新输入', 'Failed verifying SMS code', '驗證碼錯誤，請重新輸入'],
  'error/sms_code/frequent_resend': [
    '发送验证码过于频繁，请稍后重试',
    'Sending verification codes too frequently.',
    '發送驗證碼過於頻繁，請稍後重試',
  ],
  'error/other/network': [
    '网络连接出错了,请稍后再试',
    'Connection error. Please try later!',
    '網絡連接出錯了,請稍後再試',
  ],
  'placeholder/username': ['手机/邮箱/用户名', 'Phone/Email/Username', '手機/郵箱/用戶名'],
  'placeholder/password': ['密码', 'Password', '密碼'],
  'placeholder/code': ['验证码', 'Verification Code', '驗證碼'],
  'placeholder/password_n_tip': ['密码（6-20位）', 'Password(6-20 characters)', '密碼（6-20位）'],
  'placeholder/password_confirm': ['再次输入密码', 'Confirm your password', '再次輸入密碼'],
  'placeholder/mobile_phone': ['手机', 'Mobile Phone', '手機'],
  login: ['登录', 'Sign In', '登錄'],
  register: ['注册', 'Sign Up', '註冊'],
  btn_code: ['获取验证码', 'Get verification code', '獲取驗證碼'],
  login_now: ['立即登录', 'sign in now', '立即登錄'],
  register_now: ['立即注册', 'sign up now', '立即註冊'],
  sign_in_with_password: ['密码登录', 'By Password', '密碼登錄'],
  sign_in_with_sms: ['短信登录', 'By SMS', '短信登錄'],
  find_password: ['找回密码', 'Reset Password', '找回密碼'],
  sign_up_account: ['账号注册', 'Sign Up', '賬號註冊'],
  new_user_sign_up: ['新用户注册', 'New User Sign Up', '新用戶註冊'],
  back_to_login: ['返回登录', 'Back to Sign In', '返回登錄'],
  reset_password: ['重置密码', 'Reset Password', '重置密碼'],
  reset_password_tip: ['请重置你的新密码', 'Set your new Password', '請重置你的新密碼'],
  finish: ['完成', 'Finish', '完成'],
  'forget_password/verify': ['验证身份后，可重置密码', 'Verify your phone to reset password', '驗證身份後，可重置密碼'],
  next: ['下一步', 'Next', '下一步'],
  'forget_password/success': ['密码重置成功', 'Reset Password Success!', '密碼重置成功'],
  'forget_password/login_notice': ['快去登录你的账号吧', '', ''],
  go_to_login: ['去登录', 'Sign In', '去登錄'],
  'register/success': ['注册成功', 'Register Success', '註冊成功'],
  'register/account_login': ['已经为你登录账号', 'Auto login success', '已經為你登錄賬號'],
  'register/confirm': ['确定', 'Confirm', '確定'],
  phone_bound_by_other_account: [
    '该手机号已绑定其他帐号',
    'This phone number has already been linked to another account',
    '該手機號已綁定其他帳號',
  ],
  bind_phone: ['绑定手机号', 'Bind phone number', '綁定手機號'],
  'phone_bind/verify': [
    '部分高级功能需绑定手机后使用',
    'Some advanced features need to be bound to the phone before use',
    '部分高級功能需綁定手機後使用',
  ],
} satisfies Record<string, [zh: string, en: string, tw: string]>;

export type SignInMessage = keyof typeof MESSAGES;

const COLUMNS = ['zh', 'en', 'tw'];
let column = -1;

/** A language without a table gets Simplified Chinese. */
export function set_sign_in_language(language: string) {
  column = Math.max(0, COLUMNS.indexOf(language));
}

export const get_sign_in_message = (id: SignInMessage) => MESSAGES[id][column] ?? '';
