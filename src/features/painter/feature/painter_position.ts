import type { ActorRecord, Point, Size } from '#document/project_document.ts';
import { to_stage } from '#stage/actors/placement.ts';
import { normalize_angle, Pose } from '#stage/objects/pose.ts';

export const move_by = (point: Point, way: Point): Point => ({ x: point.x + way.x, y: point.y + way.y });

/**
 * Where the middle of a style's image lies in the paint editor: from the top left of the stage, y downwards.
 * The centre of rotation is counted from the middle of the image, y downwards too.
 */
export const style_position_for_entity = (entity: Point, stage: Size, rotate_center: Point): Point => ({
  x: stage.width / 2 + entity.x - rotate_center.x,
  y: stage.height / 2 - entity.y - rotate_center.y,
});

/** The way back: the style's centre of rotation, from that of the drawing and the image's position. */
export const rotate_center_from_painter = (drawing_center: Point, position: Point): Point => ({
  x: drawing_center.x - position.x,
  y: drawing_center.y - position.y,
});

/** Where an actor stands whose drawing turns around this point. */
export const entity_position_from_painter = (drawing_center: Point, stage: Size): Point => ({
  x: drawing_center.x - stage.width / 2,
  y: stage.height / 2 - drawing_center.y,
});

/** Where an actor stands once its focal point has moved so far on its images: they show in its size and direction. */
export function position_after({ x, y, scale, rotation, rotation_type }: ActorRecord, way: Point): Point {
  const factor = scale / 100;
  const pose = Object.assign(new Pose(), { rotation_type, scale_x: factor, scale_y: factor });
  pose.rotation = normalize_angle(rotation);
  const { graph_rotation, graph_scale_x: scale_x, graph_scale_y: scale_y } = pose;
  const place = to_stage({ x, y: -y, rotation: graph_rotation, scale_x, scale_y, pivot: { x: 0, y: 0 } });
  const point = place(way);
  return { x: point.x, y: -point.y };
}
