export type Vec2 = [number, number];

/** Two-component vectors, for users of the package. The editor uses none. */
export const vec2 = {
  fromValues: (x: number, y: number): Vec2 => [x, y],

  /** Writes the sum into `out`, which may be one of the two, and gives it back. */
  add(out: Vec2, a: Vec2, b: Vec2): Vec2 {
    out[0] = a[0] + b[0];
    out[1] = a[1] + b[1];
    return out;
  },
};
