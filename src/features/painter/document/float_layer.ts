import { to_radians } from '#app/utils/numbers.ts';
import type { XY } from '../geometry/grid_boundaries.ts';

/** Widths and dashes are screen pixels. */
type Paint = { fill?: string | CanvasPattern; stroke?: string; width?: number; dash?: number };

/** What lies over the drawing: frames, handles, grids and tips. It is redrawn each time, at its size on screen. */
export class FloatLayer {
  readonly context: CanvasRenderingContext2D;
  /** One screen pixel, in drawing units. */
  readonly pixel: number;
  /** The theme's colour for marks. */
  readonly color: string;

  constructor(context: CanvasRenderingContext2D, zoom: number, color: string) {
    this.context = context;
    this.pixel = 1 / zoom;
    this.color = color;
  }

  /** `shape` is in drawing units: a path, or SVG path data. */
  draw(shape: Path2D | string, paint: Paint) {
    this.paint(new Path2D(shape), paint, this.pixel);
  }

  /** In the theme's colour. A light rim shows it on a drawing of the same colour, and lets the drawing's edge through. */
  outline(shape: Path2D | string, width = 1) {
    this.draw(shape, { stroke: '#fff8', width: width + 2 });
    this.draw(shape, { stroke: this.color, width });
  }

  /** `pathData` is in screen pixels around the point. */
  mark(pathData: string, at: XY, angle: number, paint: Paint) {
    this.onScreen(at, angle, () => this.paint(new Path2D(pathData), paint, 1));
  }

  disc(at: XY, radius: number, paint: Paint) {
    this.mark(`M${-radius} 0a1 1 0 0 0 ${2 * radius} 0a1 1 0 0 0 ${-2 * radius} 0z`, at, 0, paint);
  }

  label(text: string, at: XY, align: 'center' | 'left') {
    const { context } = this;
    this.onScreen(at, 0, () => {
      context.font = `14px ${getComputedStyle(context.canvas).fontFamily}`;
      const width = Math.max(42, context.measureText(text).width + 12);
      const left = align === 'center' ? -width / 2 : 0;
      const plate = new Path2D();
      plate.roundRect(left, -10, width, 20, 4);
      this.paint(plate, { fill: '#4a4a4a' }, 1);
      context.fillStyle = 'white';
      context.textAlign = 'center';
      context.fillText(text, left + width / 2, 5);
    });
  }

  private onScreen(at: XY, angle: number, draw: () => void) {
    const { context } = this;
    context.save();
    context.translate(at.x, at.y);
    context.rotate(to_radians(angle));
    context.scale(this.pixel, this.pixel);
    draw();
    context.restore();
  }

  private paint(path: Path2D, { fill, stroke, width = 1, dash }: Paint, unit: number) {
    const { context } = this;
    if (fill) {
      context.fillStyle = fill;
      context.fill(path, 'evenodd');
    }
    if (!stroke) return;
    context.strokeStyle = stroke;
    context.lineWidth = width * unit;
    context.lineCap = dash ? 'butt' : 'round';
    context.lineJoin = 'round';
    context.setLineDash(dash ? [dash * unit] : []);
    context.stroke(path);
  }
}
