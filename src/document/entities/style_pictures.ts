import { app_store } from '#app/store/app_store.ts';
import { is_blob_url, is_url, normalize_uri } from '#app/utils/addresses.ts';
import { fallback_style_image, offline_material_folder } from '#assets/resources/default_resource_images.ts';
import { fetch_image_data_url, get_checked_image_data_url } from '#assets/resources/image_url_fetcher.ts';
import { ResourceManager } from '#assets/resources/resource_manager.ts';
import { add_style_url, get_style_url, set_style_cdn_url } from '#assets/resources/style_url_registry.ts';
import { mark_broken_style } from '../broken_styles.ts';
import { editor_parts } from '../editor_parts.ts';
import { LoadErrorCode } from '../load_error_code.ts';
import type { StyleRecord } from '../project_document.ts';
import { action_add_theatre_style } from '../theatre/theatre_actions.ts';
import { style_summary } from '../theatre/theatre_records.ts';
import { get_styles_of } from './owned_styles.ts';

const MAX_LOADS = 100;
const UPLOAD_TIMEOUT = 20_000;

export const holds_picture = (url: string) => url.startsWith('data:');

/** The first picture when it can be shown, else the one behind the address, else the empty text. */
export async function resolve_style_image(picture: string, address = ''): Promise<string> {
  try {
    if (picture) return await get_checked_image_data_url(picture);
  } catch {
    // The address may still have it.
  }
  return address ? fetch_image_data_url(address).catch(() => '') : '';
}

/** Makes data of addresses that only this computer knows. */
export async function as_shareable_url(url: string): Promise<string> {
  if (is_blob_url(url)) return fetch_image_data_url(url);
  return url.includes(offline_material_folder) ? get_checked_image_data_url(url) : url;
}

let cancel_loading = () => {};

/** Brings the pictures of a project to the stage and into the registry. Rejects when one fails or the load is cancelled. */
export async function load_styles_into_stage(styles: Record<string, StyleRecord>) {
  const waiting = Object.values(styles);
  const cancelled = new Promise<never>((_, reject) => {
    cancel_loading = () => reject(new Error(LoadErrorCode.USER_CANCEL_ERROR));
  });
  const load_waiting = async () => {
    for (let style = waiting.shift(); style; style = waiting.shift()) await load_style(style);
  };
  try {
    await Promise.race([cancelled, Promise.all(Array.from({ length: MAX_LOADS }, load_waiting))]);
  } finally {
    waiting.length = 0;
  }
}

export const cancel_style_loading = () => cancel_loading();

async function load_style(style: StyleRecord) {
  const address = web_address(style);
  const picture = await resolve_style_image(holds_picture(style.url) ? style.url : (style.base64_url ?? ''), address);
  const { id: style_id, rotate_center, adaptive } = style;
  await editor_parts.stage?.add_style(
    { style_id, style_url: picture || fallback_style_image, rotate_center, adaptive },
    undefined,
    true,
  );
  app_store.dispatch(action_add_theatre_style({ style: style_summary(style) }));
  register_style_picture(style_id, picture, address);
}

function web_address(style: StyleRecord): string {
  const address = is_url(style.url) ? style.url : (style.cdn_url ?? '');
  try {
    return normalize_uri(address);
  } catch {
    return address; // It holds a "%" that escapes nothing.
  }
}

/** Notes the picture of a style. Without one the fallback shows, and the address is kept for the next time. */
export function register_style_picture(style_id: string, picture: string, address?: string) {
  add_style_url(style_id, picture, address);
  if (!picture) mark_broken_style(style_id);
}

export const is_shared_live = () => app_store.get_state().project_state.is_coll_work_connected;

/** Gives the address, or the empty text while nobody is signed in. */
export const upload_style_image = (picture: string): Promise<string> =>
  new ResourceManager().save_to_cdn(picture, { bucket: 'static', is_base64: true });

/** Uploads a picture for later, so that saving to the cloud has less to do. */
export function upload_in_background(style_id: string, picture: string) {
  if (!picture) return;
  upload_style_image(picture).then(
    (address) => address && set_style_cdn_url(style_id, address),
    (error) => console.error('A picture could not be uploaded', String(error?.message ?? error)),
  );
}

export type StyleUpload = { id: string; base64: string; type: 'style' };

/** The pictures of these styles that have no address yet, or one that only the desktop application knows. */
export function collect_style_uploads(styles: Record<string, StyleRecord>): StyleUpload[] {
  return Object.keys(styles).flatMap((id) => {
    const record = get_style_url(id);
    const is_pending = record?.base64_url && (!record.cdn_url || record.cdn_url.includes(offline_material_folder));
    return is_pending ? { id, base64: record.base64_url, type: 'style' as const } : [];
  });
}

/** Uploads every picture of the project that has no address yet. */
export async function upload_pending_styles() {
  const uploads = collect_style_uploads(get_styles_of());
  if (uploads.length === 0) return;
  await new ResourceManager().save_to_cdn(
    uploads.map(({ base64 }) => base64),
    {
      bucket: 'static',
      is_base64: true,
      timeout: UPLOAD_TIMEOUT,
      on_uploaded: (index, address) => {
        const upload = uploads[index];
        if (upload) set_style_cdn_url(upload.id, address);
      },
    },
  );
}
