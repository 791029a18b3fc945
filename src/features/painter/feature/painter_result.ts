import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { add_actor_with_frames } from '#document/entities/actors.ts';
import { unique_actor_name, unique_style_name } from '#document/entities/entity_names.ts';
import { new_actor_record } from '#document/entities/new_records.ts';
import { resolve_style_image } from '#document/entities/style_images.ts';
import { upload_pending_styles } from '#document/entities/style_uploads.ts';
import { type NewImage, new_image, register_new_image, set_entity_current_style } from '#document/entities/styles.ts';
import { get_entity_kind } from '#document/entity_kind.ts';
import { is_shared_live } from '#document/is_shared_live.ts';
import { open_document } from '#document/open_document.ts';
import type { StyleRecord } from '#document/project_document.ts';
import { open_project_signal } from '#document/project_info.ts';
import { publish_resources } from '#document/publish_resources.ts';
import type { PainterData, PainterStyle } from '../painter_data.ts';
import { PainterProjectType } from '../painter_state.ts';
import { entity_position_from_painter, rotate_center_from_painter } from './painter_position.ts';

/**
 * Brings the styles of an actor or scene in line with what was painted, and tells whether that is still there. `given`
 * holds the frames that the painter was opened with: one that comes back unchanged is left alone, and so is a style that
 * the painter has never seen.
 */
export async function apply_painter_result(painted: PainterData, given: Record<string, PainterStyle>) {
  const { current_entity_id: owner_id, stage } = painted;
  const get_owner = () => open_document().theatre[get_entity_kind(owner_id)][owner_id];
  if (!get_owner()) return false;
  const project = open_project_signal();
  const is_scene = painted.type === PainterProjectType.scene;
  const drawing_center = is_scene ? { x: stage.width / 2, y: stage.height / 2 } : painted.rotate_center;
  const center_of = (frame: PainterStyle) => rotate_center_from_painter(drawing_center, frame.position);

  // All that can fail comes first, so that a failure leaves the project as it was.
  const changed: (NewImage & { frame: PainterStyle })[] = [];
  for (const frame of frames_of(painted)) {
    if (frame.url === given[frame.id]?.url || frame.url === fallback_style_image) continue;
    const image = await resolve_style_image(frame.url);
    if (image) changed.push({ frame, ...new_image(image) });
    // The copy of an image that cannot be read is no loss.
    else if (!Object.values(given).some(({ url }) => url === frame.url)) throw new Error('A drawing cannot be read.');
  }
  await publish_resources(changed);
  if (project.aborted) throw new Error('What was painted on is closed.');
  const owner = get_owner();
  if (!owner) return false;
  for (const { frame, ...image } of changed) {
    const existing = open_document().theatre.styles[frame.id];
    const name = existing?.name ?? unique_style_name(owner.name, owner_id);
    const url = register_new_image(frame.id, image);
    const style: StyleRecord = {
      id: frame.id,
      name,
      url,
      cdn_url: url,
      rotate_center: center_of(frame),
      adaptive: !is_scene || frame.adaptive !== false,
      pivot: { ...drawing_center },
      rotate_center_painter: center_of(frame),
    };
    if (existing) project_doc_ops.style.edit_style(style);
    else project_doc_ops.style.add_style(style, owner_id);
  }

  const kept = painted.style_order.filter((id) => get_owner()?.styles.includes(id));
  const order = [...kept];
  for (const [index, id] of (get_owner()?.styles ?? []).entries()) {
    if (kept.includes(id)) continue;
    if (given[id] && kept.length > 0) project_doc_ops.style.remove_style(owner_id, id);
    else order.splice(index, 0, id);
  }
  if (order.join() !== get_owner()?.styles.join()) project_doc_ops.style.set_style_order(order, owner_id);
  if (!is_scene && painted.user_change_r_c) {
    const centers = frames_of({ ...painted, style_order: kept }).map((frame) => ({
      id: frame.id,
      rotate_center: center_of(frame),
    }));
    project_doc_ops.actor.set_actor_rotate_center(
      owner_id,
      entity_position_from_painter(drawing_center, stage),
      centers,
    );
  }
  set_entity_current_style(
    owner_id,
    order.includes(painted.current_style_id) ? painted.current_style_id : (order[0] ?? ''),
  );
  if (!is_shared_live()) {
    upload_pending_styles().catch((error) => console.error('Images could not be uploaded', String(error?.message)));
  }
  return true;
}

const frames_of = ({ style_order, painter_styles }: PainterData) =>
  style_order.flatMap((id) => painter_styles[id] ?? []);

/** Adds a newly drawn sprite where it was drawn. */
async function add_actor_from_painter(painted: PainterData) {
  const { rotate_center: drawing_center, stage } = painted;
  const name = unique_actor_name(get_intl().formatMessage({ id: 'default_tpx/new_sprite' }));
  const scene = app_store.get_state().theatre_state.current_scene;
  const place = entity_position_from_painter(drawing_center, stage);
  await add_actor_with_frames(
    () => new_actor_record({ name, actors_styles: [], scene, ...place }),
    frames_of(painted).map(({ id, url, position }, i) => {
      const rotate_center = rotate_center_from_painter(drawing_center, position);
      const style = { id, name: i === 0 ? name : `${name}(${i})`, rotate_center, rotate_center_painter: rotate_center };
      return { style, url };
    }),
  );
}

/** If a co-editor has deleted what was painted on, the drawing becomes a sprite of its own. */
export async function add_drawing(painted: PainterData, given: Record<string, PainterStyle>) {
  if (!(await apply_painter_result(painted, given))) await add_actor_from_painter(painted);
}
