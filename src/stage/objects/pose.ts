export const RotationType = {
  /** Turns freely. */
  ALL: 0,
  /** Never turns; mirrored while it faces left. */
  LEFT_RIGHT: 1,
  NONE: 2,
} as const;
export type RotationType = (typeof RotationType)[keyof typeof RotationType];

const TURN = 2 * Math.PI;

/** The same direction within one turn around 0; half a turn is positive. */
export const normalize_angle = (radians: number) => radians - TURN * Math.ceil((radians - Math.PI) / TURN);

/** Direction, size and mirrors as blocks and panels set them, and what the renderer is to show of them. */
export class Pose {
  /** Radians, counter-clockwise, 0 facing right. */
  rotation = 0;
  rotation_type: RotationType = RotationType.ALL;
  scale_x = 1;
  scale_y = 1;
  is_vertical_flipped = false;
  is_horizontal_flipped = false;

  /** Clockwise, as the renderer turns. */
  get graph_rotation() {
    return this.rotation_type === RotationType.ALL ? 0 - this.rotation : 0;
  }

  get graph_scale_x() {
    const faces_left = this.rotation >= Math.PI / 2 || this.rotation < -Math.PI / 2;
    const is_mirrored = this.rotation_type === RotationType.LEFT_RIGHT && faces_left;
    return is_mirrored === this.is_vertical_flipped ? this.scale_x : -this.scale_x;
  }

  get graph_scale_y() {
    return this.is_horizontal_flipped ? -this.scale_y : this.scale_y;
  }
}
