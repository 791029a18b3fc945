import { clamp } from '#app/utils/numbers.ts';
import { type FramePlace, HandleFrame } from '../geometry/handle_frame.ts';
import { paper } from '../geometry/paper_scope.ts';
import { isVectorItem, itemsTouch } from '../geometry/path_operations.ts';
import { isCustomGroup, isPointTextGroup, leafItems } from './item_kinds.ts';
import { isRasterGroup, visibleOutline } from './raster_group.ts';
import { getRoundRectRatio, setRoundRectRatio, transformItems, transformWithStrokes } from './transform_items.ts';

/** Side of the square around the stage's centre in which things can be drawn and moved. */
export const MAX_VIEW_ZONE_SIZE = 2048;

/** The stored angle is where the rotate handle points, and an upright one points up. */
const DEFAULT_ROTATION_ANGLE = -90;

export const FlipDirection = { HORIZONTAL: 0, VERTICAL: 1 } as const;
export type FlipDirection = (typeof FlipDirection)[keyof typeof FlipDirection];

export const LevelDirection = { DOWN: 0, UP: 1 } as const;
export type LevelDirection = (typeof LevelDirection)[keyof typeof LevelDirection];

/** Follows the pointer from a press to its release. */
export type Drag = (point: paper.Point) => void;

/** How far an item's frame is turned. A path has no angle of its own, so it remembers that of its last frame. */
function frameAngleOf(item: paper.Item): number {
  const stored = item.data.selectedRotationAngle;
  if (typeof stored === 'number') return stored - DEFAULT_ROTATION_ANGLE;
  const [leaf] = isRasterGroup(item) || isPointTextGroup(item) ? leafItems([item]) : [item];
  return leaf ? new paper.Point(leaf.matrix.d, -leaf.matrix.c).angle : 0;
}

/** A group's members turn with it, and keep their angle when it is dissolved. */
const withMembers = (items: paper.Item[]): paper.Item[] =>
  items.flatMap((item) => (isCustomGroup(item) ? [item, ...withMembers(item.children)] : item));

export function frameAround(items: paper.Item[]) {
  const outlines = items.map((item) => (isRasterGroup(item) ? visibleOutline(item) : item));
  return HandleFrame.around(outlines, items.length === 1 && items[0] ? frameAngleOf(items[0]) : 0);
}

/** Siblings that are handled as one. They stay where they are in the stacking order. */
export class Selection {
  /** Lowest first. */
  readonly items: paper.Item[];
  readonly parent: paper.Item;
  frame: HandleFrame;
  private hasOverlap?: boolean;

  constructor(items: paper.Item[]) {
    if (!items[0]) throw new Error('No items to select!');
    this.parent = items[0].parent;
    this.items = items.toSorted((a, b) => a.index - b.index);
    this.frame = frameAround(items);
  }

  /** The item, if it is the only one. */
  get subject() {
    return this.items.length === 1 ? this.items[0] : undefined;
  }

  get canUnite() {
    const { items } = this;
    this.hasOverlap ??=
      items.every(isVectorItem) &&
      items.some((item, at) => items.slice(0, at).some((other) => itemsTouch(other, item)));
    return this.hasOverlap;
  }

  get canCut() {
    return this.items.length === 2 && this.canUnite;
  }

  /** Only a single rectangle has one. */
  get roundRectRatio() {
    return this.subject instanceof paper.Shape ? getRoundRectRatio(this.subject) : undefined;
  }

  copyItems() {
    return this.items.map((item) => item.clone());
  }

  /** Stops at the edge of the working area. */
  moveBy(offset: paper.Point) {
    const { center, size } = this.frame.toPath().bounds;
    const limit = (step: number, at: number, length: number) => {
      // What lies outside already, or is larger than the area, may move but gets no further out.
      const room = Math.max(Math.abs(MAX_VIEW_ZONE_SIZE - length) / 2, Math.abs(at));
      return clamp(at + step, -room, room) - at;
    };
    const step = new paper.Point(limit(offset.x, center.x, size.width), limit(offset.y, center.y, size.height));
    for (const item of this.items) item.translate(step);
    this.frame = this.frame.moved(step);
  }

  startMoving(from: paper.Point): Drag {
    const grip = this.frame.center.subtract(from);
    return (point) => this.moveBy(point.add(grip).subtract(this.frame.center));
  }

  startRotating(from: paper.Point): Drag {
    const { center, size, angle: startAngle } = this.frame;
    const grip = startAngle - from.subtract(center).angle;
    return (point) => {
      const angle = Math.round(point.subtract(center).angle + grip);
      const turn = angle - this.frame.angle;
      this.transform(new paper.Matrix().rotate(turn, center), (before) => before + turn);
      this.frame = new HandleFrame(center, size, angle);
    };
  }

  /** Past the opposite side the items are mirrored. */
  startScaling(handle: FramePlace, from: paper.Point): Drag {
    const start = this.frame;
    const grip = start.pointAt(handle).subtract(from);
    let applied = new paper.Matrix();
    return (point) => {
      const factors = start.factorsFor(handle, point.add(grip));
      const scaling = start.scaling(handle, factors);
      if (!scaling.isInvertible()) return;
      this.transform(scaling.appended(applied.inverted()), (angle) => angle);
      applied = scaling;
      this.frame = start.scaled(handle, factors);
    };
  }

  handleRoundRect(point: paper.Point) {
    if (this.subject instanceof paper.Shape) setRoundRectRatio(this.subject, this.frame.roundRectRatioAt(point));
  }

  flip(direction: FlipDirection) {
    const { center, size, angle } = this.frame;
    const x = direction === FlipDirection.HORIZONTAL ? -1 : 1;
    this.transform(new paper.Matrix().scale(x, -x, center), (before) => -before);
    this.frame = new HandleFrame(center, size, -angle);
  }

  private transform(matrix: paper.Matrix, newAngle: (angle: number) => number) {
    for (const item of withMembers(this.items)) {
      item.data.selectedRotationAngle = newAngle(frameAngleOf(item)) + DEFAULT_ROTATION_ANGLE;
    }
    if (this.subject && isVectorItem(this.subject)) transformItems(this.items, matrix);
    else transformWithStrokes(this.items, matrix);
  }

  /** The unselected sibling that an item would pass. */
  private neighbour(item: paper.Item, direction: LevelDirection) {
    const sibling = direction === LevelDirection.UP ? item.nextSibling : item.previousSibling;
    return sibling && !sibling.clipMask && !this.items.includes(sibling) ? sibling : undefined;
  }

  canMoveLevel(direction: LevelDirection) {
    return this.items.some((item) => this.neighbour(item, direction));
  }

  moveLevel(direction: LevelDirection) {
    const isUp = direction === LevelDirection.UP;
    for (const item of isUp ? this.items.toReversed() : this.items) {
      const sibling = this.neighbour(item, direction);
      if (sibling && isUp) item.insertAbove(sibling);
      else if (sibling) item.insertBelow(sibling);
    }
  }
}
