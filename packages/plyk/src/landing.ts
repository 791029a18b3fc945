/** Finds the place a dragged stack would take, and shows it. */
import { outline_path, stack_height } from './block_layout.ts';
import type { Connection } from './connection.ts';
import { capsule_path, hex_path, SIZE } from './shapes.ts';
import { svg_element } from './svg.ts';
import type { BlockSvg } from './view.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

/** A place shows itself within NEAR and lasts until FAR, so that it does not flicker. In px of the screen. */
const NEAR = 32;
const FAR = 48;
/** A reporter under the pointer is meant, even if its left end is far from the slot. */
const UNDER_POINTER = 8;
const OPENING_TIME = 120;

export type LandingPlace = {
  /** What the dragged stack would be joined to. */
  connection: Connection;
  /** The plug of the dragged stack. */
  plug: Connection;
  x: number;
  y: number;
  width: number;
  height: number;
};

export type DraggedStack = { x: number; y: number; pointer: [number, number] };

/** The places as they lie while nothing has made room: the same point always finds the same place. */
export class LandingPlaces {
  private readonly workspace: WorkspaceSvg;
  private readonly dragged: BlockSvg;
  private readonly height: number;
  private readonly places: LandingPlace[] = [];
  private current: LandingPlace | undefined;
  private marker: SVGElement | undefined;

  constructor(workspace: WorkspaceSvg, dragged: BlockSvg) {
    this.workspace = workspace;
    this.dragged = dragged;
    this.height = stack_height(dragged);
    const plug = dragged.output_connection ?? dragged.previous_connection;
    const last = dragged.output_connection ? null : dragged.get_last_connection();
    for (const { root, x, y } of workspace.canvas.get_stacks()) {
      if (root === dragged) continue;
      if (last && root.previous_connection && last.fits(root.previous_connection)) {
        this.places.push({
          connection: root.previous_connection,
          plug: last,
          x,
          y: y - this.height,
          width: 0,
          height: 0,
        });
      }
      if (plug) this.collect(root, x, y, plug);
    }
  }

  private collect(first: BlockSvg, x: number, top: number, plug: Connection) {
    let y = top;
    for (let block: BlockSvg | null = first; block; block = block.get_next_block() as BlockSvg | null) {
      const { sockets, height } = block.layout;
      for (const { connection, ...place } of sockets) {
        const at = { ...place, x: x + place.x, y: y + place.y };
        if (connection.fits(plug)) this.places.push({ connection, plug, ...at });
        const child = connection.targetBlock() as BlockSvg | null;
        if (child && !child.is_shadow()) this.collect(child, at.x, at.y, plug);
      }
      y += height;
      const below = block.next_connection;
      if (below?.fits(plug)) this.places.push({ connection: below, plug, x, y, width: 0, height: 0 });
    }
  }

  get found(): Readonly<LandingPlace> | undefined {
    return this.current;
  }

  /** Looks for the nearest place and shows it. */
  update(stack: DraggedStack) {
    const scale = this.workspace.get_scale();
    const distance = (place: LandingPlace) => this.get_distance(place, stack) * scale;
    let nearest = this.current && distance(this.current) <= FAR ? this.current : undefined;
    let least = nearest ? distance(nearest) : NEAR;
    // Most places of a large project are nowhere near.
    const reach = FAR / scale + (this.dragged.output_connection ? this.height : 0);
    for (const place of this.places) {
      if (Math.abs(stack.y - place.y) > reach + place.height) continue;
      const away = distance(place);
      if (away < least) {
        nearest = place;
        least = away;
      }
    }
    if (nearest !== this.current) this.show(nearest);
  }

  private get_distance({ x, y, width, height }: LandingPlace, stack: DraggedStack) {
    if (width === 0) {
      // Steps line up at the left by themselves, so a hand may be less exact sideways.
      return Math.hypot((stack.x - x) / 2, stack.y - y);
    }
    const [left, top] = stack.pointer;
    const away = Math.hypot(stack.x - x, stack.y + this.height / 2 - (y + height / 2));
    const inside = left >= x && left <= x + width && top >= y && top <= y + height;
    // Of places inside one another the smallest is meant.
    return inside ? Math.min(away, UNDER_POINTER + width / 1000) : away;
  }

  private show(place: LandingPlace | undefined) {
    const { canvas } = this.workspace;
    const owner = (found: LandingPlace | undefined) => found?.connection.source_block as BlockSvg | undefined;
    this.marker?.remove();
    this.marker = undefined;
    if (this.current?.width === 0) owner(this.current)?.set_landing_gap(undefined);
    this.current = place;
    if (place && place.width > 0) {
      this.marker = this.make_ring(place);
      canvas.svg_group.append(this.marker);
    } else if (place) {
      if (place.connection.is_superior()) {
        owner(place)?.set_landing_gap({ connection: place.connection, height: this.height });
      }
      this.marker = svg_element('g', { class: 'blocklyLanding', transform: `translate(${place.x} ${place.y})` });
      this.draw_outline(this.dragged, 0, 0, this.marker);
      canvas.svg_group.prepend(this.marker);
    }
    canvas.move_softly(OPENING_TIME);
    this.workspace.request_draw();
  }

  /** Warm light round the place that a value will take. */
  private make_ring({ connection, x, y, width, height }: LandingPlace) {
    const pointed = connection.check?.includes('Boolean') && connection.check.length === 1;
    const d = pointed ? hex_path(width, height) : capsule_path(width, height);
    return svg_element('path', { class: 'blocklyLanding blocklyLandingRing', d, transform: `translate(${x} ${y})` });
  }

  /** The bodies of the stack without their texts. */
  private draw_outline(first: BlockSvg, x: number, top: number, parent: SVGElement) {
    const lowest = top + (2 * this.workspace.get_metrics().viewHeight) / this.workspace.get_scale();
    let y = top;
    for (let block: BlockSvg | null = first; block && y < lowest; block = block.get_next_block() as BlockSvg | null) {
      const { layout } = block;
      const d = outline_path(block, layout, this.workspace.options.notch);
      const place = `translate(${x} ${y})`;
      svg_element(
        'path',
        { class: 'blocklyLandingOutline', d, fill: block.get_colours().fill, transform: place },
        parent,
      );
      for (const { connection, ...socket } of layout.sockets) {
        const inside = connection.targetBlock() as BlockSvg | null;
        if (inside && socket.width === 0) this.draw_outline(inside, x + socket.x, y + socket.y, parent);
      }
      y += layout.height;
    }
  }

  /** Closes the gap again. */
  dispose() {
    if (this.current) this.show(undefined);
  }
}

/** Moves what a dropped block has pushed out to where it can be seen. */
export function move_aside(displaced: BlockSvg, dropped: BlockSvg) {
  const root = dropped.get_root_block() as BlockSvg;
  const [left] = root.get_location();
  const [, top] = displaced.get_location();
  displaced.move_to(left + root.layout.reach + 2 * SIZE.text_pad, top);
}
