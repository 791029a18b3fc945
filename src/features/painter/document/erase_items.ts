import { paper } from '../geometry/paper_scope.ts';
import {
  asPath,
  cutPath,
  isVectorItem,
  itemsTouch,
  subtractArea,
  type VectorItem,
} from '../geometry/path_operations.ts';
import { leafItems, replaceItem, strokeBoundsOf } from './item_kinds.ts';
import { handleErase, isRasterGroup } from './raster_group.ts';

/** Up to this many items are erased with the whole shape. */
const FEW_ITEMS = 6;

/**
 * Takes an area out of paths, shapes and bitmaps, one item for each step of the iteration. The drawing changes only
 * with the last step. It yields "refused" for a text or a group in the area, which stay whole.
 */
export function* eraseItems(items: paper.Item[], eraseShape: paper.PathItem): Generator<'refused' | undefined> {
  const changes: (() => void)[] = [];
  for (const outcome of cutItems(items, eraseShape)) {
    if (typeof outcome === 'function') changes.push(outcome);
    yield outcome === 'refused' ? outcome : undefined;
  }
  for (const change of changes) change();
}

/** What is to be done to an item. */
type Outcome = (() => void) | 'refused' | undefined;

function* cutItems(items: paper.Item[], eraseShape: paper.PathItem): Generator<Outcome> {
  const reached = items.filter(
    ({ strokeBounds }) => !eraseShape.isEmpty(true) && strokeBounds.intersects(eraseShape.bounds),
  );
  if (reached.length <= FEW_ITEMS) {
    for (const item of reached) yield cutItem(item, eraseShape);
    return;
  }
  // A subtraction costs as much as the shape is long, so each half of the items gets only its own part of it.
  const axis = eraseShape.bounds.width > eraseShape.bounds.height ? 'x' : 'y';
  reached.sort((a, b) => a.position[axis] - b.position[axis]);
  for (const half of [reached.splice(0, reached.length / 2), reached]) {
    yield;
    const around = new paper.Path.Rectangle((strokeBoundsOf(half) ?? eraseShape.bounds).expand(4 + half.length / 100));
    yield* cutItems(half, cutPath(eraseShape, around, 'inside'));
  }
}

function cutItem(item: paper.Item, eraseShape: paper.PathItem): Outcome {
  if (isRasterGroup(item)) return handleErase(item, eraseShape);
  if (!isVectorItem(item)) return leafItems([item]).some((leaf) => isReached(leaf, eraseShape)) ? 'refused' : undefined;
  if (!isErasable(item, eraseShape)) return undefined;
  const rest = subtractArea(item, eraseShape);
  return () => replaceItem(item, rest);
}

const isReached = (leaf: paper.Item, eraseShape: paper.PathItem) =>
  itemsTouch(isVectorItem(leaf) ? leaf : new paper.Path.Rectangle(leaf.bounds), eraseShape);

/** The inside of an unfilled outline is not part of it. */
const isErasable = (item: VectorItem, eraseShape: paper.PathItem) =>
  itemsTouch(item, eraseShape) &&
  (item.fillColor !== null ||
    eraseShape.bounds.contains(item.bounds) ||
    asPath(item).getCrossings(eraseShape).length > 0);
