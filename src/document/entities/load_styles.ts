import { image_checks } from '#app/images/image_checks.ts';
import { app_store } from '#app/store/app_store.ts';
import { is_url, normalize_uri } from '#app/utils/urls.ts';
import { show_refused_images } from '#assets/images/show_refused_images.ts';
import { is_broken_style } from '#assets/resources/broken_styles.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { editor_parts } from '../editor_parts.ts';
import { follow_change } from '../effects/follow_change.ts';
import { LoadErrorCode } from '../load_error_code.ts';
import { open_document } from '../open_document.ts';
import type { StyleRecord } from '../project_document.ts';
import { open_project_signal } from '../project_info.ts';
import { set_theatre_state } from '../theatre/theatre_actions.ts';
import { mirror_theatre_record, theatre_view } from '../theatre/theatre_mirror.ts';
import { holds_image, register_late_image, register_style_image, resolve_style_image } from './style_images.ts';

const MAX_LOADS = 100;

let cancel_loading = () => {};

/**
 * Brings the images of a project to the stage and into the registry. Rejects when one fails or the load is cancelled;
 * images that are still on their way then change nothing any more. Once an SVG takes too long, nobody waits for those that
 * are still to be tried out: a fallback shows until they come.
 */
export async function load_styles_into_stage(styles: Record<string, StyleRecord>, on_loaded = () => {}) {
  const missing = new Set(Object.values(styles));
  const waiting = [...missing];
  const checks = image_checks();
  const project = open_project_signal();
  project.addEventListener('abort', () => checks.stop());
  let state: 'loading' | 'open' | 'cancelled' = 'loading';

  async function load_style(style: StyleRecord) {
    const image = await resolve_style_image(stored_image(style), web_url(style), checks, style.name);
    if (state === 'open') show_late(style, image, project);
    if (state === 'loading') await show_on_stage(style, image);
    if (state === 'loading') register(style, image);
    missing.delete(style);
    if (state === 'loading') on_loaded();
    if (state === 'open' && missing.size === 0 && !project.aborted) show_refused_images(checks.refused.splice(0));
  }
  const is_enough = () => missing.size === (checks.refused.length > 0 ? checks.waiting : 0);

  try {
    await new Promise<void>((resolve, reject) => {
      cancel_loading = () => reject(new Error(LoadErrorCode.USER_CANCEL_ERROR));
      const load_waiting = async () => {
        if (is_enough()) resolve();
        for (let style = waiting.shift(); style; style = waiting.shift()) {
          await load_style(style);
          if (is_enough()) resolve();
        }
      };
      const begin = () => void load_waiting().catch(reject);
      // One that waits lets another begin.
      checks.on_wait = begin;
      for (let load = 0; load < MAX_LOADS; load++) begin();
    });
    state = 'open';
    for (const style of missing) register(style, '');
    await Promise.all([...missing].map((style) => show_on_stage(style, '')));
    // All at once: the panels redraw each time.
    const known = app_store.get_state().theatre_state.styles;
    app_store.dispatch(set_theatre_state({ styles: { ...known, ...theatre_view('styles', styles) } }));
    show_refused_images(checks.refused.splice(0));
  } finally {
    if (state === 'loading') {
      state = 'cancelled';
      waiting.length = 0;
      checks.stop();
    }
  }
}

export const cancel_style_loading = () => cancel_loading();

/** The user may have changed or removed the style meanwhile. */
function show_late(style: StyleRecord, image: string, project: AbortSignal) {
  const is_missing = () => !project.aborted && is_broken_style(style.id) && style.id in open_document().theatre.styles;
  if (!image || !is_missing()) return;
  register_late_image(style.id, image);
  follow_change(
    () => show_on_stage(open_document().theatre.styles[style.id] ?? style, image),
    () => mirror_theatre_record('styles', style.id),
  );
}

const show_on_stage = ({ id: style_id, rotate_center, adaptive }: StyleRecord, image: string) =>
  editor_parts.stage.add_style(
    { style_id, style_url: image || fallback_style_image, rotate_center, adaptive },
    undefined,
    true,
  );

const stored_image = (style: StyleRecord) => (holds_image(style.url) ? style.url : (style.base64_url ?? ''));

const register = (style: StyleRecord, image: string) =>
  register_style_image(style.id, image, web_url(style), stored_image(style));

function web_url(style: StyleRecord): string {
  const url = is_url(style.url) ? style.url : (style.cdn_url ?? '');
  try {
    return normalize_uri(url);
  } catch {
    return url; // It holds a "%" that escapes nothing.
  }
}
