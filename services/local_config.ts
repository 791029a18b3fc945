import { OUTSIDE_PATH } from './outside_sites.ts';
import { UPLOAD_PATH } from './uploads/uploads.ts';

/** Subdomains that are web sites, which the local services don't stand in for. */
const SITES = ['community', 'feedback', 'help', 'help-int', 'int', 'player', 'tavlon3', 'www'];

/** The text with every URL of the maker's servers pointing to the local services at `url`. */
export function with_local_hosts(text: string, url: string) {
  const to_local = (_all: string, scheme: string, subdomain: string) => {
    if (scheme === 'wss') return `ws://${new URL(url).host}`;
    return SITES.includes(subdomain) ? url + OUTSIDE_PATH : url;
  };
  return text.replace(/(https|wss):\/\/([\w-]+)[\w.-]*\.example(?::\d+)?/g, to_local);
}

/** The client configuration for the local services at `url`. Beside real servers they only reach the devices. */
export function local_config(text: string, url: string) {
  const devices = { hardware_assistant: `${url}/sp`, link_service: `${url}/link` };
  const given = JSON.parse(text);
  if (!given.api.host.endsWith('.example')) return { ...given, ...devices };
  const config = JSON.parse(with_local_hosts(text, url));
  const buckets = [{ name: 'local', provider: 'qiniu', region: 'local', upload_url: url + UPLOAD_PATH }];
  return {
    ...config,
    uses_local_services: true,
    ...devices,
    api: { ...config.api, port: '' },
    account: { ...config.account, cookie_domain: '', wechat_app_id: '', qq_app_id: '' },
    cdn_buckets: { static: buckets, ocean: buckets },
    bundler: { ...config.bundler, cdn_path: `${url}${OUTSIDE_PATH}/` },
  };
}
