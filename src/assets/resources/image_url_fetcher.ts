import { is_cdn_url, to_backup_url } from '#app/config/cdn_hosts.ts';
import { type ImageChecks, image_checks, with_size } from '#app/images/image_checks.ts';
import { has_too_many_pixels } from '#app/images/image_refusal.ts';
import { load_undecoded } from '#app/utils/load_undecoded.ts';
import { read_as_data_url, read_as_text } from '#app/utils/read_files.ts';
import { svg_of_bitmap } from '#app/utils/svg.ts';
import { is_url } from '#app/utils/urls.ts';
import { offline_material_folder } from './default_resource_images.ts';
import { fetch_file } from './fetch_file.ts';
import { show_instead, shown_url } from './stand_ins.ts';

let cancellation = new AbortController();

/** Ends every fetch, and those that start before `renew_image_fetch_token`. */
export const cancel_image_fetches = () => cancellation.abort(new Error('cancel request'));

export function renew_image_fetch_token() {
  cancellation = new AbortController();
}

/** Gives the empty text when the server answers without the file. */
async function fetch_data_url(url: string, signal = cancellation.signal): Promise<string> {
  const file = await fetch_file(url, signal);
  return file ? read_as_data_url(file) : '';
}

/** Fetches an image or a sound as a data URL. A file of the content-delivery store has a second host. */
export async function fetch_image_data_url(url: string, time_limit?: number): Promise<string> {
  if (!url) throw new Error('URL is empty');
  const { signal } = cancellation;
  const limited = () => (time_limit ? AbortSignal.any([signal, AbortSignal.timeout(time_limit)]) : signal);
  try {
    return await fetch_data_url(url, limited());
  } catch (error) {
    if (!is_cdn_url(url) || signal.aborted) throw error;
    return fetch_data_url(to_backup_url(url), limited());
  }
}

/** What the program brings along has been looked at before. */
const is_own = (url: string) =>
  new URL(url, document.baseURI).href.startsWith(new URL(offline_material_folder, document.baseURI).href);

/** Gives a data URL, or the given text, that is known to load as an image. Those of one file share their checks. */
export async function get_checked_image_data_url(url: string, checks = image_checks()): Promise<string> {
  const is_address = is_url(url) || url.includes(offline_material_folder);
  const data_url = is_address ? await fetch_data_url(url) : url;
  if (is_address && !data_url.includes('image')) throw new Error('INVAILD IMAGE URL');
  const needs_check = data_url.startsWith('data:image/svg') && !(is_address && is_own(url));
  const checked = needs_check ? await check_svg(data_url, checks) : data_url;
  const size = await size_of_image(shown_url(checked));
  // An SVG is drawn in the size that is needed.
  if (!data_url.startsWith('data:image/svg') && has_too_many_pixels(size)) {
    const { bitmap } = await checks.draw_smaller(checked);
    show_instead(checked, await svg_url(svg_of_bitmap(await read_as_data_url(bitmap), size)));
  }
  return checked;
}

const svg_url = (text: string) => read_as_data_url(new Blob([text], { type: 'image/svg+xml' }));

async function check_svg(url: string, checks: ImageChecks) {
  const text = await read_as_text(await (await fetch(url)).blob());
  const { source, shown } = await checks.drawable_svg(text);
  const sized = with_size(source);
  const checked = sized === text ? url : await svg_url(sized);
  if (shown !== source) show_instead(checked, await svg_url(shown));
  return checked;
}

async function size_of_image(url: string) {
  const { width, height } = await load_undecoded(url);
  if (!width || !height) throw new Error('Img size invalid');
  return { width, height };
}
