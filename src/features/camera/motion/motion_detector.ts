import { to_degrees } from '#app/utils/numbers.ts';

/** Optical flow between two camera frames, after Lucas and Kanade. */

export const FRAME_WIDTH = 320;
export const FRAME_HEIGHT = 240;
/** The side of the square blocks that each give one vector, in pixels. */
const BLOCK = 17;
/** A vector of one pixel a frame is half as long as this. */
const GAIN = 8;
/** Smaller changes of brightness are a camera's noise; over a small actor they would count as motion. */
const NOISE = 8;

/** In pixels of the frame; right and bottom lie outside. `covers` picks the pixels that count. */
export type Region = {
  left: number;
  top: number;
  right: number;
  bottom: number;
  covers(x: number, y: number): boolean;
};

/** `direction` is in degrees: 0 to the right, 90 upward. */
export type Motion = { amount: number; direction: number };

export class CameraMotionDetector {
  /** The red channel of each frame. */
  private curr = new Uint8Array(FRAME_WIDTH * FRAME_HEIGHT);
  private prev = new Uint8Array(FRAME_WIDTH * FRAME_HEIGHT);
  private frame_count = 0;

  add_frame(rgba: Uint8ClampedArray) {
    [this.prev, this.curr] = [this.curr, this.prev];
    for (let index = 0; index < this.curr.length; index++) this.curr[index] = rgba[index * 4] ?? 0;
    this.frame_count++;
  }

  /** The mean of the vectors of all blocks that have a part in the region. */
  measure(region: Region): Motion {
    // A gradient needs both neighbours.
    const [left, top] = [Math.max(Math.floor(region.left), 1), Math.max(Math.floor(region.top), 1)];
    const [right, bottom] = [Math.min(region.right, FRAME_WIDTH - 1), Math.min(region.bottom, FRAME_HEIGHT - 1)];
    let [u, v, count] = [0, 0, 0];
    for (let y = top; y < bottom && this.frame_count > 1; y += BLOCK) {
      for (let x = left; x < right; x += BLOCK) {
        const block = { left: x, top: y, right: Math.min(x + BLOCK, right), bottom: Math.min(y + BLOCK, bottom) };
        const vector = this.block_vector({ ...block, covers: region.covers });
        if (!vector || Math.abs(vector.u) >= BLOCK || Math.abs(vector.v) >= BLOCK) continue;
        u += vector.u;
        v += vector.v;
        count++;
      }
    }
    const amount = count && Math.round((100 * Math.hypot(u, v)) / count);
    return { amount, direction: to_degrees(-Math.atan2(v, u)) };
  }

  /** The least-squares shift of a block, with v downward. */
  private block_vector({ left, top, right, bottom, covers }: Region) {
    const { curr, prev } = this;
    let [xx, xy, yy, xd, yd, pixels] = [0, 0, 0, 0, 0, 0];
    for (let y = top; y < bottom; y++) {
      for (let x = left; x < right; x++) {
        if (!covers(x, y)) continue;
        const at = y * FRAME_WIDTH + x;
        const change = (prev[at] ?? 0) - (curr[at] ?? 0);
        const d = Math.abs(change) > NOISE ? change : 0;
        const gx = (curr[at - 1] ?? 0) - (curr[at + 1] ?? 0);
        const gy = (curr[at - FRAME_WIDTH] ?? 0) - (curr[at + FRAME_WIDTH] ?? 0);
        xx += gx * gx;
        xy += gx * gy;
        yy += gy * gy;
        xd += gx * d;
        yd += gy * d;
        pixels++;
      }
    }
    if (pixels === 0) return undefined;
    const det = xy * xy - xx * yy;
    if (det) return { u: (GAIN * (xd * yy - yd * xy)) / det, v: (GAIN * (xx * yd - xy * xd)) / det };
    // One straight edge shows only the motion across it.
    const norm = (xy + xx) ** 2 + (yy + xy) ** 2;
    const along = norm && (-GAIN * (xd + yd)) / norm;
    return { u: (xy + xx) * along, v: (yy + xy) * along };
  }
}
