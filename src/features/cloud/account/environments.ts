export type HostType = 'tarsk' | 'platform';
/** `tarsk` serves accounts and tokens, `platform` the captchas. */
type Hosts = Record<HostType, string>;

type CaptchaSettings = { scripts: Record<string, string>; aliyun_app_key: string; shumei_organization: string };

type SdkConfig = {
  env?: string;
  /** Of the token cookies; empty for the page's own host. */
  domain?: string;
  /** Counts only together with `env`. */
  host?: Hosts;
  /** With it, calls that need a token carry an Authorization header; without it the cookies identify the user. */
  auth_version?: string;
  client_id?: string;
  /** In milliseconds. */
  requestTimeout?: number;
  pid?: string;
  custom_headers?: Record<string, string>;
  captcha?: CaptchaSettings;
};

const environment = (env: string, subdomain: string) => ({
  env,
  host: { tarsk: `https://${subdomain}api.tavlon.example`, platform: `https://${subdomain}open.tavlon.example` },
  domain: '.tavlon.example',
});

const production = environment('prod', '');

const ENVIRONMENTS = [
  production,
  environment('dev', 'dev-'),
  environment('staging', 'staging-'),
  environment('api-test', 'test-'),
  environment('test', 'test-'),
  environment('press', 'press-'),
];

export let current_environment = production;
export let sdk_config: SdkConfig = {};

export function init(config: SdkConfig) {
  const chosen = ENVIRONMENTS.find(({ env }) => env === config.env);
  if (chosen) {
    current_environment = chosen;
    chosen.host = config.host ?? chosen.host;
  } else if (config.env !== undefined)
    console.warn(`Unknown env "${config.env}", config has been set to default value.`);
  current_environment.domain = config.domain ?? current_environment.domain;
  sdk_config = config;
}
