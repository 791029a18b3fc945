import { type ImageChecks, trusted_images } from '#app/images/image_checks.ts';
import { is_url } from '#app/utils/urls.ts';
import { is_broken_style } from '#assets/resources/broken_styles.ts';
import { get_style_urls } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { styles_of } from '../edit/style_ops.ts';
import { get_entity_kind } from '../entity_kind.ts';
import { is_shared_live } from '../is_shared_live.ts';
import { open_document } from '../open_document.ts';
import type { StyleRecord } from '../project_document.ts';
import { open_project_signal } from '../project_info.ts';
import { type NewResource, publish_resources } from '../publish_resources.ts';
import type { StyleSummary } from '../theatre/theatre_records.ts';
import { fit_costume } from './fit_costume.ts';
import { is_still_there } from './place.ts';
import { as_shareable_url, holds_image, register_style_image, resolve_style_image } from './style_images.ts';
import { upload_in_background, upload_style_image } from './style_uploads.ts';

/** An image on its way into the project. */
export type NewImage = NewResource & {
  /** A data URL, or the empty text when it cannot be shown. */
  image: string;
  /** The same, or the data that this computer cannot show: it is kept for the next time. */
  stored: string;
};

export const new_image = (image: string, known_url = '', stored = image): NewImage => ({
  image,
  stored,
  url: known_url,
  upload: stored ? () => upload_style_image(stored) : undefined,
});

export type NewStyle = NewImage & { style: StyleSummary };

/** What the project shows already has been tried out, or was painted here. */
const is_shown = (image: string) =>
  image !== '' &&
  Object.values(get_style_urls()).some(({ id, base64_url }) => base64_url === image && !is_broken_style(id));

/** Loads the image of a new style. One that cannot be had now keeps its URL. Those of one file share their checks. */
export async function load_style(style: StyleSummary, image_url: string, checks?: ImageChecks): Promise<NewStyle> {
  const url = await as_shareable_url(image_url);
  const known_url = is_url(url) ? url : '';
  const data = holds_image(url) ? url : '';
  const image = await resolve_style_image(data, known_url, is_shown(data) ? trusted_images() : checks, style.name);
  return { style, ...new_image(image, known_url, image || data) };
}

/** For a style that the project does not have yet. Rejects when the server does not give its image. */
export async function load_new_style(style: StyleSummary, image_url: string, checks?: ImageChecks): Promise<NewStyle> {
  const loaded = await load_style(style, image_url, checks);
  if (!loaded.image && loaded.url) throw new Error(`The image of "${style.name}" cannot be had.`);
  return loaded;
}

/** A photograph is made a costume that is seen whole at this scale, in percent. */
export async function fit_new_style(loaded: NewStyle, scale: number): Promise<NewStyle> {
  const image = await fit_costume(loaded.image, scale);
  return image === loaded.image ? loaded : { style: loaded.style, ...new_image(image) };
}

/** Adds a style that the project does not have yet. Rejects when the server does not give its image. */
export async function add_new_style(style: StyleSummary, image_url: string, owner_id = '') {
  const project = open_project_signal();
  const loaded = await load_new_style(style, image_url);
  const actor = open_document().theatre.actors[owner_id];
  await add_published_style(project, actor ? await fit_new_style(loaded, actor.scale) : loaded, owner_id || undefined);
}

/**
 * Adds a copy of a style. With an owner it becomes the shown one, right after `after_style_id` where that is given; without
 * an owner only the style itself is added. An image that cannot be had now keeps its URL.
 */
export async function add_style_from_url(
  style: StyleSummary,
  image_url: string,
  owner_id?: string,
  after_style_id?: string,
) {
  const project = open_project_signal();
  const loaded = await load_style(style, image_url);
  await add_published_style(project, loaded, owner_id, after_style_id);
}

/** Rejects when the project or the owner is gone by now. */
async function add_published_style(project: AbortSignal, loaded: NewStyle, owner_id?: string, after_style_id?: string) {
  const check = () => {
    if (!is_still_there(project, owner_id)) throw new Error('What the style was for is gone.');
  };
  check();
  await publish_resources([loaded]);
  check();
  const after = owner_id && after_style_id ? styles_of(owner_id).indexOf(after_style_id) : -1;
  insert_style(loaded, owner_id, after < 0 ? undefined : after + 1);
  if (owner_id) set_entity_current_style(owner_id, loaded.style.id);
}

/** Writes a style whose image is published. */
export function insert_style({ style, ...image }: NewStyle, owner_id?: string, index?: number) {
  const url = register_new_image(style.id, image);
  const rotate_center = style.rotate_center ?? { x: 0, y: 0 };
  const record: StyleRecord = {
    id: style.id,
    name: style.name,
    url,
    cdn_url: url,
    rotate_center,
    pivot: { ...rotate_center },
    ...(style.rotate_center_painter && { rotate_center_painter: style.rotate_center_painter }),
    ...(style.adaptive !== undefined && { adaptive: style.adaptive }),
  };
  project_doc_ops.style.add_style(record, owner_id, index);
}

/**
 * Registers a published image and gives the URL for the document. In a work of one's own the image goes up when there is
 * time, and the document holds none.
 */
export function register_new_image(style_id: string, { image, stored, url }: NewImage): string {
  if (stored && !is_shared_live()) {
    register_style_image(style_id, image, '', stored);
    upload_in_background(style_id, stored);
    return '';
  }
  register_style_image(style_id, image, url, stored);
  return url;
}

export const set_entity_current_style = (owner_id: string, style_id: string) =>
  project_doc_ops.style.set_current_style_id(owner_id, style_id);

/** Removes a style, unless it is its owner's last. */
export function delete_style(owner_id: string, style_id: string) {
  const owner = open_document().theatre[get_entity_kind(owner_id)][owner_id];
  if (!owner?.styles.includes(style_id) || owner.styles.length === 1) return;
  if (owner.current_style_id === style_id) {
    const next = owner.styles.find((id) => id !== style_id);
    if (next) set_entity_current_style(owner_id, next);
  }
  project_doc_ops.style.remove_style(owner_id, style_id);
}
