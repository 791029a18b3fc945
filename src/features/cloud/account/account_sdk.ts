/** The client of the account service. It imports nothing of the editor, which loads it on demand. */
import { type AuthConfig, set_auth_config } from './auth_config.ts';
import { DisableCaptcha } from './captcha/captcha_base.ts';
import { GeetestCaptcha } from './captcha/geetest.ts';
import { NeteaseCaptcha } from './captcha/netease.ts';
import * as page_tools from './captcha/page_tools.ts';
import { SMCaptcha } from './captcha/shumei.ts';
import { VxTencentCaptcha } from './captcha/tencent.ts';
import { VelmoraCaptcha } from './captcha/velmora_captcha.ts';
import * as cookies from './cookies.ts';
import { VelmoraError } from './errors.ts';
import * as input_checks from './input_checks.ts';
import { VelmoraAuth } from './velmora_auth.ts';

export { init } from './environments.ts';
export { ERROR, VelmoraError } from './errors.ts';
export { VelmoraApi } from './paths.ts';
export { VelmoraRequest } from './request.ts';

/**
 * The instance made last. Another `init` replaces it here, but whoever kept the earlier one goes
 * on using that.
 */
let instance: VelmoraAuth | undefined;

export const auth = {
  VelmoraAuth,
  init(config: AuthConfig) {
    // Has to precede the constructor: `AuthTransport` copies the product code, pid and platform
    // out of the configuration when it is built.
    set_auth_config(config);
    // Only the presence of the key counts, so an explicit undefined passes.
    if (!Object.hasOwn(config, 'platform')) throw new Error('Auth init fail.Check init params.');
    instance = new VelmoraAuth();
    return instance;
  },
  get_auth_instance() {
    // Callers get an instance or an error, never undefined.
    if (instance) return instance;
    throw new VelmoraError({ message: 'Yrra SDK error: Please run init() correctly, before get_auth_instance().' });
  },
};

export const captcha = { DisableCaptcha, GeetestCaptcha, NeteaseCaptcha, SMCaptcha, VelmoraCaptcha, VxTencentCaptcha };

/**
 * One flat object: if two of the modules exported the same name, the later one would win.
 */
export const U = { ...input_checks, ...cookies, ...page_tools };
