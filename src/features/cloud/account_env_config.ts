import { type AccountEnv, get_client_config, is_account_env } from '#app/config/client_config.ts';

/** What the account SDK calls each environment. */
const SDK_NAMES: Record<AccountEnv, string> = {
  development: 'dev',
  test: 'api-test',
  staging: 'staging',
  production: 'prod',
};

let current: AccountEnv = 'production';

export function set_account_env(name: string) {
  if (is_account_env(name)) current = name;
}

export function get_account_env_config() {
  const { environments, oversea_gateway, third_party_login_prefix, wechat_app_id, qq_app_id } =
    get_client_config().account;
  const { api, open_service, community } = environments[current];
  return {
    thirdPartyLoginPrefix: third_party_login_prefix,
    wechatAppId: wechat_app_id,
    qqAppId: qq_app_id,
    api: { host: api },
    yrra: {
      host: { tarsk: api, platform: open_service },
      overseaHost: { tarsk: `${oversea_gateway}/platform-account-api`, platform: `${oversea_gateway}/open-service` },
    },
    yrraEnv: SDK_NAMES[current],
    redirectUrl: community,
  };
}
