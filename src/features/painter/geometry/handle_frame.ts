import { clamp, round2 } from '#app/utils/numbers.ts';
import type { XY } from './grid_boundaries.ts';
import { paper } from './paper_scope.ts';

/** A place on a frame: -1 is its left or top side, 0 its middle, 1 its right or bottom side. */
export type FramePlace = XY;

export const CORNERS: FramePlace[] = [
  { x: -1, y: -1 },
  { x: 1, y: -1 },
  { x: 1, y: 1 },
  { x: -1, y: 1 },
];
export const SIDES: FramePlace[] = [
  { x: 0, y: -1 },
  { x: 1, y: 0 },
  { x: 0, y: 1 },
  { x: -1, y: 0 },
];

/** A turned rectangle: the frame around a selection, or the part of a bitmap that a clip keeps. */
export class HandleFrame {
  readonly center: paper.Point;
  readonly size: paper.Size;
  /** Degrees, clockwise; 0 is upright. */
  readonly angle: number;

  constructor(center: paper.Point, size: paper.Size, angle: number) {
    this.center = center;
    this.size = paper.Size.max(size.abs(), new paper.Size(0.01, 0.01));
    this.angle = angle;
  }

  /** The smallest frame at this angle around the items. */
  static around(items: paper.Item[], angle: number) {
    const origin = new paper.Point(0, 0);
    const upright = (item: paper.Item) => {
      if (angle === 0) return item.bounds;
      const copy = item.clone();
      copy.rotate(-angle, origin);
      return copy.bounds;
    };
    const { center, size } = items.map(upright).reduce((all, bounds) => all.unite(bounds));
    return new HandleFrame(center.rotate(angle, origin), size, angle);
  }

  /** From the frame's own axes, with the origin at its centre, to the drawing's. */
  get matrix() {
    return new paper.Matrix().translate(this.center).rotate(this.angle, 0, 0);
  }

  /** `outset` is added along the frame's axes. */
  pointAt({ x, y }: FramePlace, outset: XY = { x: 0, y: 0 }) {
    return this.matrix.transform([(x * this.size.width) / 2 + outset.x, (y * this.size.height) / 2 + outset.y]);
  }

  toLocal(point: paper.Point) {
    return this.matrix.inverseTransform(point);
  }

  contains(point: paper.Point, share = 1) {
    const { x, y } = this.toLocal(point).abs();
    return x <= (this.size.width * share) / 2 && y <= (this.size.height * share) / 2;
  }

  /** At a ratio of 1 the shorter sides are half circles. */
  toPath(roundRectRatio = 0) {
    const { width, height } = this.size;
    const radius = (roundRectRatio * Math.min(width, height)) / 2;
    const path = new paper.Path.Rectangle({ point: [-width / 2, -height / 2], size: this.size, radius });
    path.transform(this.matrix);
    return path;
  }

  /** The corner ratio that a pointer on the bottom side asks for: 0 at the left corner, 1 at the middle. */
  roundRectRatioAt(point: paper.Point) {
    const ratio = 1 + this.toLocal(point).x / (this.size.width / 2);
    return round2(clamp(ratio, 0, 1));
  }

  /** The factors by which a handle reaches the pointer while the opposite one stays. Corners keep the proportions. */
  factorsFor(handle: FramePlace, point: paper.Point): XY {
    const arm = new paper.Point(handle.x * this.size.width, handle.y * this.size.height);
    const factor = this.toLocal(point).add(arm.divide(2)).dot(arm) / arm.dot(arm) || 0.0001;
    return { x: handle.x ? factor : 1, y: handle.y ? factor : 1 };
  }

  /** The transform that scales along the frame's axes, away from the place opposite the handle. */
  scaling(handle: FramePlace, { x, y }: XY) {
    const pivot = new paper.Point((-handle.x * this.size.width) / 2, (-handle.y * this.size.height) / 2);
    return this.matrix.scale(x, y, pivot).append(this.matrix.inverted());
  }

  scaled(handle: FramePlace, factors: XY) {
    const center = this.scaling(handle, factors).transform(this.center);
    return new HandleFrame(center, this.size.multiply([factors.x, factors.y]), this.angle);
  }

  moved(offset: paper.Point) {
    return new HandleFrame(this.center.add(offset), this.size, this.angle);
  }
}
