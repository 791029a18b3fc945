import { get_ipc_renderer, is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { get_iframe_platform, is_in_iframe } from '#app/url/url_params.ts';

/** Opens a web page in the system's browser or in a new window. Servers name some: a script URL opens nothing. */
export function open_url(url: string) {
  if (!url || !/^https?:$/.test(URL.parse(url, location.href)?.protocol ?? '')) return;
  if (is_desktop_app()) get_ipc_renderer()?.send('open-url', url);
  else window.open(url);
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
