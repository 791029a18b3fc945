import { report_click } from '#app/reports/analytics.ts';
import { clamp } from '#app/utils/numbers.ts';
import type { FloatLayer } from '../document/float_layer.ts';
import { project } from '../document/paint_project.ts';
import { clipRasterGroup, getRaster, rasterOutline } from '../document/raster_group.ts';
import { frameAround } from '../document/selection.ts';
import { type FramePlace, HandleFrame } from '../geometry/handle_frame.ts';
import { paper } from '../geometry/paper_scope.ts';
import { moveCursor } from './cursors.ts';
import { cursorOf, drawRoundRectHandle, handleAt, roundRectHandle, scaleHandles } from './frame_handles.ts';
import type { Finish, Gesture, Press, Tool } from './tool.ts';

/** Drawing units. */
const MIN_SIDE = 10;

/** The kept part of a bitmap while it is being chosen. It never leaves the bitmap. */
class Crop {
  readonly subject: paper.Item;
  readonly whole: HandleFrame;
  frame: HandleFrame;
  roundRectRatio: number;
  hasChanged = false;

  constructor(subject: paper.Item) {
    this.subject = subject;
    this.frame = frameAround([subject]);
    this.whole = HandleFrame.around([rasterOutline(getRaster(subject))], this.frame.angle);
    this.roundRectRatio = subject.data.bitmapRoundRectRatio ?? 0;
  }

  moveTo(center: paper.Point) {
    const { whole, frame } = this;
    const room = paper.Size.max(whole.size.subtract(frame.size).divide(2), new paper.Size(0, 0));
    const { x, y } = whole.toLocal(center);
    const allowed = whole.matrix.transform([clamp(x, -room.width, room.width), clamp(y, -room.height, room.height)]);
    this.frame = frame.moved(allowed.subtract(frame.center));
  }

  scale(start: HandleFrame, handle: FramePlace, point: paper.Point) {
    const anchor = this.whole.toLocal(start.pointAt({ x: -handle.x, y: -handle.y }));
    const factors = start.factorsFor(handle, point);
    let factor = handle.x ? factors.x : factors.y;
    const axes = [
      { side: handle.x, from: anchor.x, length: start.size.width, limit: this.whole.size.width / 2 },
      { side: handle.y, from: anchor.y, length: start.size.height, limit: this.whole.size.height / 2 },
    ].filter(({ side }) => side !== 0);
    for (const { length } of axes) factor = Math.max(factor, MIN_SIDE / length);
    for (const { side, from, length, limit } of axes) factor = Math.min(factor, (limit - side * from) / length);
    this.frame = start.scaled(handle, { x: handle.x ? factor : 1, y: handle.y ? factor : 1 });
  }
}

/** Crops a bitmap to a rectangle, whose corners may be round. All of it is one undo step. */
export class ClipBitmapTool implements Tool {
  private readonly finish: Finish;
  private crop?: Crop;

  constructor(finish: Finish) {
    this.finish = finish;
  }

  turnOn([subject]: paper.Item[]) {
    if (!subject) return;
    this.crop = new Crop(subject);
    const unclipped = subject.clone();
    clipRasterGroup(unclipped, undefined);
    project.focusOn([subject], [unclipped], 1);
  }

  turnOff() {
    const { crop } = this;
    this.crop = undefined;
    project.endFocus();
    if (!crop?.hasChanged) return;
    clipRasterGroup(crop.subject, crop.frame.toPath(crop.roundRectRatio));
    crop.subject.data.bitmapRoundRectRatio = crop.roundRectRatio;
    project.updateMainLayer();
  }

  private handles({ frame, roundRectRatio }: Crop) {
    return [...scaleHandles(frame), roundRectHandle(frame, roundRectRatio, 1 / project.view.zoom)];
  }

  private handleAt(crop: Crop, point: paper.Point, reach: number) {
    return handleAt(this.handles(crop), crop.frame, point, reach * 1.75, 1 / project.view.zoom);
  }

  press({ point: from, reach }: Press): Gesture | undefined {
    const { crop } = this;
    const handle = crop && this.handleAt(crop, from, reach);
    if (!crop || (!handle && !crop.frame.contains(from))) return void this.finish();
    const start = crop.frame;
    const grip = (handle?.point ?? start.center).subtract(from);
    if (handle?.kind === 'roundRect') report_click('画板-位图圆矩调节');
    return {
      move: (pointer) => {
        const point = pointer.add(grip);
        crop.hasChanged = true;
        if (!handle) crop.moveTo(point);
        else if (handle.kind === 'scale') crop.scale(start, handle.place, point);
        else crop.roundRectRatio = start.roundRectRatioAt(point);
      },
      end: () => {
        if (crop.hasChanged) project.touchFocus();
      },
    };
  }

  hover(point: paper.Point | undefined, reach: number) {
    const { crop } = this;
    if (!crop || !point) return 'default';
    const handle = this.handleAt(crop, point, reach);
    return handle ? cursorOf(handle, crop.frame) : crop.frame.contains(point) ? moveCursor : 'default';
  }

  drawFloatLayer(layer: FloatLayer) {
    if (!this.crop) return;
    const { whole, frame, roundRectRatio } = this.crop;
    layer.draw(whole.toPath().pathData + frame.toPath(roundRectRatio).pathData, { fill: 'rgba(255, 255, 255, 0.5)' });
    layer.draw(frame.toPath().pathData, { stroke: layer.color, width: 1.5, dash: 5 });
    for (const handle of this.handles(this.crop)) {
      const { x, y } = handle.place;
      const bracketOrBar = x && y ? `M${-17 * x} 0H0V${-17 * y}` : x ? 'M0-6V6' : 'M-6 0H6';
      if (handle.kind === 'scale')
        layer.mark(bracketOrBar, handle.point, frame.angle, { stroke: layer.color, width: 4 });
      else drawRoundRectHandle(layer, handle, frame);
    }
  }
}
