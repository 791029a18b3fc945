import { paper } from '../geometry/paper_scope.ts';

/** Side of a new shape, in drawing units. */
const SHAPE_SIZE = 120;

const family = (name: string, numbers: number[]) => numbers.map((number) => `${name}_${number}`);

/** In the panel's order. Each is drawn from the symbol "graph-" + its id. */
export const GRAPH_SHAPE_IDS = [
  ...family('hot', [0, 1, 2, 3, 5, 4, 6, 7, 8]),
  ...family('circle', [2, 5, 0, 1, 4, 3, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17]),
  ...family('rect', [0, 1, 2, 3, 4, 5, 6, 10, 7, 9, 8, 11, 12, 13, 14, 15, 16, 17]),
  ...family('triangle', [1, 2, 0, 3, 4, 5, 6, 7, 8, 9, 10, 12, 11, 13, 14]),
  ...family('line', [1, 0, 2, 3, 4, 5, 6, 7, 8, 9, 11, 10]),
];

/** These become rectangles whose corners can be rounded. */
const SIZED_GRAPH_SHAPES: Record<string, { size: [number, number]; radius: number }> = {
  hot_1: { size: [120, 60], radius: 30 },
  hot_2: { size: [120, 120], radius: 0 },
  rect_0: { size: [120, 120], radius: 20 },
  rect_9: { size: [30, 120], radius: 0 },
};

export function createShape(id: string, pathData: string, center: paper.Point, fillColor: string) {
  const rectangle = SIZED_GRAPH_SHAPES[id];
  const shape = rectangle
    ? new paper.Shape.Rectangle({ point: [0, 0], ...rectangle })
    : paper.PathItem.create(pathData);
  shape.scale(SHAPE_SIZE / Math.max(shape.bounds.width, shape.bounds.height));
  return shape.set({ position: center, fillColor, data: { creator: 'GraphData' } });
}
