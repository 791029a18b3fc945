/** What panels, menus and shortcuts do with the selection. Each finished command is one undo step. */
import { createCustomGroup, isCustomGroup, leafItems, removeItem, textsIn, ungroup } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { type FlipDirection, frameAround, type LevelDirection, Selection } from '../document/selection.ts';
import { DEFAULT_BACKGROUND_COLOR } from '../document/work_layer.ts';
import { fontStack, type PainterFont } from '../fonts/painter_fonts.ts';
import { paper } from '../geometry/paper_scope.ts';
import { asPath, groupOverlappingItems, isVectorItem } from '../geometry/path_operations.ts';
import { dispatch, getState } from '../store/painter_store.ts';
import { setPaperCopiedItems, setPaperSelectedItems } from '../store/paper_slice.ts';

const PASTE_OFFSET = 10;

export const getSelection = () => getState().paper.selectedItems;

const selectedLeaves = () => leafItems(getSelection()?.items ?? []);

export function selectItems(items: paper.Item[]) {
  dispatch(setPaperSelectedItems(items.length ? new Selection(items) : undefined));
}

export const selectAllItems = () => selectItems(project.mainLayer.items);

/** When `change` gives items, they are selected afterwards. */
function edit(change: (selection: Selection) => paper.Item[] | undefined) {
  const selection = getSelection();
  if (!selection) return;
  const items = change(selection);
  if (items) selectItems(items);
  project.updateMainLayer();
}

export function addItems(items: paper.Item[]) {
  project.mainLayer.root.addChildren(items);
  selectItems(items);
  project.updateMainLayer();
}

export const deleteItems = () =>
  edit(({ items }) => {
    items.forEach(removeItem);
    return [];
  });

export function deleteAllItems() {
  selectItems([]);
  project.mainLayer.root.removeChildren();
  project.mainLayer.backgroundColor = DEFAULT_BACKGROUND_COLOR;
  project.updateMainLayer();
}

export function copySelectedItems() {
  const selection = getSelection();
  if (selection) dispatch(setPaperCopiedItems(selection.copyItems()));
}

/** Without a position, each paste lands a little further on. */
export function pasteCopiedItems(position?: paper.Point) {
  const { copiedItems } = getState().paper;
  if (!copiedItems.length) return;
  const offset = position?.subtract(frameAround(copiedItems).center) ?? new paper.Point(PASTE_OFFSET, PASTE_OFFSET);
  for (const item of copiedItems) item.translate(offset);
  addItems(copiedItems.map((item) => item.clone()));
}

export const flipSelectedItems = (direction: FlipDirection) => edit((selection) => void selection.flip(direction));

export const moveSelectedItemsLevel = (direction: LevelDirection) =>
  edit((selection) => void selection.moveLevel(direction));

/** Puts a new item where the topmost of the selected ones stands. */
function replaceSelected({ items, parent }: Selection, create: () => paper.Item) {
  const index = (items.at(-1)?.index ?? 0) + 1 - items.length;
  for (const item of items) item.remove();
  return [parent.insertChild(index, create())];
}

export const groupSelectedItems = () =>
  edit((selection) => replaceSelected(selection, () => createCustomGroup(selection.items)));

export const ungroupSelectedItems = () =>
  edit(({ subject }) => (subject && isCustomGroup(subject) ? ungroup(subject).slice(-1) : undefined));

/** Items that overlap become one, in the style of the lowest. */
export const uniteSelectedItems = () =>
  edit((selection) => {
    const unions = groupOverlappingItems(selection.items.filter(isVectorItem)).flatMap(([lowest, ...others]) => {
      if (!lowest || !others.length) return lowest ?? [];
      return asPath(lowest)
        .unite(others.map(asPath), { insert: false })
        .set({ data: { isUnitePath: true } });
    });
    return replaceSelected(selection, () => (unions.length === 1 && unions[0] ? unions[0] : createCustomGroup(unions)));
  });

export const setSelectedItemsFontFamily = (font: PainterFont) =>
  edit(({ items }) => {
    for (const text of textsIn(items)) text.fontFamily = fontStack(font);
    return items;
  });

/**
 * Sliders restyle many times in one drag, so this and its callers leave the undo step to `recordRestyling`.
 * Tells whether there was anything to restyle.
 */
function restyle(items: paper.Item[], style: object) {
  for (const item of items) item.set(style);
  if (items.length) project.touchMainLayer();
  return items.length > 0;
}

export const recordRestyling = () => project.updateMainLayer();

export function colorSelectedItems(color: string) {
  if (getState().paper.isBackgroundSelected) {
    project.mainLayer.backgroundColor = color;
    project.touchMainLayer();
    return true;
  }
  return restyle(
    selectedLeaves().filter((leaf) => !(leaf instanceof paper.Raster)),
    { fillColor: color },
  );
}

/** Without a colour the stroke is taken away. */
export function styleSelectedItemsStrokes(color: string | undefined, width: number) {
  const items = selectedLeaves().filter(isVectorItem);
  const hasChanged = restyle(items, { strokeColor: color ?? null, strokeWidth: width });
  for (const item of items) if (item instanceof paper.CompoundPath) remeasureParts(item);
  return hasChanged;
}

/** Each part of a ring has the ring's stroke, but remembers the bounds that it had with the old one. */
const remeasureParts = (item: paper.CompoundPath) =>
  item.addChildren(item.removeChildren().map((part) => part.clone()));

export const opacifySelectedItems = (opacity: number) => restyle(selectedLeaves(), { opacity });
