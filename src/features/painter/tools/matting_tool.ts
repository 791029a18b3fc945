import { compressImageUrl, encodeCanvas, loadBitmap } from '../document/bitmaps.ts';
import type { FloatLayer } from '../document/float_layer.ts';
import { History } from '../document/history.ts';
import { project } from '../document/paint_project.ts';
import { getRaster, visibleOutline } from '../document/raster_group.ts';
import { clearRuns, floodFill, type PixelRun } from '../geometry/flood_fill.ts';
import { getState } from '../store/painter_store.ts';
import { wandCursor } from './cursors.ts';
import type { Finish, Press, Tool } from './tool.ts';

/** A bitmap's pixels while the wand works on them. Its history holds the cleared regions, not images. */
class Matting {
  readonly subject: paper.Item;
  readonly copy: paper.Item;
  readonly outline: paper.Path;
  private readonly regions = new History<PixelRun[][]>([]);
  private readonly original: ImageData;
  private readonly pixels: ImageData;

  constructor(subject: paper.Item) {
    this.subject = subject;
    this.copy = subject.clone();
    this.outline = visibleOutline(subject);
    this.pixels = getRaster(this.copy).getImageData();
    this.original = new ImageData(this.pixels.data.slice(), this.pixels.width);
  }

  clearAt(point: paper.Point, threshold: number) {
    const raster = getRaster(this.copy);
    const { x, y } = raster.matrix
      .inverseTransform(point)
      .add([raster.width / 2, raster.height / 2])
      .floor();
    const runs = floodFill(this.pixels, x, y, threshold);
    if (!runs.length) return;
    this.regions.update([...this.regions.present, runs]);
    this.show([runs]);
  }

  canUndo() {
    return this.regions.canUndo();
  }

  canRedo() {
    return this.regions.canRedo();
  }

  undo() {
    this.regions.undo();
    this.pixels.data.set(this.original.data);
    this.show(this.regions.present);
  }

  redo() {
    this.regions.redo();
    this.show(this.regions.present.slice(-1));
  }

  private show(regions: PixelRun[][]) {
    for (const runs of regions) clearRuns(this.pixels, runs);
    getRaster(this.copy).putImageData(this.pixels, [0, 0]);
  }
}

/** The magic wand: each click makes a region of like colour transparent. Leaving it is one undo step. */
export class MattingTool implements Tool {
  history?: Matting;
  private readonly finish: Finish;

  constructor(finish: Finish) {
    this.finish = finish;
  }

  turnOn([subject]: paper.Item[]) {
    if (!subject) return;
    this.history = new Matting(subject);
    project.focusOn([subject], [this.history.copy], 0.5);
  }

  turnOff() {
    const matting = this.history;
    this.history = undefined;
    project.endFocus();
    if (matting?.canUndo()) replacePixels(getRaster(matting.subject), getRaster(matting.copy).canvas);
  }

  press({ point }: Press) {
    if (!this.history?.outline.contains(point)) return void this.finish();
    this.history.clearAt(point, getState().paper.mattingThreshold);
    project.announce('MAIN_LAYER_CHANGE');
    return undefined;
  }

  hover(point: paper.Point | undefined) {
    return point && this.history?.outline.contains(point) ? wandCursor : 'default';
  }

  drawFloatLayer(layer: FloatLayer) {
    if (this.history) layer.outline(this.history.outline.pathData, 1.5);
  }
}

/** The new pixels show at once; the undo step waits until they have an object URL. */
function replacePixels(raster: paper.Raster, canvas: HTMLCanvasElement) {
  const layer = project.mainLayer;
  const encoded = encodeCanvas(canvas).then(loadBitmap);
  raster.image = canvas;
  const replacement: Promise<void> = Promise.all([encoded, layer.afterReplacement])
    .then(([image]) => {
      if (raster.canvas === canvas) raster.image = image;
      compressImageUrl(image.src);
    })
    // The raster keeps its canvas, which only makes the undo step larger.
    .catch(console.warn)
    .then(() => {
      if (layer.afterReplacement === replacement) layer.afterReplacement = undefined;
      layer.update();
    });
  layer.afterReplacement = replacement;
  project.touchMainLayer();
}
