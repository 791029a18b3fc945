import { image_checks } from '#app/images/image_checks.ts';
import { is_blob_url } from '#app/utils/urls.ts';
import { mark_broken_style, unmark_broken_style } from '#assets/resources/broken_styles.ts';
import { offline_material_folder } from '#assets/resources/default_resource_images.ts';
import { fetch_image_data_url, get_checked_image_data_url } from '#assets/resources/image_url_fetcher.ts';
import { add_late_image, add_style_url } from '#assets/resources/style_url_registry.ts';

export const holds_image = (url: string) => url.startsWith('data:');

/**
 * The first image when it can be shown, else the one behind the URL, else the empty text. The checks note the name of one
 * that is refused.
 */
export async function resolve_style_image(
  image: string,
  url = '',
  checks = image_checks(),
  name = '',
): Promise<string> {
  const faults: unknown[] = [];
  const note_fault = (error: unknown) => {
    faults.push(error);
    return '';
  };
  const show = (source: string) => get_checked_image_data_url(source, checks).catch(note_fault);
  const shown = (image && (await show(image))) || (url && (await fetch_image_data_url(url).then(show, note_fault)));
  if (!shown) for (const fault of faults) checks.note(name, fault);
  return shown;
}

/** Makes data of URLs that only this computer knows. */
export async function as_shareable_url(url: string): Promise<string> {
  if (is_blob_url(url)) return fetch_image_data_url(url);
  return url.includes(offline_material_folder) ? get_checked_image_data_url(url) : url;
}

/**
 * Notes the image of a style. Without one the fallback shows; the URL, and data that this computer cannot show,
 * are kept for the next time.
 */
export function register_style_image(style_id: string, image: string, url?: string, stored = '') {
  add_style_url(style_id, image || stored, url);
  if (image) unmark_broken_style(style_id);
  else mark_broken_style(style_id);
}

/** Notes the image of a style that has shown the fallback until now. The project has not changed. */
export function register_late_image(style_id: string, image: string) {
  add_late_image(style_id, image);
  unmark_broken_style(style_id);
}
