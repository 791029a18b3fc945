/** Shows where a dragged stack would land: a script opens for it, a value's place gets a ring of warm light. */
import { is_boolean, outline_path, stack_height } from '../drawing/block_layout.ts';
import { capsule_path, hex_path } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import type { BlockSvg } from '../drawing/view.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import type { LandingPlace } from './landing_places.ts';

const OPENING_TIME = 120;

export class LandingPreview {
  private readonly workspace: WorkspaceSvg;
  private readonly dragged: BlockSvg;
  private shown: LandingPlace | undefined;
  private marker: SVGElement | undefined;

  constructor(workspace: WorkspaceSvg, dragged: BlockSvg) {
    this.workspace = workspace;
    this.dragged = dragged;
  }

  get place(): Readonly<LandingPlace> | undefined {
    return this.shown;
  }

  /** Without a place everything closes again. */
  show(place: LandingPlace | undefined) {
    if (place === this.shown) return;
    const { canvas } = this.workspace;
    this.marker?.remove();
    this.marker = undefined;
    if (this.shown) this.open_gap(this.shown, false);
    this.shown = place;
    if (place && place.width > 0) {
      this.marker = draw_ring(place);
      canvas.svg_group.append(this.marker);
    } else if (place) {
      this.marker = this.draw_stack(place);
      canvas.svg_group.prepend(this.marker);
      this.open_gap(place, true);
    }
    canvas.move_softly(OPENING_TIME);
    this.workspace.request_draw();
  }

  /** What hangs below the place moves down, or into the mouth that closes round it. */
  private open_gap({ connection, mouth, width }: LandingPlace, on: boolean) {
    if (width > 0 || !connection.is_superior()) return;
    const { layout } = this.dragged;
    const socket = layout.sockets.find((placed) => placed.connection === mouth);
    const gap = socket
      ? { indent: socket.x, above: socket.y, below: layout.height - socket.y - socket.height }
      : { indent: 0, above: stack_height(this.dragged), below: 0 };
    (connection.source_block as BlockSvg).set_landing_gap(on ? { connection, ...gap } : undefined);
  }

  private draw_stack({ connection, plug, mouth, x, y }: LandingPlace) {
    const marker = svg_element('g', { class: 'blocklyLanding', transform: `translate(${x} ${y})` });
    const enclosed = mouth ? connection.targetBlock() : plug.input ? connection.source_block : null;
    if (enclosed) this.draw_body(this.dragged, [0, 0], marker, stack_height(enclosed as BlockSvg));
    else this.draw_bodies(this.dragged, 0, 0, marker);
    return marker;
  }

  /** The bodies of the stack without their texts. */
  private draw_bodies(first: BlockSvg, x: number, top: number, marker: SVGElement) {
    const lowest = top + (2 * this.workspace.get_metrics().viewHeight) / this.workspace.get_scale();
    let y = top;
    for (let block: BlockSvg | null = first; block && y < lowest; block = block.get_next_block()) {
      this.draw_body(block, [x, y], marker);
      for (const { connection, ...socket } of block.layout.sockets) {
        const inside = connection.targetBlock() as BlockSvg | null;
        if (inside && socket.width === 0) this.draw_bodies(inside, x + socket.x, y + socket.y, marker);
      }
      y += block.layout.height;
    }
  }

  /** `enclosed` is the height of what the first mouth closes round. */
  private draw_body(block: BlockSvg, place: [number, number], marker: SVGElement, enclosed?: number) {
    const { layout } = block;
    const first_mouth = layout.arms.find((arm) => arm.mouth);
    const arms = layout.arms.map((arm) => (enclosed && arm === first_mouth ? { ...arm, mouth: enclosed } : arm));
    const d = outline_path(block, { ...layout, arms }, this.workspace.options.notch);
    const { fill } = block.get_colours();
    svg_element(
      'path',
      { class: 'blocklyLandingOutline', d, fill, transform: `translate(${place.join(' ')})` },
      marker,
    );
  }
}

/** Warm light round the place that a value will take. */
function draw_ring({ connection, x, y, width, height }: LandingPlace) {
  const d = is_boolean(connection) ? hex_path(width, height) : capsule_path(width, height);
  return svg_element('path', { class: 'blocklyLanding blocklyLandingRing', d, transform: `translate(${x} ${y})` });
}
