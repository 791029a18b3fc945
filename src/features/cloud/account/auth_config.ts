/*
 * Keeps the account module's one configuration and checks it on the way in. Importers read a live
 * binding, so they see a replacement at once, but values copied out earlier stay as they were.
 */
import { sdk_error } from './errors.ts';

export type AuthConfig = {
  /** The product id. */
  pid: string;
  /** The captcha id. */
  appid?: string | number;
  product_code: string | number;
  platform: unknown;
};

/**
 * `platform` is not checked here; `auth.init` tests that it is present.
 */
const AUTH_INIT_SCHEMA = { pid: ['string'], appid: ['string', 'number'], product_code: ['string', 'number'] };

export let auth_config: AuthConfig = { pid: '', appid: '', product_code: '', platform: '' };

/** A configuration that is refused changes nothing. */
export function set_auth_config(config: AuthConfig) {
  if (!config) throw new Error('you should specify a config to init Yrra auth module');
  // Writes into the caller's object. A missing `appid` becomes the empty text, which the check
  // below accepts.
  config.appid ||= '';
  for (const [key, kinds] of Object.entries(AUTH_INIT_SCHEMA)) {
    const value = config[key as keyof AuthConfig];
    if (!value && value !== '') throw sdk_error('INVALID_INIT_PARAMS', `${key} is required,but got null or undefined`);
    if (!kinds.includes(typeof value))
      throw sdk_error('INVALID_INIT_PARAMS', `${key} should be type of ${kinds.join(' or ')},but got ${typeof value}`);
  }
  auth_config = config;
}
