import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { find_known_url, get_style_url, set_style_cdn_url } from '#assets/resources/style_url_registry.ts';
import { create_upload_books, shared_url } from '#assets/resources/upload_books.ts';
import { open_project_signal } from '../project_info.ts';
import { get_styles_of } from './owned_styles.ts';

/** Gives the URL, or the empty text while nobody is signed in. */
export const upload_style_image = async (image: string): Promise<string> =>
  shared_url(find_known_url(image)) ||
  get_resource_manager().save_to_cdn(image, { bucket: 'static', is_base64: true, signal: open_project_signal() });

const books = create_upload_books('style', { get: get_style_url, set_cdn_url: set_style_cdn_url });

export const {
  note_uploaded: note_uploaded_style,
  find_uploaded: find_uploaded_style,
  collect_uploads: collect_style_uploads,
  restore_urls: restore_style_cdn_urls,
} = books;

export function upload_in_background(style_id: string, image: string) {
  if (image) books.upload_in_background(style_id, image, upload_style_image);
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
      signal: open_project_signal(),
      on_uploaded: (index, url) => {
        const upload = uploads[index];
        if (upload) note_uploaded_style(upload, url);
      },
    },
  );
}
