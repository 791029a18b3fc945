import { paper } from '../geometry/paper_scope.ts';
import { createContext } from './bitmaps.ts';
import { FloatLayer } from './float_layer.ts';
import { findSelfOrAncestor, textsIn } from './item_kinds.ts';
import { WorkLayer } from './work_layer.ts';

type PaintProjectType = 'SPRITE' | 'SCENE';

/** An image that is only there to draw by. */
type Underlay = { image: CanvasImageSource; area: paper.Rectangle };

type Size = { width: number; height: number };

/** Screen pixels left free beside and above a stage that fits the view. */
const FIT_MARGIN = { width: 96, height: 2 };
const STAGE_EDGE_OPACITY = 0.4;

/**
 * The drawing area: three canvases on top of each other, so that a moving pointer repaints only the topmost.
 * The stage's centre is the origin of the drawing's coordinates.
 * It dispatches "MAIN_LAYER_CHANGE" when another layer is shown, and "MAIN_LAYER_UPDATE" when the layer has changed.
 */
class PaintProject extends EventTarget {
  type: PaintProjectType = 'SPRITE';
  /** Drawing units per stage pixel. */
  stageRatio = 1;
  /** The stage. */
  recommendedViewZone = new paper.Rectangle(0, 0, 1, 1);
  /** Where the middle of a new costume's page lies: where the sprite stands. */
  costumeCenter = new paper.Point(0, 0);
  /** The view's zoom at which the stage fits: 100 %. */
  recommendZoom = 1;
  private themeColor = '#498df5';
  mainLayer: WorkLayer;
  readonly view: paper.View;
  /** Under the drawing: the stage as it is without the sprite, and the frame before. */
  backgroundImage?: Underlay;
  prevSnapshot?: Underlay;
  /** Draws the current tool's frames and handles. */
  drawFloatLayer: (layer: FloatLayer) => void = () => {};
  /** Draws the stroke in progress again, after the drawing has been repainted under it. */
  redrawInk?: () => void;

  private readonly bottomContext = createContext(1, 1);
  private readonly drawingContext = createContext(1, 1);
  private readonly floatContext = createContext(1, 1);
  private readonly focusLayer: paper.Layer;
  private hiddenItems: paper.Item[] = [];
  private renderRequest?: number;
  private isBottomStale = true;

  constructor() {
    super();
    paper.setup(this.drawingContext.canvas);
    this.view = paper.view;
    this.view.autoUpdate = false;
    this.mainLayer = new WorkLayer();
    this.focusLayer = paper.project.addLayer(new paper.Layer());
    // Until a font has arrived, texts are drawn and measured in another.
    document.fonts.addEventListener('loadingdone', () => {
      for (const text of textsIn(this.mainLayer.items)) text.set({ content: text.content });
      if (this.view.update(true)) this.redrawInk?.();
    });
  }

  /** Bottom to top. */
  get canvases() {
    return [this.bottomContext.canvas, this.drawingContext.canvas, this.floatContext.canvas];
  }

  /** Prepares for a new opening: the stage fits the view at a zoom of 1. */
  setStage(type: PaintProjectType, stage: Size) {
    paper.activate();
    this.type = type;
    this.stageRatio = this.fittingScale(stage);
    const size = new paper.Size(stage.width, stage.height).multiply(this.stageRatio);
    this.recommendedViewZone = new paper.Rectangle(-size.width / 2, -size.height / 2, size.width, size.height);
    this.backgroundImage = undefined;
    this.prevSnapshot = undefined;
    this.themeColor = getComputedStyle(this.floatContext.canvas).getPropertyValue('--accent-mark');
  }

  fittingScale({ width, height }: Size) {
    const room = this.view.viewSize.subtract([FIT_MARGIN.width, FIT_MARGIN.height]);
    return Math.max(Math.min(room.width / width, room.height / height), 0.01);
  }

  /** From stage pixels, counted from the stage's top left corner. */
  fromStage({ x, y }: { x: number; y: number }) {
    return this.recommendedViewZone.topLeft.add([x * this.stageRatio, y * this.stageRatio]);
  }

  toStage(point: paper.Point) {
    const { x, y } = point.subtract(this.recommendedViewZone.topLeft).divide(this.stageRatio);
    return { x: Number(x.toFixed(3)), y: Number(y.toFixed(3)) };
  }

  setViewSize({ width, height }: Size) {
    const { center, pixelRatio } = this.view;
    this.view.viewSize = new paper.Size(width, height);
    this.view.center = center;
    for (const { canvas } of [this.bottomContext, this.floatContext]) {
      Object.assign(canvas, { width: width * pixelRatio, height: height * pixelRatio });
    }
    // A resized canvas is blank: it must not stay so for a frame.
    this.isBottomStale = true;
    this.render();
  }

  setViewCenter(center: paper.Point) {
    this.view.center = center;
    this.repaint();
  }

  autoViewCenter() {
    this.setViewCenter(this.recommendedViewZone.center);
  }

  setMainLayer(layer: WorkLayer) {
    this.mainLayer.root.remove();
    this.mainLayer = layer;
    paper.project.insertLayer(0, layer.root);
    this.announce('MAIN_LAYER_CHANGE');
  }

  /** Every finished edit ends here. */
  updateMainLayer() {
    this.mainLayer.update();
    this.announce('MAIN_LAYER_UPDATE');
  }

  /** For an edit that is still going on, and makes no undo step of its own. */
  touchMainLayer() {
    this.mainLayer.touch();
    this.announce('MAIN_LAYER_UPDATE');
  }

  /** For a change of the copies in focus, which the drawing takes over when the focus ends. */
  touchFocus() {
    this.mainLayer.touch();
    this.announce('MAIN_LAYER_CHANGE');
  }

  announce(event: 'MAIN_LAYER_CHANGE' | 'MAIN_LAYER_UPDATE') {
    this.repaint();
    this.dispatchEvent(new Event(event));
  }

  /** Shows a tool's working copies above the drawing, in place of the originals. */
  focusOn(originals: paper.Item[], copies: paper.Item[], opacityOfRest: number) {
    this.endFocus();
    this.hiddenItems = originals;
    for (const item of originals) item.visible = false;
    this.mainLayer.root.opacity = opacityOfRest;
    this.focusLayer.addChildren(copies);
    this.requestRender();
  }

  endFocus() {
    for (const item of this.hiddenItems.splice(0)) item.visible = true;
    this.mainLayer.root.opacity = 1;
    this.focusLayer.removeChildren();
    this.requestRender();
  }

  /** The topmost path, shape, text or bitmap at a point. */
  leafAt(point: paper.Point): paper.Item | undefined {
    return this.mainLayer.root.hitTest(point, { fill: true, stroke: true, tolerance: 2 / this.view.zoom })?.item;
  }

  /** The child of `parent` that is topmost in the drawing at a point. */
  itemAt(point: paper.Point, parent: paper.Item = this.mainLayer.root) {
    return findSelfOrAncestor(this.leafAt(point), (item) => item.parent === parent);
  }

  setMouseCursor(cursor: string) {
    this.floatContext.canvas.style.cursor = cursor;
  }

  /** Paints straight on the drawing's canvas, in drawing units, until it is repainted. */
  drawInk(draw: (context: CanvasRenderingContext2D) => void) {
    this.inDrawingUnits(this.drawingContext, draw);
  }

  /** What the user sees, without frames and handles. */
  screenshot() {
    const { width, height } = this.bottomContext.canvas;
    const context = createContext(width, height, { willReadFrequently: true });
    context.fillStyle = getComputedStyle(this.bottomContext.canvas).backgroundColor;
    context.fillRect(0, 0, width, height);
    for (const { canvas } of [this.bottomContext, this.drawingContext]) context.drawImage(canvas, 0, 0);
    return context;
  }

  /** After a change of the view, or of what lies under the drawing. */
  repaint() {
    this.isBottomStale = true;
    this.requestRender();
  }

  requestRender() {
    this.renderRequest ??= requestAnimationFrame(() => this.render());
  }

  render() {
    if (this.renderRequest !== undefined) cancelAnimationFrame(this.renderRequest);
    this.renderRequest = undefined;
    if (this.isBottomStale) this.redraw(this.bottomContext, (context) => this.drawBottomLayer(context));
    // Under the ink nothing changes that it does not show already.
    if ((this.isBottomStale || !this.redrawInk) && this.view.update(this.isBottomStale)) {
      // Where nothing is drawn after it, Chromium's GPU canvas forgets to clear everything, but never to clear a part:
      // here the pixel behind the dialog's round corner.
      this.drawingContext.clearRect(0, 0, 1, 1);
      this.redrawInk?.();
    }
    this.isBottomStale = false;
    this.redraw(this.floatContext, (context) => {
      const layer = new FloatLayer(context, this.view.zoom, this.themeColor);
      // The stage's edge shows above whatever is drawn across it.
      context.globalAlpha = STAGE_EDGE_OPACITY;
      layer.draw(new paper.Path.Rectangle(this.recommendedViewZone).pathData, { stroke: layer.color });
      context.globalAlpha = 1;
      this.drawFloatLayer(layer);
    });
  }

  private drawBottomLayer(context: CanvasRenderingContext2D) {
    const zone = this.recommendedViewZone;
    context.fillStyle = this.type === 'SCENE' ? this.mainLayer.backgroundColor : 'white';
    context.fillRect(zone.x, zone.y, zone.width, zone.height);
    const drawUnderlay = ({ image, area }: Underlay) =>
      context.drawImage(image, area.x, area.y, area.width, area.height);
    if (this.backgroundImage) drawUnderlay(this.backgroundImage);
    context.globalAlpha = 0.5;
    if (this.prevSnapshot) drawUnderlay(this.prevSnapshot);
  }

  private redraw(context: CanvasRenderingContext2D, draw: (context: CanvasRenderingContext2D) => void) {
    context.clearRect(0, 0, context.canvas.width, context.canvas.height);
    this.inDrawingUnits(context, draw);
  }

  private inDrawingUnits(context: CanvasRenderingContext2D, draw: (context: CanvasRenderingContext2D) => void) {
    const { matrix, pixelRatio } = this.view;
    context.save();
    context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0);
    matrix.applyToContext(context);
    draw(context);
    context.restore();
  }
}

/** One for the life of the page: each opening loads its frames into it. */
export const project = new PaintProject();
