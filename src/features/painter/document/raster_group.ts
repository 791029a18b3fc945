/**
 * Every bitmap lies in a group of two: the raster with its clip mask, if any, and the shapes that were erased from it.
 * Clipping and erasing leave the pixels alone, so neither costs quality, and a clip can be widened again.
 */
import { paper } from '../geometry/paper_scope.ts';

export const isRasterGroup = (item: paper.Item) => item.data.isRasterGroup === true;

export function createRasterGroup(raster: paper.Raster) {
  const erased = new paper.Group({ blendMode: 'destination-out', locked: true, data: { notExplore: true } });
  return new paper.Group({ children: [new paper.Group([raster]), erased], data: { isRasterGroup: true } });
}

export const getRaster = (group: paper.Item) => group.firstChild.lastChild as paper.Raster;

const getMask = (group: paper.Item) =>
  group.firstChild.children.find((child) => child.clipMask) as paper.Path | undefined;

export const isErasedOrClipped = (group: paper.Item) => group.lastChild.hasChildren() || getMask(group) !== undefined;

/** Around all of the pixels, whatever is clipped. */
export function rasterOutline(raster: paper.Raster) {
  const outline = new paper.Path.Rectangle(raster.internalBounds);
  outline.transform(raster.matrix);
  return outline;
}

export const visibleOutline = (group: paper.Item) => getMask(group)?.clone() ?? rasterOutline(getRaster(group));

export function clipRasterGroup(group: paper.Item, mask: paper.Path | undefined) {
  getMask(group)?.remove();
  if (mask) group.firstChild.insertChild(0, mask).clipMask = true;
}

/** Gives the function that takes the area out of the bitmap, if it reaches it. */
export function handleErase(group: paper.Item, eraseShape: paper.PathItem) {
  // A little more than the image, or a hairline of it would stay at the edge.
  const erased = eraseShape.intersect(visibleOutline(group).offset(1, { insert: false }), { insert: false });
  if (erased.isEmpty()) return undefined;
  erased.fillColor = new paper.Color('black');
  return () => {
    group.lastChild.addChild(erased);
    (group as paper.Group).isolated = true;
  };
}
