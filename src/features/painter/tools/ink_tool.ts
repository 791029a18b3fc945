import { report_click } from '#app/reports/analytics.ts';
import { eraseItems } from '../document/erase_items.ts';
import type { FloatLayer } from '../document/float_layer.ts';
import { project } from '../document/paint_project.ts';
import { paper } from '../geometry/paper_scope.ts';
import { snapToPixelCell } from '../geometry/pixel_cells.ts';
import { dispatch, getState } from '../store/painter_store.ts';
import { setTavlonHistoryColor } from '../store/palette_slice.ts';
import { showTip } from '../store/toasts.ts';
import { GRID_ORIGIN, type Ink, PixelInk, RoundInk } from './ink.ts';
import type { Gesture, Press, Tool } from './tool.ts';

/** A finer grid, in screen pixels, would be a grey veil. */
const MIN_GRID_CELL = 6;

/** The brush and the eraser. With the right button the brush erases too. */
export class InkTool implements Tool {
  private readonly name: 'draw' | 'erase';
  private isErasing: boolean;

  constructor(name: 'draw' | 'erase') {
    this.name = name;
    this.isErasing = name === 'erase';
  }

  private get tip() {
    return getState().paper.tips[this.name];
  }

  turnOn() {
    if (this.name === 'draw') showTip('eraserSkill');
  }

  press({ point, isRightButton }: Press): Gesture {
    if (isRightButton && this.name === 'draw') report_click('画板-像素画笔快捷橡皮擦切换');
    this.isErasing ||= isRightButton;
    const { isErasing } = this;
    const color = getState().palette.currentFillColor;
    const ink = this.createInk(point);
    let painted = 0;
    const paint = () =>
      project.drawInk((context) => {
        context.globalCompositeOperation = isErasing ? 'destination-out' : 'source-over';
        context.fillStyle = context.strokeStyle = color;
        painted = ink.paint(context, painted);
      });
    const redrawInk = () => {
      painted = 0;
      paint();
    };
    project.redrawInk = redrawInk;
    paint();
    let path: paper.PathItem | undefined;
    return {
      move: (next) => {
        ink.add(next);
        paint();
      },
      finish: () => {
        project.redrawInk = redrawInk;
        path ??= ink.toPath();
        return this.finish(path, isErasing ? undefined : color);
      },
    };
  }

  /** The ink stays on the canvas until the drawing itself shows the stroke. The eraser's has no colour. */
  private *finish(path: paper.PathItem, color: string | undefined) {
    try {
      if (color === undefined) yield* erase(path);
      else this.addStroke(path, color);
    } finally {
      project.redrawInk = undefined;
      this.isErasing = this.name === 'erase';
      project.announce('MAIN_LAYER_UPDATE');
    }
  }

  private createInk(start: paper.Point): Ink {
    const { shape, width } = this.tip;
    if (shape === 'circle') return new RoundInk(start, width, 1 / project.view.zoom);
    // The eraser's squares are a little larger than the brush's, or it would leave their overlap behind.
    return new PixelInk(start, width, this.isErasing ? 0.01 : 0.005);
  }

  private addStroke(path: paper.PathItem, color: string) {
    path.set({ fillColor: color, data: { creator: 'DrawTool', brushShape: this.tip.shape } });
    project.mainLayer.append(path);
    dispatch(setTavlonHistoryColor(color));
  }

  hover() {
    const { shape, width } = this.tip;
    // The tip is the cursor, unless it is too small to find or jumps from square to square.
    return shape === 'circle' && width * project.view.zoom >= 8 ? 'none' : 'crosshair';
  }

  drawFloatLayer(layer: FloatLayer, pointer: paper.Point | undefined) {
    const { shape, width } = this.tip;
    if (shape === 'rect') drawPixelGrid(layer, width);
    if (!pointer) return;
    const color = getState().palette.currentFillColor;
    if (shape === 'circle') {
      const radius = width / 2 / layer.pixel;
      if (this.isErasing) layer.disc(pointer, radius, { fill: '#fffa', stroke: 'rgb(108, 92, 219)' });
      // The faint edge keeps it visible on its own colour.
      else layer.disc(pointer, radius, { fill: color, stroke: '#8886' });
      return;
    }
    const { x, y } = snapToPixelCell(pointer, GRID_ORIGIN, width);
    const square = new paper.Path.Rectangle({ point: [x * width, y * width], size: [width, width] }).pathData;
    layer.draw(square, this.isErasing ? { fill: 'rgba(254, 71, 46, 0.2)', stroke: '#FF472E' } : { fill: color });
    if (!this.isErasing) layer.draw(square, { fill: '#fff6' });
  }
}

function* erase(area: paper.PathItem) {
  const layer = project.mainLayer;
  let hasRefused = false;
  for (const outcome of eraseItems(layer.items, area)) {
    hasRefused ||= outcome === 'refused';
    yield;
  }
  layer.update();
  if (hasRefused) showTip('PointTextGroupAndCustomGroup');
}

function drawPixelGrid(layer: FloatLayer, size: number) {
  if (size / layer.pixel < MIN_GRID_CELL) return;
  const { left, top, right, bottom } = project.view.bounds;
  let lines = '';
  for (let x = Math.ceil(left / size) * size; x < right; x += size) lines += `M${x} ${top}V${bottom}`;
  for (let y = Math.ceil(top / size) * size; y < bottom; y += size) lines += `M${left} ${y}H${right}`;
  layer.draw(lines, { stroke: 'rgba(23, 124, 238, 0.3)', width: 0.4 });
}
