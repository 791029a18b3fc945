import { get_style_url } from '#assets/resources/style_url_registry.ts';
import { PainterProjectType } from '#painter/painter_state.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { get_entity_kind } from '../entity_kind.ts';
import { open_document } from '../open_document.ts';
import type { Point, Size, StyleRecord } from '../project_document.ts';
import { unique_style_name } from './entity_names.ts';
import { entity_position_from_painter, rotate_center_from_painter } from './painter_position.ts';
import { as_shareable_url, is_shared_live, resolve_style_image } from './style_pictures.ts';
import { upload_pending_styles } from './style_uploads.ts';
import { publish_picture, set_entity_current_style } from './styles.ts';

/** What the paint editor gives back: frames in their new order. */
export type PainterData = {
  type: PainterProjectType;
  /** Empty for a new sprite. */
  current_entity_id: string;
  current_style_id: string;
  stage: Size;
  /** Of the whole drawing, from the top left of the stage. */
  rotate_center: Point;
  style_order: string[];
  painter_styles: Record<string, { id: string; url: string; position: Point }>;
};

/** Brings the styles of an actor or scene in line with what was painted. A frame that did not change is left alone. */
export async function apply_painter_result(painted: PainterData) {
  const { current_entity_id: owner_id, rotate_center: drawing_center, style_order } = painted;
  const owner = open_document().theatre[get_entity_kind(owner_id)][owner_id];
  if (!owner) return;
  const new_names: string[] = [];
  const centers: { id: string; rotate_center: Point }[] = [];
  for (const frame of frames_of(painted)) {
    const rotate_center = rotate_center_from_painter(drawing_center, frame.position);
    centers.push({ id: frame.id, rotate_center });
    const existing = open_document().theatre.styles[frame.id];
    const url = await take_picture(frame.url);
    if (existing && get_style_url(frame.id)?.base64_url === url) continue;
    const picture = await resolve_style_image(url);
    if (existing && !picture) continue; // A picture that cannot be read must not replace one that can.
    const name = existing?.name ?? unique_style_name(owner.name, owner_id, undefined, new_names);
    if (!existing) new_names.push(name);
    const address = await publish_picture(frame.id, picture);
    const style: StyleRecord = {
      id: frame.id,
      name,
      url: address,
      cdn_url: address,
      rotate_center,
      adaptive: true,
      pivot: { ...drawing_center },
      rotate_center_painter: { ...rotate_center },
    };
    if (existing) project_doc_ops.style.edit_style(style);
    else project_doc_ops.style.add_style(style, owner_id);
  }
  for (const style_id of owner.styles) {
    if (!style_order.includes(style_id)) project_doc_ops.style.remove_style(owner_id, style_id);
  }
  project_doc_ops.style.set_style_order(style_order, owner_id);
  if (painted.type !== PainterProjectType.scene) {
    const position = entity_position_from_painter(drawing_center, painted.stage);
    project_doc_ops.actor.set_actor_rotate_center(owner_id, position, centers);
  }
  set_entity_current_style(owner_id, painted.current_style_id);
  if (!is_shared_live()) {
    upload_pending_styles().catch((error) => console.error('Pictures could not be uploaded', String(error?.message)));
  }
}

export const frames_of = ({ style_order, painter_styles }: PainterData) =>
  style_order.flatMap((id) => painter_styles[id] ?? []);

/** The data of a frame's picture; its object URL is released. */
async function take_picture(url: string): Promise<string> {
  const picture = await as_shareable_url(url);
  if (picture !== url) URL.revokeObjectURL(url);
  return picture;
}
