import { randomInt } from 'node:crypto';
import { refusal } from '../input.ts';

export type Purpose = 'login' | 'register' | 'reset';

/** Shows a verification code to the user of this machine, in place of a text message. */
export type DeliverCode = (phone_number: string, code: string, purpose: Purpose) => void;

export const CODE_LIFETIME = 10 * 60_000;
const RESEND_PAUSE = 60_000;
const MAX_TRIES = 5;

/** In ms; setting the clock changes nothing. */
const now = () => performance.now();

/** The six-digit codes that prove a phone number. Each serves one purpose, once. */
export function create_verification_codes(deliver: DeliverCode) {
  const pending = new Map<string, { code: string; purpose: Purpose; sent_at: number; tries: number }>();
  return {
    send(phone_number: string, purpose: Purpose) {
      if (now() - (pending.get(phone_number)?.sent_at ?? -RESEND_PAUSE) < RESEND_PAUSE) throw refusal(429, 'AC3_23');
      const code = String(randomInt(1e6)).padStart(6, '0');
      pending.set(phone_number, { code, purpose, sent_at: now(), tries: 0 });
      deliver(phone_number, code, purpose);
    },
    /** Uses the code up, or refuses the request. */
    redeem(phone_number: string, purpose: Purpose, code: string) {
      const sent = pending.get(phone_number);
      const is_open = sent?.purpose === purpose && now() - sent.sent_at < CODE_LIFETIME && sent.tries++ < MAX_TRIES;
      if (!is_open || sent.code !== code) throw refusal(403, 'AC3_13');
      pending.delete(phone_number);
    },
  };
}

const USES: Record<Purpose, [string, string]> = {
  login: ['sign in', '登录'],
  register: ['sign up', '注册'],
  reset: ['reset the password', '重置密码'],
};

/** Whoever reads it out to a friend sees what it opens. */
export const print_code: DeliverCode = (phone_number, code, purpose) => {
  const [use, chinese] = USES[purpose];
  console.log(`Verification code for ${phone_number}, to ${use}: ${code}（${chinese}验证码）`);
};
