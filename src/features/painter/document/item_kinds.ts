import { paper } from '../geometry/paper_scope.ts';

export const isCustomGroup = (item: paper.Item) => item.data.isCustomGroup === true;

export const createCustomGroup = (children: paper.Item[]) =>
  new paper.Group({ children, data: { isCustomGroup: true } });

/** Takes an item out of the drawing, and with it a group that is left with nothing to hold together. */
export function removeItem(item: paper.Item) {
  const { parent } = item;
  item.remove();
  if (!parent || !isCustomGroup(parent)) return;
  const [only, ...others] = membersOf(parent);
  if (!only) removeItem(parent);
  else if (others.length === 0 && parent.children.length === 1) ungroup(parent);
}

/** A group's children without the mask that clips them. */
const membersOf = (group: paper.Item) => group.children.filter((child) => !child.clipMask);

/** Puts a group's members in its place. They look as they did: each takes the group's opacity and mask along. */
export function ungroup(group: paper.Item) {
  const mask = group.children.find((child) => child.clipMask);
  const members = membersOf(group);
  const items = members.map((member) => {
    member.opacity *= group.opacity;
    return mask && members.length > 1 ? createCustomGroup([mask.clone(), member]) : member;
  });
  replaceItem(group, items);
  return items;
}

export function replaceItem(item: paper.Item, replacements: paper.Item[]) {
  item.parent.insertChildren(item.index, replacements);
  item.remove();
}

export const isPointTextGroup = (item: paper.Item) => item.data.isPointTextGroup === true;

export const createPointTextGroup = (text: paper.PointText) =>
  new paper.Group({ children: [text], data: { isPointTextGroup: true } });

/** The paths, shapes, texts and bitmaps that the items are made of, without masks and erase shapes. */
export const leafItems = (items: paper.Item[]): paper.Item[] =>
  items.flatMap((item) => {
    if (item.data.notExplore) return [];
    return item instanceof paper.Group ? leafItems(membersOf(item)) : [item];
  });

export const textsIn = (items: paper.Item[]) => leafItems(items).filter((item) => item instanceof paper.PointText);

export const rastersIn = (items: paper.Item[]) => leafItems(items).filter((item) => item instanceof paper.Raster);

export function findSelfOrAncestor(item: paper.Item | undefined, test: (item: paper.Item) => boolean) {
  let found = item;
  while (found && !test(found)) found = found.parent ?? undefined;
  return found;
}

export const strokeBoundsOf = (items: paper.Item[]) =>
  items.length ? items.map((item) => item.strokeBounds).reduce((all, bounds) => all.unite(bounds)) : undefined;
