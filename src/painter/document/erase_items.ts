import { paper } from '../geometry/paper_scope.ts';
import { asPath, isVectorItem, itemsTouch, subtractArea } from '../geometry/path_operations.ts';
import { leafItems, replaceItem } from './item_kinds.ts';
import { handleErase, isRasterGroup } from './raster_group.ts';

/** Takes an area out of paths, shapes and bitmaps. Tells whether it met a text or a group, which stay whole. */
export function eraseItems(items: paper.Item[], eraseShape: paper.PathItem) {
  let hasRefused = false;
  for (const item of items.filter(({ strokeBounds }) => strokeBounds.intersects(eraseShape.bounds))) {
    if (isRasterGroup(item)) handleErase(item, eraseShape);
    else if (!isVectorItem(item)) hasRefused ||= leafItems([item]).some((leaf) => isReached(leaf, eraseShape));
    else if (isErasable(item, eraseShape)) replaceItem(item, subtractArea(item, eraseShape));
  }
  return { hasRefused };
}

const isReached = (leaf: paper.Item, eraseShape: paper.PathItem) =>
  itemsTouch(isVectorItem(leaf) ? leaf : new paper.Path.Rectangle(leaf.bounds), eraseShape);

/** The inside of an unfilled outline is not part of it. */
const isErasable = (item: paper.PathItem | paper.Shape, eraseShape: paper.PathItem) =>
  itemsTouch(item, eraseShape) &&
  (item.fillColor !== null || eraseShape.bounds.contains(item.bounds) || asPath(item).intersects(eraseShape));
