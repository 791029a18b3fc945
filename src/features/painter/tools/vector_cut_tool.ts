import { createContext } from '../document/bitmaps.ts';
import type { FloatLayer } from '../document/float_layer.ts';
import { createCustomGroup } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { type CutRegion, cutRegions } from '../geometry/cut_regions.ts';
import { asPath, isVectorItem, splitCompoundPath } from '../geometry/path_operations.ts';
import { cutCursor } from './cursors.ts';
import type { Finish, Press, Tool } from './tool.ts';

/** Cuts two overlapping items along each other's outlines: each click takes a region away. */
export class VectorCutTool implements Tool {
  private readonly finish: Finish;
  private originalItems: paper.Item[] = [];
  /** What is left of each original. */
  private targets: (paper.PathItem | undefined)[] = [];
  private uncut: paper.PathItem[] = [];
  private regions: CutRegion[] = [];

  constructor(finish: Finish) {
    this.finish = finish;
  }

  turnOn(items: paper.Item[]) {
    this.originalItems = items;
    this.uncut = items.filter(isVectorItem).map((item) => asPath(item).clone());
    this.show(this.uncut);
  }

  private show(targets: (paper.PathItem | undefined)[]) {
    this.targets = targets;
    this.regions = cutRegions(targets);
    project.focusOn(
      [...this.originalItems],
      targets.flatMap((target) => target ?? []),
      0.5,
    );
  }

  turnOff() {
    project.endFocus();
    this.originalItems.forEach((original, index) => {
      const target = this.targets[index];
      if (target === this.uncut[index]) return;
      const pieces = target ? splitCompoundPath(target) : [];
      (pieces.length > 1 ? createCustomGroup(pieces) : pieces[0])?.insertAbove(original);
      original.remove();
    });
    project.updateMainLayer();
  }

  private regionAt(point: paper.Point | undefined) {
    return point && this.regions.findLast(({ area }) => area.contains(point));
  }

  press({ point }: Press) {
    const region = this.regionAt(point);
    if (region) {
      this.show(region.rest);
      project.touchFocus();
    }
    if (!region || !this.regions.length) this.finish();
    return undefined;
  }

  hover(point: paper.Point | undefined) {
    return cutCursor(this.regionAt(point) !== undefined);
  }

  drawFloatLayer(layer: FloatLayer, pointer: paper.Point | undefined) {
    // Two items of one colour would not show where they can be cut.
    for (const { area } of this.regions) layer.outline(area.pathData);
    const region = this.regionAt(pointer);
    if (region) layer.draw(region.area.pathData, { fill: hatching(layer), stroke: layer.color, width: 2 });
  }
}

function hatching({ context, pixel }: FloatLayer) {
  const tile = createContext(8, 8);
  tile.fillStyle = '#fffc';
  tile.fillRect(0, 0, 4, 8);
  const pattern = context.createPattern(tile.canvas, 'repeat');
  pattern?.setTransform(new DOMMatrix().scale(pixel).rotate(45));
  return pattern ?? undefined;
}
