import { get_api_origin, get_client_config } from '#app/config/client_config.ts';
import { get_audio_urls, set_audio_cdn_url } from '#assets/resources/audio_url_registry.ts';
import { get_style_urls, set_style_cdn_url } from '#assets/resources/style_url_registry.ts';

type Resource = { id: string; cdn_url?: string; base64_url: string };

/** URLs of files that the local store is known to have. */
export const stored_urls = new Set<string>();

async function is_stored(url: string) {
  if (!stored_urls.has(url) && url.startsWith(`${get_api_origin()}/`) && (await fetch(url, { method: 'HEAD' })).ok)
    stored_urls.add(url);
  return stored_urls.has(url);
}

const forget_lost = (registry: () => Record<string, Resource>, set_url: (id: string, url: string) => void) =>
  Object.values(registry()).map(async ({ id, cdn_url, base64_url }) => {
    if (cdn_url && base64_url && !(await is_stored(cdn_url)) && registry()[id]?.cdn_url === cdn_url) set_url(id, '');
  });

/**
 * Each computer has a store of its own, under the same origin. A project file from another one names URLs that lead
 * nowhere here: they are forgotten, so that its images and sounds are uploaded again.
 */
export async function forget_lost_uploads() {
  if (!get_client_config().uses_local_services) return;
  await Promise.all([
    ...forget_lost(get_style_urls, set_style_cdn_url),
    ...forget_lost(get_audio_urls, set_audio_cdn_url),
  ]);
}
