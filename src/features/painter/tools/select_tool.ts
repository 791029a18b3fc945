import { report_click } from '#app/reports/analytics.ts';
import type { FloatLayer } from '../document/float_layer.ts';
import { project } from '../document/paint_project.ts';
import { type Drag, frameAround, type Selection } from '../document/selection.ts';
import { paper } from '../geometry/paper_scope.ts';
import { asPath, isVectorItem, itemsTouch } from '../geometry/path_operations.ts';
import { dispatch, getState } from '../store/painter_store.ts';
import { selectPaperBackground } from '../store/paper_slice.ts';
import { moveCursor } from './cursors.ts';
import {
  BUTTON_RADIUS,
  buttonHandles,
  cursorOf,
  drawRoundRectHandle,
  type Handle,
  handleAt,
  ROTATE_DISTANCE,
  roundRectHandle,
  scaleHandles,
} from './frame_handles.ts';
import { deleteItems, getSelection, selectItems } from './selection_commands.ts';
import type { Gesture, Press, Tool } from './tool.ts';

const CLOSE_HANDLE_COLOR = '#ff4848';
const ROTATE_GLYPH = 'M-5.5-1A5.6 5.6 0 0 1 4.5-3.3M5-6.5V-3H1.5M5.5 1A5.6 5.6 0 0 1-4.5 3.3M-5 6.5V3H-1.5';
const CLOSE_GLYPH = 'M-4-4L4 4M4-4L-4 4';
/** A press within this share of the frame moves the selection, also between its items. */
const INNER_SHARE = 0.9;

/** Picks items, and moves, turns and scales them. */
export class SelectTool implements Tool {
  private mode?: Handle['kind'] | 'move';
  private enclosure?: paper.Path;
  private hovered?: { item: paper.Item; outline: Path2D };

  turnOff() {
    selectItems([]);
  }

  private handles({ frame, roundRectRatio }: Selection) {
    const pixel = 1 / project.view.zoom;
    const corner = roundRectRatio === undefined ? [] : [roundRectHandle(frame, roundRectRatio, pixel)];
    return [...scaleHandles(frame), ...buttonHandles(frame, pixel), ...corner];
  }

  /** What a press would take hold of. Inside a group that has been entered, its members are picked one by one. */
  private targetAt(point: paper.Point, reach: number) {
    const selection = getSelection();
    const handle = selection && handleAt(this.handles(selection), selection.frame, point, reach, 1 / project.view.zoom);
    if (handle) return { handle };
    const item = project.itemAt(point, selection?.parent) ?? project.itemAt(point);
    const isSelected = item ? selection?.items.includes(item) : selection?.frame.contains(point, INNER_SHARE);
    return isSelected ? { isSelected } : { item };
  }

  press(press: Press): Gesture | undefined {
    const { handle, item, isSelected } = this.targetAt(press.point, press.reach);
    const selection = getSelection();
    this.hovered = undefined;
    if (handle && selection) return press.isRightButton ? undefined : this.dragHandle(selection, handle, press.point);
    if (item) {
      const isAdding = press.shiftKey && selection?.parent === project.mainLayer.root;
      selectItems(isAdding ? [...selection.items, item] : [item]);
    } else if (!isSelected) selectItems([]);
    if (press.isRightButton) return undefined;
    return item || isSelected ? this.dragSelection(press) : this.enclose(press);
  }

  private dragHandle(selection: Selection, { kind, place }: Handle, from: paper.Point): Gesture {
    if (kind === 'close') return { end: deleteItems };
    if (kind === 'scale') return this.follow(kind, selection.startScaling(place, from));
    if (kind === 'rotate') return this.follow(kind, selection.startRotating(from));
    report_click('画板-图形圆矩调节');
    report_click('画板-圆矩调节');
    return this.follow(kind, (point) => selection.handleRoundRect(point));
  }

  private follow(mode: Handle['kind'] | 'move', drag: Drag): Gesture {
    return {
      move: (point) => {
        this.mode = mode;
        drag(point);
      },
      end: () => {
        if (this.mode) project.updateMainLayer();
        this.mode = undefined;
      },
    };
  }

  /** With Alt a copy is moved. */
  private dragSelection({ point: from, reach, altKey }: Press): Gesture {
    project.setMouseCursor(moveCursor);
    let moving: Gesture | undefined;
    const start = () => {
      if (altKey) selectItems(getSelection()?.items.map((item) => item.clone({ insert: true })) ?? []);
      const drag = getSelection()?.startMoving(from);
      return drag && this.follow('move', drag);
    };
    return {
      move: (point) => {
        // A click with an unsteady hand changes nothing.
        if (point.getDistance(from) > reach / 3) moving ??= start();
        moving?.move?.(point);
      },
      end: () => {
        if (moving) moving.end?.();
        // A click inside a ring, or between several items, means the background.
        else if (isOnBackground(from) && !project.itemAt(from)) dispatch(selectPaperBackground());
      },
    };
  }

  private enclose({ point: from, reach }: Press): Gesture {
    return {
      move: (point) => {
        if (this.enclosure || point.getDistance(from) > reach / 3)
          this.enclosure = new paper.Path.Rectangle(from, point);
      },
      end: () => {
        const band = this.enclosure;
        this.enclosure = undefined;
        const isCaught = (item: paper.Item, area: paper.Path) =>
          isVectorItem(item) ? itemsTouch(item, area) : item.bounds.intersects(area.bounds);
        if (band) selectItems(project.mainLayer.items.filter((item) => isCaught(item, band)));
        else if (isOnBackground(from)) dispatch(selectPaperBackground());
      },
    };
  }

  hover(point: paper.Point | undefined, reach: number) {
    const { handle, item, isSelected } = (point && this.targetAt(point, reach)) || {};
    if (item !== this.hovered?.item) {
      const outline = item && (isVectorItem(item) ? asPath(item) : frameAround([item]).toPath());
      this.hovered = item && { item, outline: new Path2D(outline?.pathData) };
    }
    const frame = getSelection()?.frame;
    return handle && frame ? cursorOf(handle, frame) : isSelected ? moveCursor : 'default';
  }

  drawFloatLayer(layer: FloatLayer, pointer: paper.Point | undefined) {
    const { selectedItems, isBackgroundSelected } = getState().paper;
    const stage = new paper.Path.Rectangle(project.recommendedViewZone).pathData;
    if (isBackgroundSelected) layer.draw(stage, { stroke: layer.color, width: 2 });
    else if (pointer && !this.hovered && isOnBackground(pointer))
      layer.draw(stage, { stroke: '#87ceeb80', width: 1.5 });
    const { item, outline } = this.hovered ?? {};
    if (outline && item?.isInserted() && !selectedItems?.items.includes(item)) layer.outline(outline);
    if (this.enclosure) layer.draw(this.enclosure.pathData, { stroke: 'grey', dash: 3 });
    if (selectedItems) this.drawSelection(layer, selectedItems, pointer);
  }

  private drawSelection(layer: FloatLayer, selection: Selection, pointer: paper.Point | undefined) {
    const { frame } = selection;
    const { mode } = this;
    const line = { stroke: layer.color, width: 2 };
    const above = (pixels: number) => frame.pointAt({ x: 0, y: -1 }, { x: 0, y: -pixels * layer.pixel });
    const [from, to] = [above(0), above(ROTATE_DISTANCE)];
    const stem = mode ? '' : `M${from.x} ${from.y}L${to.x} ${to.y}`;
    layer.outline(frame.toPath().pathData + stem, 2);
    for (const handle of mode === 'move' ? [] : this.handles(selection)) {
      const { kind, point } = handle;
      if (kind === 'scale') layer.disc(point, 4, { ...line, fill: 'white' });
      else if (mode && mode !== 'roundRect') continue;
      else if (kind === 'roundRect') drawRoundRectHandle(layer, handle, frame);
      else if (kind === 'rotate') {
        layer.disc(point, BUTTON_RADIUS, { fill: 'white', stroke: layer.color });
        layer.mark(ROTATE_GLYPH, point, frame.angle, { ...line, width: 1.6 });
      } else {
        layer.disc(point, BUTTON_RADIUS, { fill: CLOSE_HANDLE_COLOR });
        // Turned with the frame, it would read as a plus.
        layer.mark(CLOSE_GLYPH, point, 0, { ...line, stroke: 'white' });
      }
    }
    if (mode === 'rotate') layer.label(angleText(frame.angle), above(2 * ROTATE_DISTANCE), 'center');
    if (mode === 'scale' && pointer) {
      const { width, height } = frame.size.divide(project.stageRatio).subtract(0.001).ceil();
      layer.label(`W:${width} H:${height}`, pointer.add(20 * layer.pixel), 'left');
    }
  }
}

const isOnBackground = (point: paper.Point) => project.type === 'SCENE' && project.recommendedViewZone.contains(point);

/** From -179° to 180°. */
const angleText = (angle: number) => `${180 - ((((180 - Math.round(angle)) % 360) + 360) % 360)}°`;
