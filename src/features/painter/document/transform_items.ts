import { paper } from '../geometry/paper_scope.ts';
import { leafItems } from './item_kinds.ts';

/** Transforms an image as a whole: its strokes grow and shrink with it. */
export function transformWithStrokes(items: paper.Item[], matrix: paper.Matrix) {
  const factor = Math.sqrt(Math.abs(matrix.a * matrix.d - matrix.b * matrix.c));
  transformItems(items, matrix);
  for (const leaf of leafItems(items)) {
    // A text keeps its matrix, which scales its stroke already.
    if (!leaf.strokeColor || leaf instanceof paper.PointText) continue;
    leaf.strokeWidth *= factor;
    leaf.dashArray = leaf.dashArray.map((length) => length * factor);
    leaf.dashOffset *= factor;
  }
}

/** Strokes keep their width. */
export function transformItems(items: paper.Item[], matrix: paper.Matrix) {
  for (const item of items) item.transform(matrix);
  for (const leaf of leafItems(items)) if (leaf instanceof paper.Shape) foldScaleIntoSize(leaf);
}

/** 0 for sharp corners, 1 when the shorter sides are half circles. */
export function getRoundRectRatio({ radius, size }: paper.Shape) {
  return (radius as paper.Size).width / (Math.min(size.width, size.height) / 2) || 0;
}

export function setRoundRectRatio(shape: paper.Shape, ratio: number) {
  shape.radius = (Math.min(ratio, 1) * Math.min(shape.size.width, shape.size.height)) / 2;
}

/** A stretched rectangle keeps round corners and an even stroke. */
function foldScaleIntoSize(shape: paper.Shape) {
  const { a, b, c, d } = shape.matrix;
  const [x, y] = [Math.hypot(a, b), Math.hypot(c, d)];
  const ratio = getRoundRectRatio(shape);
  shape.matrix = shape.matrix.clone().scale(1 / x, 1 / y);
  shape.size = shape.size.multiply([x, y]);
  setRoundRectRatio(shape, ratio);
}
