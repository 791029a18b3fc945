import { paper } from '../geometry/paper_scope.ts';
import { asPath, isVectorItem, itemsTouch, subtractArea, type VectorItem } from '../geometry/path_operations.ts';
import { leafItems, replaceItem, strokeBoundsOf } from './item_kinds.ts';
import { handleErase, isRasterGroup } from './raster_group.ts';

/** Up to this many items are erased with the whole shape. */
const FEW_ITEMS = 6;

/**
 * Takes an area out of paths, shapes and bitmaps, one item for each step of the iteration.
 * It yields "refused" for a text or a group in the area, which stay whole.
 */
export function* eraseItems(items: paper.Item[], eraseShape: paper.PathItem): Generator<'refused' | undefined> {
  const reached = items.filter(
    ({ strokeBounds }) => !eraseShape.isEmpty(true) && strokeBounds.intersects(eraseShape.bounds),
  );
  if (reached.length <= FEW_ITEMS) {
    for (const item of reached) yield eraseItem(item, eraseShape);
    return;
  }
  // A subtraction costs as much as the shape is long, so each half of the items gets only its own part of it.
  const axis = eraseShape.bounds.width > eraseShape.bounds.height ? 'x' : 'y';
  reached.sort((a, b) => a.position[axis] - b.position[axis]);
  for (const half of [reached.splice(0, reached.length / 2), reached]) {
    yield;
    const around = new paper.Path.Rectangle((strokeBoundsOf(half) ?? eraseShape.bounds).expand(4 + half.length / 100));
    yield* eraseItems(half, eraseShape.intersect(around, { insert: false }));
  }
}

function eraseItem(item: paper.Item, eraseShape: paper.PathItem) {
  if (isRasterGroup(item)) handleErase(item, eraseShape);
  else if (!isVectorItem(item))
    return leafItems([item]).some((leaf) => isReached(leaf, eraseShape)) ? 'refused' : undefined;
  else if (isErasable(item, eraseShape)) replaceItem(item, subtractArea(item, eraseShape));
  return undefined;
}

const isReached = (leaf: paper.Item, eraseShape: paper.PathItem) =>
  itemsTouch(isVectorItem(leaf) ? leaf : new paper.Path.Rectangle(leaf.bounds), eraseShape);

/** The inside of an unfilled outline is not part of it. */
const isErasable = (item: VectorItem, eraseShape: paper.PathItem) =>
  itemsTouch(item, eraseShape) &&
  (item.fillColor !== null || eraseShape.bounds.contains(item.bounds) || asPath(item).intersects(eraseShape));
