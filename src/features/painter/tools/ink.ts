import type { XY } from '../geometry/grid_boundaries.ts';
import { fitContour, joinPaths, polygon } from '../geometry/outlines.ts';
import { paper } from '../geometry/paper_scope.ts';
import { cellsBetween, outlineOfCells, snapToPixelCell } from '../geometry/pixel_cells.ts';
import { SweptDisc } from '../geometry/swept_disc.ts';

/** The trace of a brush or an eraser. While it grows, only its newest part is painted. */
export interface Ink {
  add(point: paper.Point): void;
  /** Paints the parts from the one with this index on, and gives the index to go on from. */
  paint(context: CanvasRenderingContext2D, from: number): number;
  toPath(): paper.PathItem;
}

/** A curve through the pointer's positions is cut into lines of about this length, in screen pixels. */
const LINE_LENGTH = 3;

export class RoundInk implements Ink {
  private readonly width: number;
  private readonly step: number;
  private readonly area: SweptDisc;
  private readonly trail: paper.Point[];
  /** The last position that steers the curve, and the pointer's very last one. */
  private control: paper.Point;
  private pointer: paper.Point;

  /** `pixel` is a screen pixel in drawing units. */
  constructor(start: paper.Point, width: number, pixel: number) {
    this.width = width;
    this.step = LINE_LENGTH * pixel;
    this.area = new SweptDisc(width / 2);
    this.trail = [start];
    this.control = start;
    this.pointer = start;
  }

  /** Curves from midpoint to midpoint, which takes the corners and the jitter out of the pointer's path. */
  add(point: paper.Point) {
    const { control } = this;
    this.pointer = point;
    if (point.getDistance(control) < this.step) return;
    const from = this.trail.at(-1) ?? control;
    const to = control.add(point).divide(2);
    const lines = Math.min(Math.ceil(from.getDistance(to) / this.step), 8);
    for (let line = 1; line <= lines; line++) {
      const t = line / lines;
      const mix = (axis: 'x' | 'y') => (1 - t) ** 2 * from[axis] + 2 * t * (1 - t) * control[axis] + t * t * to[axis];
      this.lineTo(new paper.Point(mix('x'), mix('y')));
    }
    this.control = point;
  }

  private lineTo(point: paper.Point) {
    this.area.sweep(this.trail.at(-1) ?? point, point);
    this.trail.push(point);
  }

  paint(context: CanvasRenderingContext2D, from: number) {
    const [first, ...rest] = this.trail.slice(Math.max(from - 1, 0));
    if (!first || from === this.trail.length) return from;
    Object.assign(context, { lineWidth: this.width, lineCap: 'round', lineJoin: 'round' });
    context.beginPath();
    // A line without a length would not show as a dot.
    context.moveTo(first.x - 0.001, first.y);
    for (const { x, y } of [first, ...rest]) context.lineTo(x, y);
    context.stroke();
    return this.trail.length;
  }

  toPath() {
    if (this.trail.length === 1) return new paper.Path.Circle(this.control, this.width / 2);
    this.lineTo(this.pointer);
    return joinPaths(this.area.contours().map((contour) => fitContour(contour, this.area.spacing)));
  }
}

/** The grid starts at the stage's centre, so squares line up however the view has been moved in between. */
export const GRID_ORIGIN = { x: 0, y: 0 };

export class PixelInk implements Ink {
  private readonly size: number;
  private readonly margin: number;
  private readonly cells: XY[];

  /** `margin` is the share of a square by which it overlaps its neighbours, so that no seam shows between strokes. */
  constructor(start: paper.Point, size: number, margin: number) {
    this.size = size;
    this.margin = margin;
    this.cells = [snapToPixelCell(start, GRID_ORIGIN, size)];
  }

  add(point: paper.Point) {
    const cell = snapToPixelCell(point, GRID_ORIGIN, this.size);
    this.cells.push(...cellsBetween(this.cells.at(-1) ?? cell, cell));
  }

  paint(context: CanvasRenderingContext2D, from: number) {
    const { size } = this;
    for (const { x, y } of this.cells.slice(from))
      context.fillRect(x * size - 0.4, y * size - 0.4, size + 0.8, size + 0.8);
    return this.cells.length;
  }

  toPath() {
    const path = joinPaths(outlineOfCells(this.cells, this.margin).map(polygon));
    path.scale(this.size, GRID_ORIGIN);
    return path;
  }
}
