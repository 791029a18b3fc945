import { get_client_config } from '#app/config/client_config.ts';
import { offline_material_folder } from './default_resource_images.ts';

/** An image or a sound to be uploaded. */
export type Upload<Type extends string> = { id: string; base64: string; type: Type };

type Registry = {
  get(id: string): { base64_url: string; cdn_url?: string } | undefined;
  set_cdn_url(id: string, cdn_url: string): void;
};
type SavedRecord = { id: string; url?: string; cdn_url?: string };

/** Where everybody finds it: a copy of the library is on this computer alone. */
export const shared_url = (url = '') => (url.includes(offline_material_folder) ? '' : url);

/** What of a registry is uploaded, and where it is then. */
export function create_upload_books<Type extends string>(type: Type, { get, set_cdn_url }: Registry) {
  /** Notes the URL, unless the record has other data meanwhile or belongs to another project. */
  function note_uploaded({ id, base64 }: Omit<Upload<Type>, 'type'>, url: string) {
    if (url && get(id)?.base64_url === base64) set_cdn_url(id, url);
  }
  /** Where the data is by now, unless the record has other data meanwhile. */
  function find_uploaded({ id, base64 }: Omit<Upload<Type>, 'type'>) {
    const { base64_url, cdn_url } = get(id) ?? {};
    return base64_url === base64 ? shared_url(cdn_url) : '';
  }
  return {
    note_uploaded,
    find_uploaded,

    /** For later, so that saving to the cloud has less to do. */
    upload_in_background(id: string, base64: string, upload: (base64: string) => Promise<string>) {
      if (find_uploaded({ id, base64 })) return;
      upload(base64).then(
        (url) => note_uploaded({ id, base64 }, url),
        (error) => console.warn(`The ${type} ${id} could not be uploaded`, String(error?.message ?? error)),
      );
    },

    /** Those of the records that have no URL yet, or one that only this computer knows. */
    collect_uploads: (records: Record<string, unknown>): Upload<Type>[] =>
      Object.keys(records).flatMap((id) => {
        const { cdn_url, base64_url } = get(id) ?? {};
        return base64_url && !shared_url(cdn_url) ? { id, base64: base64_url, type } : [];
      }),

    /** Puts the URLs into records that are about to be saved. With `keep_url` the data itself stays in `url`. */
    restore_urls<R extends SavedRecord>(records: Record<string, R>, keep_url = false) {
      const { local_path, cdn_path } = get_client_config();
      for (const record of Object.values(records)) {
        const url = get(record.id)?.cdn_url;
        if (!url) continue;
        record.cdn_url = url.replace(`${local_path}new_offline_material/`, cdn_path);
        if (!keep_url) record.url = record.cdn_url;
      }
      return records;
    },
  };
}
