/** Puts sounds on the CDN, and their URLs into what is saved to the cloud. */
import { get_client_config } from '#app/config/client_config.ts';
import { get_audio_url, set_audio_cdn_url } from '#assets/resources/audio_url_registry.ts';
import { offline_material_folder } from '#assets/resources/default_resource_images.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import type { AudioRecord } from '#document/project_document.ts';
import { open_project_signal } from '#document/project_info.ts';

/** Resolves with the URL; with the empty text while nobody is signed in. */
export const upload_sound_blob = (blob: Blob) =>
  get_resource_manager().save_to_cdn(blob, { file_type: blob.type, bucket: 'static', signal: open_project_signal() });

export const upload_sound_data = async (data_url: string) => upload_sound_blob(await (await fetch(data_url)).blob());

type SoundUpload = { id: string; base64: string; type: 'audio' };

/** Notes the URL of an uploaded sound, unless another project has been opened meanwhile. */
export function note_uploaded_sound({ id, base64 }: Omit<SoundUpload, 'type'>, url: string) {
  if (url && get_audio_url(id)?.base64_url === base64) set_audio_cdn_url(id, url);
}

/** Uploads a registered sound for later, so that saving to the cloud has less to do. */
export function upload_sound_in_background(id: string) {
  const { base64_url: base64, cdn_url } = get_audio_url(id) ?? {};
  if (!base64 || cdn_url) return;
  upload_sound_data(base64).then(
    (url) => note_uploaded_sound({ id, base64 }, url),
    (error) => console.warn('A sound could not be uploaded', String(error?.message ?? error)),
  );
}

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
