import type { FloatLayer } from '../document/float_layer.ts';
import { strokeBoundsOf } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { getState } from '../store/painter_store.ts';
import type { Gesture, Press, Tool } from './tool.ts';

/** Places the point around which the sprite turns. */
export class SightTool implements Tool {
  /** A new sprite has none until the user places it. */
  private sightPoint?: paper.Point;
  hasChanged = false;

  setSightPoint(point: paper.Point | undefined, hasChanged = false) {
    this.sightPoint = point;
    this.hasChanged = hasChanged;
  }

  /** Unless it has been placed, it is the centre of what is drawn in all frames. */
  get center() {
    const drawn = () => strokeBoundsOf(getState().frame.list.flatMap(({ layer }) => layer.items));
    return this.sightPoint ?? (drawn() ?? project.recommendedViewZone).center;
  }

  press({ point }: Press): Gesture {
    const move = (to: paper.Point) => this.setSightPoint(to, true);
    move(point);
    return { move };
  }

  hover() {
    return 'none';
  }

  drawFloatLayer(layer: FloatLayer, pointer: paper.Point | undefined) {
    const { center } = this;
    const { left, top, right, bottom } = project.view.bounds;
    layer.outline(`M${left} ${center.y}H${right}M${center.x} ${top}V${bottom}`);
    drawRing(layer, center);
    if (pointer) drawRing(layer, pointer, 5);
  }
}

function drawRing(layer: FloatLayer, center: paper.Point, dash?: number) {
  layer.disc(center, 24, { stroke: 'white', width: 3 });
  layer.disc(center, 24, { stroke: layer.color, dash });
  layer.disc(center, 5, { fill: layer.color, stroke: 'white', width: 2 });
}
