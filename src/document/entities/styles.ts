import { app_store } from '#app/store/app_store.ts';
import { is_url } from '#app/utils/urls.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { styles_of } from '../edit/style_ops.ts';
import { get_entity_kind } from '../entity_kind.ts';
import { open_document } from '../open_document.ts';
import type { StyleRecord } from '../project_document.ts';
import type { StyleSummary } from '../theatre/theatre_records.ts';
import { frames_of_material, type LibraryItem } from './material_frames.ts';
import { new_style_record } from './new_records.ts';
import {
  as_shareable_url,
  holds_image,
  is_shared_live,
  register_style_image,
  resolve_style_image,
} from './style_images.ts';
import { upload_in_background, upload_style_image } from './style_uploads.ts';

/**
 * Adds a style with the image behind a URL. With an owner it becomes the shown one, right after
 * `after_style_id` where that is given; without an owner only the style itself is added.
 */
export async function add_style_from_url(
  style: StyleSummary,
  image_url: string,
  owner_id?: string,
  after_style_id?: string,
) {
  const url = await as_shareable_url(image_url);
  const image = await resolve_style_image(holds_image(url) ? url : '', is_url(url) ? url : '');
  const cdn_url = await publish_image(style.id, image, is_url(url) ? url : '');
  const rotate_center = style.rotate_center ?? { x: 0, y: 0 };
  const record: StyleRecord = {
    id: style.id,
    name: style.name,
    url: cdn_url,
    cdn_url,
    rotate_center,
    pivot: { ...rotate_center },
    ...(style.rotate_center_painter && { rotate_center_painter: style.rotate_center_painter }),
    ...(style.adaptive !== undefined && { adaptive: style.adaptive }),
  };
  const after = owner_id && after_style_id ? styles_of(owner_id).indexOf(after_style_id) : -1;
  project_doc_ops.style.add_style(record, owner_id, after < 0 ? undefined : after + 1);
  if (owner_id) set_entity_current_style(owner_id, style.id);
}

/**
 * Registers a new image and gives the URL for the document. Co-editors need one at once;
 * in a work of one's own the image goes up when there is time, and the document holds none.
 */
export async function publish_image(style_id: string, image: string, known_url = ''): Promise<string> {
  if (!is_shared_live()) {
    register_style_image(style_id, image);
    upload_in_background(style_id, image);
    return '';
  }
  const cdn_url = known_url || (image && (await upload_style_image(image)));
  register_style_image(style_id, image, cdn_url);
  return cdn_url;
}

export const set_entity_current_style = (owner_id: string, style_id: string) =>
  project_doc_ops.style.set_current_style_id(owner_id, style_id);

export async function add_styles_from_urls(urls: string[], name: string, owner_id: string) {
  for (const url of urls) await add_style_from_url(new_style_record(name, owner_id), url, owner_id);
}

/** Adds the frames of a material to the selected actor or scene; one that fails does not keep the others away. */
export async function add_material_styles_to_entity(item: LibraryItem) {
  const { current_entity } = app_store.get_state().theatre_state;
  for (const { name, url } of frames_of_material(item).frames) {
    try {
      await add_style_from_url(new_style_record(name, current_entity), url, current_entity);
    } catch (error) {
      console.error('A frame could not be added', error);
    }
  }
}

export async function add_material_styles_to_scene(item: LibraryItem) {
  const { current_scene } = app_store.get_state().theatre_state;
  for (const { name, url } of frames_of_material(item).frames) {
    await add_style_from_url(new_style_record(name, current_scene), url, current_scene);
  }
}

/** Removes a style, unless it is its owner's last. */
export function delete_style(owner_id: string, style_id: string) {
  const owner = open_document().theatre[get_entity_kind(owner_id)][owner_id];
  if (!owner || owner.styles.length <= 1) return;
  if (owner.current_style_id === style_id) {
    const next = owner.styles.find((id) => id !== style_id);
    if (next) set_entity_current_style(owner_id, next);
  }
  project_doc_ops.style.remove_style(owner_id, style_id);
}
