import { paper } from '../geometry/paper_scope.ts';
import { leafItems } from './item_kinds.ts';

/**
 * Strokes of the square pen lie side by side. Where two of them share a pixel, each covers a part of it, and what is
 * below would shine through as a hairline.
 */
const isPixelStroke = (item: paper.Item): item is paper.PathItem =>
  (item instanceof paper.Path || item instanceof paper.CompoundPath) && item.data.brushShape === 'rect';

/** Lays one path of all its strokes of a colour below them, for images that are shown at any size. */
export function closeSeams(drawing: paper.Item) {
  const areas = new Map<string, paper.PathItem[]>();
  for (const stroke of leafItems([drawing])) {
    const { fillColor, strokeColor, opacity, parent } = stroke;
    if (!isPixelStroke(stroke) || strokeColor || fillColor?.type !== 'rgb' || fillColor.alpha * opacity < 1) continue;
    const key = `${parent.id} ${fillColor.toCSS(true)}`;
    areas.set(key, [...(areas.get(key) ?? []), stroke]);
  }
  for (const strokes of areas.values()) {
    const [lowest, ...others] = strokes;
    if (!lowest || !others.length) continue;
    const area = new paper.CompoundPath({ children: strokes.map((stroke) => stroke.clone()) });
    area.set({ fillColor: lowest.fillColor, data: { shouldDelete: true } });
    area.insertBelow(lowest);
  }
}

/** What the library does not tell in its types. */
type PathInternals = {
  _draw(context: Pen, param: DrawParam, ...matrices: unknown[]): void;
  _paint(context: Pen, param: DrawParam, ...matrices: unknown[]): void;
};
type DrawParam = { dontFinish?: boolean; clip?: boolean; extend(more: object): DrawParam };
type Pen = Pick<CanvasRenderingContext2D, 'beginPath' | 'moveTo' | 'lineTo' | 'closePath' | 'getTransform'>;

const internals = paper.Path.prototype as unknown as PathInternals;
const drawPath = internals._draw;

/** On the canvas their sides fall on whole pixels, however the view has been moved and zoomed. */
internals._draw = function (this: PathInternals & paper.Path, context, param, ...matrices) {
  const stroke = this.parent instanceof paper.CompoundPath ? this.parent : this;
  if (!isPixelStroke(stroke) || !isUpright(this)) return drawPath.call(this, context, param, ...matrices);
  drawPath.call(this, onWholePixels(context), param.extend({ dontFinish: true }), ...matrices);
  if (!param.dontFinish && !param.clip) this._paint(context, param, ...matrices);
};

/** It has not been turned, nor rounded by the eraser. */
const isUpright = (path: paper.Path) =>
  !path.hasHandles() &&
  path.segments.every(({ point }, index, segments) => {
    const next = (segments[index + 1] ?? segments[0])?.point ?? point;
    return Math.abs(next.x - point.x) < 0.001 || Math.abs(next.y - point.y) < 0.001;
  });

function onWholePixels(context: Pen): Pen {
  const transform = context.getTransform();
  const { a, b, c, d, e, f } = transform;
  if (b || c) return context;
  const snapX = (x: number) => (Math.round(x * a + e) - e) / a;
  const snapY = (y: number) => (Math.round(y * d + f) - f) / d;
  return {
    getTransform: () => transform,
    beginPath: () => context.beginPath(),
    moveTo: (x, y) => context.moveTo(snapX(x), snapY(y)),
    lineTo: (x, y) => context.lineTo(snapX(x), snapY(y)),
    closePath: () => context.closePath(),
  };
}
