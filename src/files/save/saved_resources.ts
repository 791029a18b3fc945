import { is_online } from '#app/http/check_online.ts';
import { is_data_url, is_url } from '#app/utils/urls.ts';
import { get_audio_url } from '#assets/resources/audio_url_registry.ts';
import { fetch_image_data_url } from '#assets/resources/image_url_fetcher.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { get_style_url } from '#assets/resources/style_url_registry.ts';
import type { CompiledDocument, PackageDocument } from '#document/builders/saved_forms.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument, VideoEntry } from '#document/project_document.ts';

/** Saving does not wait longer for data that the project has never had on this computer. */
const FETCH_TIME = 3000;

type Resource = { url?: string; cdn_url?: string; base64_url?: string };
type Registered = Pick<Resource, 'cdn_url' | 'base64_url'> | undefined;

async function fetch_data(url: string) {
  if (!is_url(url) || !is_online(url)) return '';
  return fetch_image_data_url(url, FETCH_TIME).catch(() => '');
}

/** The data wherever it is known; for what only a server has, at least the URL. */
async function urls_of(held: Resource = {}, registered: Registered, cached = '') {
  const cdn_url = registered?.cdn_url || held.cdn_url || '';
  const known = [cached, registered?.base64_url, held.base64_url, held.url].find((url) => url && is_data_url(url));
  const url = held.url || cdn_url;
  return { url: known || (await fetch_data(url)) || url, cdn_url };
}

async function cached_sound(id: string) {
  try {
    return String((await get_resource_manager().get_from_indexed_db(id)) ?? '');
  } catch (error) {
    console.warn('The resource cache cannot be read', error);
    return '';
  }
}

async function with_clips(videos: Record<string, VideoEntry>) {
  const clips = Object.values(videos).map(async (video) => ({
    ...video,
    url: (await fetch_data(video.url)) || video.url,
  }));
  return Object.fromEntries((await Promise.all(clips)).map((video) => [video.id, video]));
}

/** Puts every image, sound and video into a built document, so that it opens without a network. */
export async function with_resource_data<D extends ProjectDocument | CompiledDocument | PackageDocument>(
  tpx: D,
): Promise<D> {
  const { theatre, audio } = open_document();
  const fill = async <R extends Resource>(
    records: Record<string, R>,
    find: (id: string) => ReturnType<typeof urls_of>,
  ) =>
    Object.fromEntries(
      await Promise.all(
        Object.entries(records).map(async ([id, { base64_url, ...record }]) => [
          id,
          { ...record, ...(await find(id)) },
        ]),
      ),
    ) as Record<string, R>;
  // All are looked up at once: the project may give way to another while some are still on their way.
  const [styles, sounds, videos] = await Promise.all([
    fill(tpx.theatre.styles, (id) => urls_of(theatre.styles[id], get_style_url(id))),
    fill(tpx.audio, async (id) => urls_of(audio[id], get_audio_url(id), await cached_sound(id))),
    'videos' in tpx.theatre ? with_clips(tpx.theatre.videos) : undefined,
  ]);
  return { ...tpx, theatre: { ...tpx.theatre, styles, ...(videos && { videos }) }, audio: sounds };
}

/** The names of what a document still has only on a server. */
export const names_of_missing = ({ theatre, audio }: ProjectDocument) =>
  [theatre.styles, theatre.videos, audio]
    .flatMap((records): { name: string; url: string }[] => Object.values(records))
    .flatMap(({ name, url }) => (is_url(url) ? name : []));
