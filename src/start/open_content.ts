import { remove_boot_loader } from '#app/boot_loader.ts';
import { embed_api } from '#app/embed/embed_api.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_iframe_platform, is_in_iframe } from '#app/url/url_params.ts';
import { route_startup_project } from './startup_routing.ts';

/** Opens the project that the editor starts with; inside another page that page sends it. */
export async function open_content(set_language: (code: string) => Promise<void>) {
  if (is_in_iframe() && get_iframe_platform()) void embed_api.is_ready(set_language);
  else await route_startup_project();
  // The boot page's loader stays while a project is on its way; a load covers the editor itself.
  if (!app_store.get_state().loader_state.is_show) remove_boot_loader();
}
