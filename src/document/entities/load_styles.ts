import { type ImageChecks, image_checks } from '#app/images/image_checks.ts';
import { app_store } from '#app/store/app_store.ts';
import { is_url, normalize_uri } from '#app/utils/urls.ts';
import { show_refused_images } from '#assets/images/show_refused_images.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { editor_parts } from '../editor_parts.ts';
import { LoadErrorCode } from '../load_error_code.ts';
import type { StyleRecord } from '../project_document.ts';
import { set_theatre_state } from '../theatre/theatre_actions.ts';
import { theatre_view } from '../theatre/theatre_mirror.ts';
import { holds_image, register_style_image, resolve_style_image } from './style_images.ts';

const MAX_LOADS = 100;

let cancel_loading = () => {};

/**
 * Brings the images of a project to the stage and into the registry. Rejects when one fails or the load is cancelled;
 * images that are still on their way then change nothing any more.
 */
export async function load_styles_into_stage(styles: Record<string, StyleRecord>, on_loaded = () => {}) {
  const waiting = Object.values(styles);
  const checks = image_checks();
  let is_wanted = true;
  const cancelled = new Promise<never>((_, reject) => {
    cancel_loading = () => reject(new Error(LoadErrorCode.USER_CANCEL_ERROR));
  });
  const load_waiting = async () => {
    for (let style = waiting.shift(); style; style = waiting.shift()) {
      await load_style(style, checks, () => is_wanted);
      if (is_wanted) on_loaded();
    }
  };
  try {
    await Promise.race([cancelled, Promise.all(Array.from({ length: MAX_LOADS }, load_waiting))]);
    // All at once: the panels redraw each time.
    const known = app_store.get_state().theatre_state.styles;
    app_store.dispatch(set_theatre_state({ styles: { ...known, ...theatre_view('styles', styles) } }));
    show_refused_images(checks.refused);
  } finally {
    is_wanted = false;
    waiting.length = 0;
    checks.stop();
  }
}

export const cancel_style_loading = () => cancel_loading();

async function load_style(style: StyleRecord, checks: ImageChecks, is_wanted: () => boolean) {
  const url = web_url(style);
  const stored = holds_image(style.url) ? style.url : (style.base64_url ?? '');
  const image = await resolve_style_image(stored, url, checks, style.name);
  if (!is_wanted()) return;
  const { id: style_id, rotate_center, adaptive } = style;
  await editor_parts.stage.add_style(
    { style_id, style_url: image || fallback_style_image, rotate_center, adaptive },
    undefined,
    true,
  );
  if (!is_wanted()) return;
  register_style_image(style_id, image, url, stored);
}

function web_url(style: StyleRecord): string {
  const url = is_url(style.url) ? style.url : (style.cdn_url ?? '');
  try {
    return normalize_uri(url);
  } catch {
    return url; // It holds a "%" that escapes nothing.
  }
}
