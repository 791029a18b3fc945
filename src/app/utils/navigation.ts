import { get_api_origin, get_client_config } from '#app/config/client_config.ts';
import { get_ipc_renderer, is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { get_language_tag } from '#app/i18n/i18n_core.ts';
import { get_iframe_platform, is_in_iframe } from '#app/url/url_params.ts';

/**
 * Opens a web page in the system's browser or in a new window. Servers name some: a script URL opens nothing. Gives the
 * window: browsers refuse one that comes seconds after the user's last press.
 */
export function open_url(url: string) {
  if (!url || !URL.canParse(url, location.href)) return;
  const target = new URL(url, location.href);
  if (!/^https?:$/.test(target.protocol)) return;
  // The browser may have another language than the editor.
  const is_own_page = get_client_config().uses_local_services && target.origin === get_api_origin();
  if (is_own_page) target.searchParams.set('lang', get_language_tag() ?? '');
  const opened = is_own_page ? target.href : url;
  if (!is_desktop_app()) return window.open(opened);
  get_ipc_renderer()?.send('open-url', opened);
}

/**
 * Gives the page the URL of the open work, such as "#" and its id. It takes the place of the one before: going back
 * would change the URL alone, and a reload then open another work than the one on the screen.
 */
export function push_url_state(suffix: string) {
  if (is_in_iframe() && get_iframe_platform()) return;
  const path = `${location.protocol}//${location.host}${location.pathname}${suffix}`;
  history.replaceState({ path }, '', path);
}
