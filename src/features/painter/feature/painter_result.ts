import { v4 as new_id } from 'uuid';
import { get_intl } from '#app/i18n/intl.ts';
import { trusted_images } from '#app/images/image_checks.ts';
import { app_store } from '#app/store/app_store.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { get_style_url } from '#assets/resources/style_url_registry.ts';
import { map_values } from '#document/builders/map_values.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { add_actor_with_frames } from '#document/entities/actors.ts';
import { unique_actor_name, unique_style_name } from '#document/entities/entity_names.ts';
import { new_actor_record } from '#document/entities/new_records.ts';
import { add_scene_with_background } from '#document/entities/scenes.ts';
import { resolve_style_image } from '#document/entities/style_images.ts';
import { type NewImage, new_image, register_new_image, set_entity_current_style } from '#document/entities/styles.ts';
import { get_entity_kind } from '#document/entity_kind.ts';
import { open_document } from '#document/open_document.ts';
import type { Point, StyleRecord } from '#document/project_document.ts';
import { open_project_signal } from '#document/project_info.ts';
import { publish_resources } from '#document/publish_resources.ts';
import type { PainterData, PainterStyle } from '../painter_data.ts';
import { PainterProjectType } from '../painter_state.ts';
import {
  entity_position_from_painter,
  rotate_center_from_painter,
  style_position_for_entity,
} from './painter_position.ts';

const ORIGIN = { x: 0, y: 0 };

type PaintedImage = NewImage & { id: string };

const find_owner = (id: string) => open_document().theatre[get_entity_kind(id)][id];

const frames_of = ({ style_order, painter_styles }: PainterData) =>
  style_order.flatMap((id) => painter_styles[id] ?? []);

/** A scene turns around the middle of the stage. */
const center_of = ({ type, stage, rotate_center }: PainterData) =>
  type === PainterProjectType.scene ? { x: stage.width / 2, y: stage.height / 2 } : rotate_center;

/** The frames that have been painted on. Rejects when one cannot be read. */
async function read_changed(painted: PainterData, given: Record<string, PainterStyle>) {
  const changed: PaintedImage[] = [];
  for (const frame of frames_of(painted)) {
    if (frame.url === given[frame.id]?.url || frame.url === fallback_style_image) continue;
    const image = await resolve_style_image(frame.url, '', trusted_images());
    if (image) changed.push({ id: frame.id, ...new_image(image) });
    // The copy of an image that cannot be read is no loss.
    else if (!Object.values(given).some(({ url }) => url === frame.url)) throw new Error('A drawing cannot be read.');
  }
  return changed;
}

function write_style(painted: PainterData, owner_name: string, { id, ...image }: PaintedImage) {
  const frame = painted.painter_styles[id];
  if (!frame) return;
  const owner_id = painted.current_entity_id;
  const existing = open_document().theatre.styles[id];
  const name = existing?.name ?? unique_style_name(owner_name, owner_id);
  const url = register_new_image(id, image);
  const rotate_center = rotate_center_from_painter(center_of(painted), frame.position);
  const style: StyleRecord = {
    id,
    name,
    url,
    cdn_url: url,
    rotate_center,
    adaptive: painted.type !== PainterProjectType.scene || frame.adaptive !== false,
    pivot: { ...center_of(painted) },
    rotate_center_painter: rotate_center,
  };
  if (existing) project_doc_ops.style.edit_style(style);
  else project_doc_ops.style.add_style(style, owner_id);
}

/** Removes and sorts the owner's styles as in the painter, and gives their new order. One that it has not seen stays. */
function settle_styles({ current_entity_id: owner_id, style_order }: PainterData, given: Record<string, PainterStyle>) {
  const present = find_owner(owner_id)?.styles ?? [];
  const kept = style_order.filter((id) => present.includes(id));
  const order = [...kept];
  for (const [index, id] of present.entries()) {
    if (kept.includes(id)) continue;
    if (given[id] && kept.length > 0) project_doc_ops.style.remove_style(owner_id, id);
    else order.splice(index, 0, id);
  }
  if (order.join() !== find_owner(owner_id)?.styles.join()) project_doc_ops.style.set_style_order(order, owner_id);
  return order;
}

/** What was painted, where the sprite is by now: a friend may have moved it, or its centre, which moves no image. */
function follow_sprite(painted: PainterData, given: Record<string, PainterStyle>): PainterData {
  const { actors, styles } = open_document().theatre;
  const actor = actors[painted.current_entity_id];
  const unchanged = Object.values(given).find(({ id, url }) => styles[id] && get_style_url(id)?.base64_url === url);
  const style = styles[unchanged?.id ?? ''];
  if (!actor || !unchanged || !style) return painted;
  const place = style_position_for_entity(actor, painted.stage, style.rotate_center);
  const { x, y } = unchanged.position;
  const follow = (point: Point) => ({ x: point.x + place.x - x, y: point.y + place.y - y });
  const center = style_position_for_entity(actor, painted.stage, ORIGIN);
  return {
    ...painted,
    rotate_center: painted.user_change_r_c ? follow(painted.rotate_center) : center,
    painter_styles: map_values(painted.painter_styles, (frame) => ({ ...frame, position: follow(frame.position) })),
  };
}

/** Moves the actor's centre to where its drawing turns. The images stay where they are. */
function move_center({ current_entity_id: actor_id, stage, rotate_center: center }: PainterData) {
  const { actors, styles } = open_document().theatre;
  const actor = actors[actor_id];
  if (!actor) return;
  const centers = actor.styles.map((id) => {
    const position = style_position_for_entity(actor, stage, styles[id]?.rotate_center ?? ORIGIN);
    return { id, rotate_center: rotate_center_from_painter(center, position) };
  });
  project_doc_ops.actor.set_actor_rotate_center(actor_id, entity_position_from_painter(center, stage), centers);
}

/**
 * Brings the styles of an actor or scene in line with what was painted, and tells whether that is still there. `given`
 * holds the frames that the painter was opened with: one that comes back unchanged is left alone, and so is a style that
 * the painter has never seen.
 */
export async function apply_painter_result(painted: PainterData, given: Record<string, PainterStyle>) {
  const owner_id = painted.current_entity_id;
  if (!find_owner(owner_id)) return false;
  const project = open_project_signal();
  // All that can fail comes first, so that a failure leaves the project as it was.
  const changed = await read_changed(painted, given);
  await publish_resources(changed);
  if (project.aborted) throw new Error('What was painted on is closed.');
  const owner = find_owner(owner_id);
  if (!owner) return false;

  const placed = follow_sprite(painted, given);
  if (painted.user_change_r_c) move_center(placed);
  for (const image of changed) write_style(placed, owner.name, image);
  const order = settle_styles(painted, given);
  const current = [painted.current_style_id, owner.current_style_id, ...order].find((id) => order.includes(id));
  set_entity_current_style(owner_id, current ?? '');
  return true;
}

/** Adds a newly drawn sprite where it was drawn. */
async function add_actor_from_painter(painted: PainterData) {
  const { rotate_center: drawing_center, stage } = painted;
  const name = unique_actor_name(get_intl().formatMessage({ id: 'default_tpx/new_sprite' }));
  const scene = app_store.get_state().theatre_state.current_scene;
  const place = entity_position_from_painter(drawing_center, stage);
  await add_actor_with_frames(
    () => new_actor_record({ name, actors_styles: [], scene, ...place }),
    frames_of(painted).map(({ url, position }, i) => {
      const rotate_center = rotate_center_from_painter(drawing_center, position);
      // Another sprite may have the costumes of a deleted one: that itself, when a co-editor brings it back.
      const id = new_id();
      const style = { id, name: i === 0 ? name : `${name}(${i})`, rotate_center, rotate_center_painter: rotate_center };
      return { style, url };
    }),
    trusted_images(),
  );
}

/** If a co-editor has deleted what was painted on, the drawing becomes a sprite, or a painted background a scene. */
export async function add_drawing(painted: PainterData, given: Record<string, PainterStyle>) {
  if (await apply_painter_result(painted, given)) return;
  if (painted.type !== PainterProjectType.scene) return add_actor_from_painter(painted);
  const backgrounds = frames_of(painted).filter(({ id, url }) => url !== given[id]?.url);
  for (const { url } of backgrounds) await add_scene_with_background(url, painted.name, painted.name);
}
