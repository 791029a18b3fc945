import { expect, test } from 'vitest';
import { paper } from '../geometry/paper_scope.ts';
import { RoundInk } from '../tools/ink.ts';
import { eraseItems } from './erase_items.ts';
import { createCustomGroup, removeItem, ungroup } from './item_kinds.ts';
import { FlipDirection, LevelDirection, Selection } from './selection.ts';
import { WorkLayer } from './work_layer.ts';

paper.setup(new paper.Size(1, 1));

const point = (x: number, y: number) => new paper.Point(x, y);
const box = (x: number, y: number, width: number, height: number, style: object = { fillColor: '#ff0000' }) =>
  new paper.Shape.Rectangle({ point: [x, y], size: [width, height], ...style });

function layerOf(...items: paper.Item[]) {
  const layer = new WorkLayer();
  layer.fill(items);
  return layer;
}

const lefts = (layer: WorkLayer) => layer.items.map(({ bounds }) => Math.round(bounds.left) + 0);

test('undo goes back step by step to the loaded image, also past changes that made no step', () => {
  const layer = new WorkLayer();
  layer.root.addChild(box(20, 0, 5, 5));
  layer.update();
  layer.fill([box(10, 0, 5, 5)]);
  layer.items[0]?.translate([3, 0]);
  layer.touch();
  const seen = [lefts(layer)];
  while (layer.canUndo()) {
    layer.undo();
    seen.push(lefts(layer));
  }
  expect(seen).toEqual([[13, 20], [10, 20], [10]]);
  layer.update();
  layer.redo();
  expect(lefts(layer)).toEqual([10, 20]);
  layer.backgroundColor = '#123456';
  layer.update();
  expect(layer.canRedo()).toBe(false);
  layer.undo();
  expect(layer.backgroundColor).toBe('#ffffff');
});

test.each([
  ['across a square leaves two items', box(40, -10, 20, 120), ['Path', 'Path']],
  ['inside a square leaves one with a hole', box(40, 40, 20, 20), ['CompoundPath']],
  ['over all of it leaves nothing', box(-10, -10, 120, 120), []],
  ['beside it leaves it a shape', box(110, 0, 20, 20), ['Shape']],
])('erasing %s', (_, eraser, kinds) => {
  const layer = layerOf(box(0, 0, 100, 100, { fillColor: '#ff0000', strokeColor: '#0000ff', strokeWidth: 4 }));
  Array.from(eraseItems(layer.items, eraser.toPath(false)));
  const looks = layer.items.map(({ className, fillColor, strokeColor, strokeWidth }) => [
    className,
    fillColor?.toCSS(true),
    strokeColor?.toCSS(true),
    strokeWidth,
  ]);
  expect(looks).toEqual(kinds.map((kind) => [kind, '#ff0000', '#0000ff', 4]));
});

test('one stroke of the eraser cuts each of many items in its place', () => {
  const layer = layerOf(...Array.from({ length: 30 }, (_, index) => box(((index * 7) % 30) * 10, 0, 8, 100)));
  const before = lefts(layer);
  Array.from(eraseItems(layer.items, box(-10, 40, 400, 20).toPath(false)));
  expect(lefts(layer)).toEqual(before.flatMap((left) => [left, left]));
});

test('the eraser takes all that it touches of a stroke, and no more, however close their outlines come', () => {
  const draw = (width: number, corners: [number, number][]) => {
    const ink = new RoundInk(point(...(corners[0] ?? [0, 0])), width, 1);
    for (const corner of corners.slice(1)) ink.add(point(...corner));
    return ink.toPath();
  };
  const line = Array.from({ length: 51 }, (_, at) => at * 10);
  const eraser = draw(40, [
    ...line.map((x): [number, number] => [x, 20]),
    ...line.toReversed().map((x): [number, number] => [x, 75]),
    ...line.map((x): [number, number] => [x, 130]),
  ]);
  for (const x of [40, 44]) {
    const stroke = draw(
      16,
      [0, 1, 2, 3, 4, 5, 6].map((at) => [x + 8 * Math.sin(at), 25 * at]),
    );
    const layer = layerOf(stroke.set({ fillColor: 'red' }));
    Array.from(eraseItems(layer.items, eraser));
    // Two gaps between the eraser's lines, and both ends.
    expect(layer.items.map(({ bounds }) => Math.round(bounds.height))).toEqual([15, 15, 8, 8]);
  }
});

test('the eraser opens an outline, and refuses a group', () => {
  const layer = layerOf(
    box(0, 0, 100, 100, { strokeColor: '#ff0000' }),
    createCustomGroup([box(0, 0, 9, 9), box(45, 0, 9, 9)]),
  );
  expect([...eraseItems(layer.items, box(40, -10, 20, 20).toPath(false))]).toContain('refused');
  const lines = layer.items.slice(0, -1) as paper.Path[];
  expect(lines.reduce((sum, { length }) => sum + length, 0)).toBeCloseTo(380);
  expect(layer.items.at(-1)?.children).toHaveLength(2);
});

test('an outline that the eraser only touches stays whole', () => {
  const layer = layerOf(box(0, 0, 100, 100, { strokeColor: '#ff0000' }));
  Array.from(eraseItems(layer.items, box(100, -20, 20, 20).toPath(false)));
  expect(layer.items).toMatchObject([{ className: 'Shape' }]);
});

test('a turned item is scaled along its own sides, and shows the same frame when it is selected again', () => {
  const { items } = layerOf(box(-50, -20, 100, 40).toPath(false));
  const selection = new Selection(items);
  selection.startRotating(point(0, -60))(point(60, -60));
  const stretch = selection.startScaling({ x: 1, y: 0 }, selection.frame.pointAt({ x: 1, y: 0 }));
  const [far, mirrored] = [selection.frame.pointAt({ x: 3, y: 0 }), selection.frame.pointAt({ x: -2, y: 0 })];
  for (const to of [mirrored, far]) stretch(to);
  selection.flip(FlipDirection.HORIZONTAL);
  const { angle, size, center } = new Selection(items).frame;
  expect([angle, size.width, size.height, center.length].map(Math.round)).toEqual([-45, 200, 40, 50]);
});

test('an item that was turned alone and then in a group fits its frame when the group is dissolved', () => {
  const layer = layerOf(box(-50, -20, 100, 40).toPath(false));
  const turn = (items: paper.Item[]) => new Selection(items).startRotating(point(0, -60))(point(60, -60));
  turn(layer.items);
  const group = layer.root.addChild(createCustomGroup([...layer.items, box(-5, -5, 10, 10)]));
  turn([group]);
  const { angle, size } = new Selection(ungroup(group).slice(0, 1)).frame;
  expect([angle, size.width, size.height].map(Math.round)).toEqual([90, 100, 40]);
});

test('a stretched rectangle keeps round corners, and a moved one stays in the working area', () => {
  const shape = box(0, 0, 100, 100, { radius: 25 });
  const selection = new Selection(layerOf(shape).items);
  selection.startScaling({ x: 1, y: 0 }, point(100, 50))(point(300, 50));
  expect([shape.size.width, shape.scaling.x, selection.roundRectRatio]).toEqual([300, 1, 0.5]);
  selection.moveBy(point(5000, 7));
  expect([shape.bounds.right, shape.bounds.top]).toEqual([1024, 7]);
});

test('selected items move one level each, but not past each other', () => {
  const layer = layerOf(...[0, 1, 2, 3].map((left) => box(left, 0, 5, 5)));
  const selection = new Selection(layer.items.filter((_, index) => index % 2 === 0));
  selection.moveLevel(LevelDirection.DOWN);
  expect([lefts(layer), selection.canMoveLevel(LevelDirection.DOWN)]).toEqual([[0, 2, 1, 3], false]);
});

test('a group that is left with one member gives way to it', () => {
  const [gone, kept] = [box(0, 0, 5, 5), box(9, 0, 5, 5)];
  const layer = layerOf(createCustomGroup([gone, kept]), box(20, 0, 5, 5));
  removeItem(gone);
  expect([layer.items[0] === kept, lefts(layer)]).toEqual([true, [9, 20]]);
});
