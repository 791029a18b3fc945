import { get_client_config } from '#app/config/client_config.ts';

/** Only pages of the maker's domain, and those listed by name, may steer the editor. */
export function is_trusted_origin(origin: string) {
  const { iframe_white_list, domain } = get_client_config();
  if (iframe_white_list.includes(origin)) return true;
  if (!URL.canParse(origin)) return false;
  const { protocol, hostname } = new URL(origin);
  return protocol === 'https:' && (hostname === domain || hostname.endsWith(`.${domain}`));
}
