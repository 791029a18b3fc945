import { get_api_origin, get_client_config } from '#app/config/client_config.ts';
import { get_audio_urls, set_audio_cdn_url } from '#assets/resources/audio_url_registry.ts';
import { get_style_urls, set_style_cdn_url } from '#assets/resources/style_url_registry.ts';

type Resource = { id: string; cdn_url?: string; base64_url: string };

/** What is uploaded of a registry, and is here, too. */
const uploads_in = (resources: Record<string, Resource>, set_url: (id: string, url: string) => void) =>
  Object.values(resources).flatMap(({ id, cdn_url, base64_url }) =>
    cdn_url && base64_url ? { url: cdn_url, forget: () => set_url(id, '') } : [],
  );
const get_uploads = () => [
  ...uploads_in(get_style_urls(), set_style_cdn_url),
  ...uploads_in(get_audio_urls(), set_audio_cdn_url),
];

/** URLs of files that the local store is known to have. */
export const stored_urls = new Set<string>();

async function is_stored(url: string) {
  if (!stored_urls.has(url) && url.startsWith(`${get_api_origin()}/`) && (await fetch(url, { method: 'HEAD' })).ok)
    stored_urls.add(url);
  return stored_urls.has(url);
}

/**
 * Each computer has a store of its own, under the same origin. A project file from another one names URLs that lead
 * nowhere here: they are forgotten, so that its images and sounds are uploaded again.
 */
export async function forget_lost_uploads() {
  if (!get_client_config().uses_local_services) return;
  const lost = new Set<string>();
  const check = async (url: string) => void ((await is_stored(url)) || lost.add(url));
  await Promise.all([...new Set(get_uploads().map(({ url }) => url))].map(check));
  // Copies may have been made meanwhile.
  for (const { url, forget } of get_uploads()) if (lost.has(url)) forget();
}
