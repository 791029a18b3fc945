import type { Point, Size } from '#document/project_document.ts';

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
