import { is_cdn_url, to_backup_url } from '#app/config/cdn_hosts.ts';
import { type ImageBudget, image_budget } from '#app/utils/image_budget.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { drawable_svg } from '#app/utils/read_svg.ts';
import { is_url } from '#app/utils/urls.ts';
import { offline_material_folder } from './default_resource_images.ts';
import { fetch_file } from './fetch_file.ts';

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

/** Gives a data URL, or the given text, that is known to load as an image. Those of one project share a budget. */
export async function get_checked_image_data_url(url: string, budget = image_budget()): Promise<string> {
  const is_address = is_url(url) || url.includes(offline_material_folder);
  const data_url = is_address ? await fetch_data_url(url) : url;
  if (is_address && !data_url.includes('image')) throw new Error('INVAILD IMAGE URL');
  const showable = data_url.startsWith('data:image/svg') ? await make_showable(data_url, budget) : data_url;
  await check_image(showable, budget);
  return showable;
}

async function make_showable(svg_url: string, budget: ImageBudget) {
  const text = await (await fetch(svg_url)).text();
  const source = drawable_svg(text, budget);
  return source === text ? svg_url : read_as_data_url(new Blob([source], { type: 'image/svg+xml' }));
}

async function check_image(url: string, budget: ImageBudget) {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  await new Promise((resolve, reject) => {
    image.onload = resolve;
    image.onerror = reject;
    image.src = url;
  });
  const { width, height } = image;
  if (!width || !height) throw new Error('Img size invalid');
  // An SVG is drawn in the size that is needed.
  if (!url.startsWith('data:image/svg')) budget.add_bitmap(width, height, url.length);
}
