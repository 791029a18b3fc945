import { SignedOut } from '#app/ask_to_sign_in.ts';
import { app_store } from '#app/store/app_store.ts';
import { is_data_url } from '#app/utils/urls.ts';
import type { CdnUploadOptions, Uploadable } from '#assets/resources/cdn_uploader.ts';
import { clear_pending_resources, get_pending_resources } from '#assets/resources/pending_resources.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import {
  collect_style_uploads,
  find_uploaded_style,
  note_uploaded_style,
  restore_style_cdn_urls,
} from '#document/entities/style_uploads.ts';
import { open_document } from '#document/open_document.ts';
import type { AudioRecord, ProjectDocument, StyleRecord } from '#document/project_document.ts';
import {
  collect_sounds_to_upload,
  find_uploaded_sound,
  note_uploaded_sound,
  restore_sound_urls_for_save,
} from '#features/sounds/sound_uploads.ts';
import { bind_uploaded_urls } from '../cloud_work_api.ts';
import { json_file } from './json_file.ts';
import { stored_urls } from './lost_uploads.ts';

/** A built project or package. The steps write URLs into it. */
type WithResources = { theatre: { styles: Record<string, StyleRecord> }; audio: Record<string, AudioRecord> };
type SaveResource = { id: string; base64: string; type: 'style' | 'audio' };

/** Rejects unless every item got a URL: the uploader answers with none once the user is signed out. */
export async function upload_all(items: Uploadable[], options: CdnUploadOptions) {
  const urls = [await get_resource_manager().save_to_cdn(items, options)].flat().filter(Boolean);
  if (urls.length < items.length)
    throw app_store.get_state().userinfo_state.is_login ? new Error('Not every file was uploaded.') : new SignedOut();
  return urls;
}

export const upload_one = async (item: Uploadable, options: CdnUploadOptions) =>
  String((await upload_all([item], options))[0]);

/**
 * Writes the URLs that are known into a document that has just been built, and lists what has none. Both at once: the
 * user may change or delete an image while the others are being uploaded.
 */
export function collect_save_resources({ theatre, audio }: WithResources): SaveResource[] {
  restore_style_cdn_urls(theatre.styles);
  restore_sound_urls_for_save(audio);
  return [...collect_style_uploads(theatre.styles), ...collect_sounds_to_upload(audio)];
}

/** Each URL goes into the document, and into its registry for the next save. What went up in the background is there. */
export async function upload_save_resources(
  document: WithResources,
  resources: SaveResource[],
  { signal, on_progress }: { signal?: AbortSignal; on_progress?: () => void } = {},
) {
  function on_uploaded(index: number, url: string) {
    const { id, base64, type } = resources[index] as SaveResource;
    Object.assign((type === 'style' ? document.theatre.styles : document.audio)[id] ?? {}, { url, cdn_url: url });
    const note = type === 'style' ? note_uploaded_style : note_uploaded_sound;
    note({ id, base64 }, url);
    stored_urls.add(url);
    on_progress?.();
  }
  function find_stored(index: number) {
    const resource = resources[index] as SaveResource;
    return resource.type === 'style' ? find_uploaded_style(resource) : find_uploaded_sound(resource);
  }
  const options = { bucket: 'static', is_base64: true, find_stored, on_uploaded, signal } as const;
  await upload_all(
    resources.map(({ base64 }) => base64),
    options,
  );
}

/** A clip that came in a file of this computer gets a URL, as one that is chosen does. */
export async function upload_embedded_clips(signal: AbortSignal) {
  const clips = Object.values(open_document().theatre.videos).filter(({ url }) => is_data_url(url));
  for (const { id, url } of clips) {
    const file = await (await fetch(url)).blob();
    const options = { bucket: 'static', file_type: file.type, signal } as const;
    const uploaded = await upload_one(file, options);
    if (!signal.aborted && open_document().theatre.videos[id]?.url === url)
      project_doc_ops.video.set_video_props(id, { url: uploaded });
  }
}

export async function upload_ai_lab_data({ ai_lab = {} }: Pick<ProjectDocument, 'ai_lab'>, signal?: AbortSignal) {
  const models = Object.values(ai_lab) as { data_state?: { data: unknown }; data_url?: string }[];
  // A model whose data has not been fetched keeps the URL that it has.
  const with_data = models.filter((model) => model.data_state);
  const files = await Promise.all(with_data.map((model) => json_file(model.data_state?.data)));
  const urls = await upload_all(files, { prefix: 'tavlon/ai_lab', bucket: 'ocean', signal });
  for (const [index, model] of with_data.entries()) model.data_url = urls[index];
}

/** Gives the URL of a project ("tpx4"), a package ("tpxp"), a compiled document ("json") or a teaching plan. */
export const upload_document = async (
  document: object,
  file_type: 'tpx4' | 'tpxp' | 'json' | 'pdf_tpx',
  signal?: AbortSignal,
) => upload_one(await json_file(document), { bucket: 'static', file_type, signal });

/** What could not be bound waits for the next save. */
export async function bind_pending_resources(work_id: string) {
  const pending = get_pending_resources();
  if (pending.length > 0 && (await bind_uploaded_urls(work_id, pending))) clear_pending_resources();
}
