/** Puts sounds on the CDN, and their URLs into what is saved to the cloud. */
import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_audio_url } from '#assets/resources/audio_url_registry.ts';
import { offline_material_folder } from '#assets/resources/default_resource_images.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import type { AudioRecord } from '#document/project_document.ts';

/** Resolves with the URL; with the empty text while nobody is signed in. */
export const upload_sound_blob = (blob: Blob) =>
  get_resource_manager().save_to_cdn(blob, { file_type: blob.type, bucket: 'static', file_category: 'audio' });

/**
 * Uploads a sound that exists only as data. Co-editors fetch it by its URL, so a shared work waits for that; any other
 * gets the empty text at once, and its URLs from the cloud save.
 */
export async function upload_sound_data(data_url: string): Promise<string> {
  const { project_state, userinfo_state } = app_store.get_state();
  if (!userinfo_state.is_login) return '';
  const upload = fetch(data_url).then(async (response) => upload_sound_blob(await response.blob()));
  if (project_state.is_coll_work) return upload;
  upload.catch(() => {});
  return '';
}

type SoundUpload = { id: string; base64: string; type: 'audio' };

/** The sounds that have no URL yet, or one that only this computer knows. */
export function collect_sounds_to_upload(audio: Record<string, AudioRecord>): SoundUpload[] {
  return Object.keys(audio).flatMap((id) => {
    const { cdn_url, base64_url } = get_audio_url(id) ?? {};
    const is_pending = base64_url && (!cdn_url || cdn_url.includes(offline_material_folder));
    return is_pending ? { id, base64: base64_url, type: 'audio' as const } : [];
  });
}

/** Puts the URLs of uploaded sounds into records that are about to be saved. With `keep_url` only `cdn_url` is set. */
export function restore_sound_urls_for_save(
  records: Record<string, AudioRecord & { base64_url?: string }>,
  keep_url = false,
) {
  const { local_path, cdn_path } = get_client_config();
  for (const record of Object.values(records)) {
    delete record.base64_url;
    const url = get_audio_url(record.id)?.cdn_url;
    if (!url) continue;
    record.cdn_url = url.replace(`${local_path}new_offline_material/`, cdn_path);
    if (!keep_url) record.url = record.cdn_url;
  }
  return records;
}
