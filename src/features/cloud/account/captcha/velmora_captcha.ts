import { sdk_config } from '../environments.ts';
import { AliyunCaptcha } from './aliyun.ts';
import { CAPTCHA_SCRIPTS, type Captcha, type CaptchaOptions, DisableCaptcha, post } from './captcha_base.ts';
import { GeetestCaptcha } from './geetest.ts';
import { NeteaseCaptcha } from './netease.ts';
import { SMCaptcha } from './shumei.ts';
import { VxTencentCaptcha } from './tencent.ts';

type Rule = { rule: string; appid: string; ticket?: string };

const provider_for_rule: Record<string, (new (options: CaptchaOptions, rule: Rule) => Captcha) | undefined> = {
  GEETEST: GeetestCaptcha,
  TENCENT: VxTencentCaptcha,
  NETEASE: NeteaseCaptcha,
  NEXTDATA: SMCaptcha,
  ALIYUN: AliyunCaptcha,
};

/** Empty where it cannot be had, and where no vendor is configured that the answer could name. */
async function device_fingerprint() {
  if (Object.keys(sdk_config.captcha?.scripts ?? {}).length === 0) return '';
  try {
    const agent = await (await import('@fingerprintjs/fingerprintjs')).load({ monitoring: false });
    return (await agent.get()).visitorId;
  } catch {
    return '';
  }
}

/** Asks the rule service which captcha this user must solve, if any. */
export class VelmoraCaptcha {
  readonly pid: string;

  constructor({ pid }: { pid: string }) {
    this.pid = pid;
  }

  async get_rule_from_server(identity: string, scene = '') {
    const deviceId = await device_fingerprint();
    const question = {
      identity,
      scene,
      pid: sdk_config.pid || this.pid,
      deviceId,
      timestamp: Math.floor(Date.now() / 1000),
    };
    return (await post<Rule | null>('GET_RULE', question)).data;
  }

  /** The caller runs `init`, then `show`. Gives nothing for a rule that cannot be followed. */
  async get_captcha(options: CaptchaOptions): Promise<Captcha | undefined> {
    const rule = await this.get_rule_from_server(options.identity, options.scene);
    if (!rule) return undefined;
    if (!Object.hasOwn(CAPTCHA_SCRIPTS, rule.rule)) return new DisableCaptcha(options, rule.ticket);
    const Provider = provider_for_rule[rule.rule];
    return Provider && rule.appid ? new Provider(options, rule) : undefined;
  }
}
