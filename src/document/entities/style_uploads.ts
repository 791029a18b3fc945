import { get_client_config } from '#app/config/client_config.ts';
import { offline_material_folder } from '#assets/resources/default_resource_images.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { get_style_url, set_style_cdn_url } from '#assets/resources/style_url_registry.ts';
import type { StyleRecord } from '../project_document.ts';
import { open_project_signal } from '../project_info.ts';
import { get_styles_of } from './owned_styles.ts';

const UPLOAD_TIMEOUT = 20_000;

/** Gives the URL, or the empty text while nobody is signed in. */
export const upload_style_image = (image: string): Promise<string> =>
  get_resource_manager().save_to_cdn(image, { bucket: 'static', is_base64: true, signal: open_project_signal() });

/** Notes the URL of an uploaded image, unless the style has been given another image meanwhile. */
export function note_uploaded_style({ id, base64 }: Omit<StyleUpload, 'type'>, url: string) {
  if (url && get_style_url(id)?.base64_url === base64) set_style_cdn_url(id, url);
}

/** Uploads an image for later, so that saving to the cloud has less to do. */
export function upload_in_background(style_id: string, image: string) {
  if (!image) return;
  upload_style_image(image).then(
    (url) => note_uploaded_style({ id: style_id, base64: image }, url),
    (error) => console.error('An image could not be uploaded', String(error?.message ?? error)),
  );
}

type StyleUpload = { id: string; base64: string; type: 'style' };

/** The images of these styles that have no URL yet, or one that only the desktop application knows. */
export function collect_style_uploads(styles: Record<string, StyleRecord>): StyleUpload[] {
  return Object.keys(styles).flatMap((id) => {
    const record = get_style_url(id);
    const is_pending = record?.base64_url && (!record.cdn_url || record.cdn_url.includes(offline_material_folder));
    return is_pending ? { id, base64: record.base64_url, type: 'style' as const } : [];
  });
}

/** Uploads every image of the project that has no URL yet. */
export async function upload_pending_styles() {
  const uploads = collect_style_uploads(get_styles_of());
  if (uploads.length === 0) return;
  await get_resource_manager().save_to_cdn(
    uploads.map(({ base64 }) => base64),
    {
      bucket: 'static',
      is_base64: true,
      timeout: UPLOAD_TIMEOUT,
      signal: open_project_signal(),
      on_uploaded: (index, url) => {
        const upload = uploads[index];
        if (upload) note_uploaded_style(upload, url);
      },
    },
  );
}

/**
 * Puts the URLs of uploaded images into styles that are about to be saved.
 * With `keep_url` the image itself stays in `url`.
 */
export function restore_style_cdn_urls(styles: Record<string, StyleRecord>, keep_url = false) {
  const { local_path, cdn_path } = get_client_config();
  for (const style of Object.values(styles)) {
    const url = get_style_url(style.id)?.cdn_url;
    if (!url) continue;
    style.cdn_url = url.replace(`${local_path}new_offline_material/`, cdn_path);
    if (!keep_url) style.url = style.cdn_url;
  }
  return styles;
}
