import { OUTSIDE_PATH } from './outside_sites.ts';

/** Subdomains that are web sites, which the local services don't stand in for. */
const SITES = ['community', 'feedback', 'help', 'help-int', 'int', 'tavlon3', 'www'];

/** The client configuration with every URL of the maker's servers pointing to the local services at `url`. */
export function local_config(text: string, url: string) {
  const { hostname, port, host } = new URL(url);
  const to_local = (_all: string, scheme: string, subdomain: string) => {
    if (scheme === 'wss') return `ws://${host}`;
    return SITES.includes(subdomain) ? url + OUTSIDE_PATH : url;
  };
  const config = JSON.parse(text.replace(/(https|wss):\/\/([\w-]+)[\w.-]*\.example(?::\d+)?/g, to_local));
  return {
    ...config,
    // The API's URL is put together from its host and its port.
    api: { ...config.api, host: `http://${hostname}`, port },
    bundler: { ...config.bundler, cdn_path: `${url}${OUTSIDE_PATH}/` },
  };
}
