/** Puts sounds on the CDN, and their URLs into what is saved to the cloud. */
import { get_audio_url, set_audio_cdn_url } from '#assets/resources/audio_url_registry.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { create_upload_books } from '#assets/resources/upload_books.ts';
import type { AudioRecord } from '#document/project_document.ts';
import { open_project_signal } from '#document/project_info.ts';

/** Resolves with the URL; with the empty text while nobody is signed in. */
export const upload_sound_blob = (blob: Blob) =>
  get_resource_manager().save_to_cdn(blob, { file_type: blob.type, bucket: 'static', signal: open_project_signal() });

export const upload_sound_data = async (data_url: string) => upload_sound_blob(await (await fetch(data_url)).blob());

const books = create_upload_books('audio', { get: get_audio_url, set_cdn_url: set_audio_cdn_url });

export const {
  note_uploaded: note_uploaded_sound,
  find_uploaded: find_uploaded_sound,
  collect_uploads: collect_sounds_to_upload,
} = books;

export function upload_sound_in_background(id: string) {
  const { base64_url, cdn_url } = get_audio_url(id) ?? {};
  if (base64_url && !cdn_url) books.upload_in_background(id, base64_url, upload_sound_data);
}

/** Puts the URLs of uploaded sounds into records that are about to be saved. With `keep_url` only `cdn_url` is set. */
export function restore_sound_urls_for_save(
  records: Record<string, AudioRecord & { base64_url?: string }>,
  keep_url = false,
) {
  for (const record of Object.values(records)) delete record.base64_url;
  return books.restore_urls(records, keep_url);
}
