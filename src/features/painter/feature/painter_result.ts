import { v4 as new_id } from 'uuid';
import { get_intl } from '#app/i18n/intl.ts';
import { trusted_images } from '#app/images/image_checks.ts';
import { app_store } from '#app/store/app_store.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { get_style_data_url, get_style_url } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { styles_of } from '#document/edit/style_ops.ts';
import { add_actor_with_styles } from '#document/entities/actors.ts';
import { unique_actor_name, unique_style_name } from '#document/entities/entity_names.ts';
import { new_actor_record } from '#document/entities/new_records.ts';
import { add_scene_with_background } from '#document/entities/scenes.ts';
import { resolve_style_image } from '#document/entities/style_images.ts';
import {
  load_new_style,
  type NewImage,
  new_image,
  register_new_image,
  set_entity_current_style,
} from '#document/entities/styles.ts';
import { get_entity_kind } from '#document/entity_kind.ts';
import { open_document } from '#document/open_document.ts';
import type { Point, StyleRecord } from '#document/project_document.ts';
import { open_project_signal } from '#document/project_info.ts';
import { publish_resources } from '#document/publish_resources.ts';
import type { PainterData, PainterStyle } from '../painter_data.ts';
import { PainterProjectType } from '../painter_state.ts';
import {
  entity_position_from_painter,
  move_by,
  position_after,
  rotate_center_from_painter,
} from './painter_position.ts';

const ORIGIN = { x: 0, y: 0 };

/** What was painted in a frame, on its way into the project. */
type Drawing = { frame: PainterStyle; image: NewImage };
/** Of the style that the drawing becomes. */
type Place = { style_id: string; rotate_center: Point };

const find_owner = (id: string) => open_document().theatre[get_entity_kind(id)][id];

const frames_of = ({ style_order, painter_styles }: PainterData) =>
  style_order.flatMap((id) => painter_styles[id] ?? []);

/** A scene turns around the middle of the stage. */
const center_of = ({ type, stage, rotate_center }: PainterData) =>
  type === PainterProjectType.scene ? { x: stage.width / 2, y: stage.height / 2 } : rotate_center;

/** Rejects when one cannot be read. */
async function read_drawings(painted: PainterData, given: PainterData) {
  const drawings: Drawing[] = [];
  for (const frame of frames_of(painted)) {
    if (frame.url === given.painter_styles[frame.id]?.url || frame.url === fallback_style_image) continue;
    const image = await resolve_style_image(frame.url, '', trusted_images());
    if (image) drawings.push({ frame, image: new_image(image) });
    // The copy of an image that cannot be read is no loss.
    else if (!frames_of(given).some(({ url }) => url === frame.url)) throw new Error('A drawing cannot be read.');
  }
  return drawings;
}

/** Whether the style still has the image that the painter was given. */
const is_as_given = ({ id, url }: PainterStyle) =>
  id in open_document().theatre.styles && get_style_url(id)?.base64_url === url;

/** A friend has drawn on the style since the painter was given it, or just before: that may still be on its way. */
function has_other_image(id: string, given: PainterData) {
  const { base64_url, cdn_url } = get_style_url(id) ?? {};
  const frame = given.painter_styles[id];
  return Boolean(base64_url || cdn_url) && !(frame && is_as_given(frame));
}

/** Moves the point that an actor turns around as far as in the painter. The images stay where they are. */
function move_focal_point({ current_entity_id, rotate_center }: PainterData, given: PainterData) {
  const { actors, styles } = open_document().theatre;
  const actor = actors[current_entity_id];
  if (!actor) return;
  const way = { x: rotate_center.x - given.rotate_center.x, y: rotate_center.y - given.rotate_center.y };
  const centers = actor.styles.map((id) => ({ id, rotate_center: move_by(styles[id]?.rotate_center ?? ORIGIN, way) }));
  project_doc_ops.actor.set_actor_rotate_center(actor.id, position_after(actor, way), centers);
}

/** A drawing stays where it was painted beside an image that is still as it was, wherever that one is by now. */
function find_rotate_center({ id, position }: PainterStyle, painted: PainterData, given: PainterData) {
  const beside = [given.painter_styles[id], ...frames_of(given)].find((frame) => frame && is_as_given(frame));
  const { rotate_center = ORIGIN } = open_document().theatre.styles[beside?.id ?? ''] ?? {};
  return rotate_center_from_painter(beside ? move_by(beside.position, rotate_center) : center_of(painted), position);
}

/** A new style follows the one before it in the painter. */
function write_style(
  { frame, image, style_id, rotate_center }: Drawing & Place,
  painted: PainterData,
  style_order: string[],
) {
  const owner_id = painted.current_entity_id;
  const existing = open_document().theatre.styles[style_id];
  const name = existing?.name ?? unique_style_name(find_owner(owner_id)?.name ?? '', owner_id);
  const url = register_new_image(style_id, image);
  const style: StyleRecord = {
    id: style_id,
    name,
    url,
    cdn_url: url,
    rotate_center,
    adaptive: painted.type !== PainterProjectType.scene || frame.adaptive !== false,
    pivot: { ...center_of(painted) },
    rotate_center_painter: rotate_center,
  };
  if (existing) project_doc_ops.style.edit_style(style);
  else {
    const present = styles_of(owner_id);
    const before = style_order.slice(0, style_order.indexOf(style_id)).findLast((id) => present.includes(id));
    project_doc_ops.style.add_style(style, owner_id, present.indexOf(before ?? '') + 1);
  }
}

/** Removes and sorts the owner's styles as in the painter, and gives their new order. One that it has not seen stays. */
function settle_styles(owner_id: string, style_order: string[], given: PainterData) {
  const present = styles_of(owner_id);
  const kept = style_order.filter((id) => present.includes(id));
  const order = [...kept];
  for (const [index, id] of present.entries()) {
    if (kept.includes(id)) continue;
    const is_seen = given.painter_styles[id]?.url === get_style_data_url(id);
    if (is_seen && kept.length > 0) project_doc_ops.style.remove_style(owner_id, id);
    else order.splice(index, 0, id);
  }
  // Unless they were sorted in the painter, a friend may have sorted them meanwhile.
  const given_order = given.style_order.filter((id) => style_order.includes(id));
  const is_sorted = style_order.filter((id) => given_order.includes(id)).join() !== given_order.join();
  if (is_sorted && order.join() !== styles_of(owner_id).join()) project_doc_ops.style.set_style_order(order, owner_id);
  return styles_of(owner_id);
}

/**
 * Brings the styles of an actor or scene in line with what was painted, and tells whether that is still there. Of that,
 * only what differs from `given` counts, which the painter was opened with: friends may have changed the rest meanwhile.
 * Where they have drawn on the same style, both drawings stay.
 */
export async function apply_painter_result(painted: PainterData, given: PainterData) {
  const owner_id = painted.current_entity_id;
  if (!find_owner(owner_id)) return false;
  const project = open_project_signal();
  // All that can fail comes first, so that a failure leaves the project as it was.
  const drawings = await read_drawings(painted, given);
  await publish_resources(drawings.map(({ image }) => image));
  if (project.aborted) throw new Error('What was painted on is closed.');
  const owner = find_owner(owner_id);
  if (!owner) return false;

  if (painted.user_change_r_c) move_focal_point(painted, given);
  const placed = drawings.map((drawing) => ({
    ...drawing,
    style_id: has_other_image(drawing.frame.id, given) ? new_id() : drawing.frame.id,
    rotate_center: find_rotate_center(drawing.frame, painted, given),
  }));
  const style_of = (frame_id: string) => placed.find(({ frame }) => frame.id === frame_id)?.style_id ?? frame_id;
  const style_order = [...new Set(painted.style_order.flatMap((id) => [id, style_of(id)]))];
  for (const drawing of placed) write_style(drawing, painted, style_order);
  const order = settle_styles(owner_id, style_order, given);
  const shown = [style_of(painted.current_style_id), owner.current_style_id, ...order];
  set_entity_current_style(owner_id, shown.find((id) => order.includes(id)) ?? '');
  return true;
}

/** Adds a newly drawn sprite where it was drawn. */
async function add_actor_from_painter(painted: PainterData) {
  const { rotate_center: drawing_center, stage } = painted;
  const name = unique_actor_name(get_intl().formatMessage({ id: 'default_tpx/new_sprite' }));
  const scene = app_store.get_state().theatre_state.current_scene;
  const place = entity_position_from_painter(drawing_center, stage);
  await add_actor_with_styles(
    () => new_actor_record({ name, actors_styles: [], scene, ...place }),
    frames_of(painted).map(({ url, position }, i) => {
      const rotate_center = rotate_center_from_painter(drawing_center, position);
      // Another sprite may have the costumes of a deleted one: that itself, when a co-editor brings it back.
      const id = new_id();
      const style = { id, name: i === 0 ? name : `${name}(${i})`, rotate_center, rotate_center_painter: rotate_center };
      return load_new_style(style, url, trusted_images());
    }),
  );
}

/** If a co-editor has deleted what was painted on, the drawing becomes a sprite, or a painted background a scene. */
export async function add_drawing(painted: PainterData, given: PainterData) {
  if (await apply_painter_result(painted, given)) return;
  const drawn = frames_of(painted).filter(({ id, url }) => url !== given.painter_styles[id]?.url);
  if (painted.type === PainterProjectType.scene)
    for (const { url } of drawn) await add_scene_with_background(url, painted.name, painted.name);
  else if (drawn.length) await add_actor_from_painter(painted);
}
