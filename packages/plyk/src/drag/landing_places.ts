/** The places that a dragged stack could take, and which of them is meant. */
import { type PlacedSocket, stack_height } from '../drawing/block_layout.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { BlockVisibility } from '../interfaces.ts';
import type { Connection } from '../model/connection.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';

/** A place shows itself within NEAR and lasts until FAR, so that it does not flicker. In px of the screen, or at scale 1. */
const NEAR = 32;
const FAR = 48;
/** Another place for a step has to be nearer by this much: between two of them a hand may tremble. */
const STICKY = 6;
/** The pointer counts as over a slot this far round it, in workspace units. */
const SLOT_MARGIN = 3;
/** The left end of a value covers a slot's when they are this near. */
const COVERED = 16;
/** A value with slots of its own counts as so much farther away: a hand that comes near means one of its slots. */
const NESTING = 16;

export type LandingPlace = {
  /** What the dragged stack would be joined to. */
  connection: Connection;
  /** The plug of the dragged stack. */
  plug: Connection;
  /** An empty mouth of the dragged block that takes in what now hangs at this place. */
  mouth?: Connection;
  /** Where the dragged stack's corner would stand, or the slot for a value, in workspace units. Steps have no size. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** Set where a stack is meant, too, that would cover the first step of a script: the height of that step's corner. */
  covered_y?: number;
  /** The value that stands here has slots that the dragged one fits into. */
  has_inner_places?: boolean;
};

type DraggedStack = { x: number; y: number; pointer: [number, number] };

/** A block that has nothing below it and nothing in its first mouth can close round others. */
function find_empty_mouth(block: BlockSvg): PlacedSocket | undefined {
  const mouth = block.get_next_block() ? undefined : block.layout.sockets.find(({ width }) => width === 0);
  return mouth?.connection.targetBlock() ? undefined : mouth;
}

/** The places as they lie while nothing has made room: the same point always finds the same place. */
export class LandingPlaces {
  private readonly workspace: WorkspaceSvg;
  /** Of the dragged stack. */
  private readonly height: number;
  private readonly plug: Connection | null;
  private readonly mouth: PlacedSocket | undefined;
  private readonly places: LandingPlace[] = [];

  constructor(workspace: WorkspaceSvg, dragged: BlockSvg) {
    this.workspace = workspace;
    this.height = stack_height(dragged);
    this.plug = dragged.output_connection ?? dragged.previous_connection;
    this.mouth = find_empty_mouth(dragged);
    const last = dragged.output_connection ? null : dragged.get_last_connection();
    for (const { root, x, y } of workspace.canvas.get_stacks()) {
      if (root === dragged || root.get_visibility() === BlockVisibility.HIDDEN) continue;
      const is_above = this.add_above(root, last, { x, y: y - this.height, covered_y: y });
      if (this.mouth) this.add_above(root, this.mouth.connection, { x: x - this.mouth.x, y: y - this.mouth.y });
      if (this.plug) this.collect(root, x, y, this.plug, is_above ? undefined : y);
    }
  }

  private add_above(
    { previous_connection }: BlockSvg,
    plug: Connection | null,
    at: Pick<LandingPlace, 'x' | 'y' | 'covered_y'>,
  ): boolean {
    if (!previous_connection || !plug?.fits(previous_connection)) return false;
    this.places.push({ connection: previous_connection, plug, ...at, width: 0, height: 0 });
    return true;
  }

  private collect(first: BlockSvg, x: number, top: number, plug: Connection, covered_y?: number) {
    let y = top;
    for (let block: BlockSvg | null = first; block; block = block.get_next_block()) {
      const { sockets, height } = block.layout;
      for (const { connection, ...place } of sockets) {
        const at = { ...place, x: x + place.x, y: y + place.y };
        const child = connection.targetBlock() as BlockSvg | null;
        // A parameter in the head of its function gives way to nothing.
        if (child?.make_drag_copy) continue;
        const count = this.places.length;
        if (child && !child.is_shadow()) this.collect(child, at.x, at.y, plug);
        this.add(connection, plug, { ...at, has_inner_places: this.places.length > count });
      }
      y += height;
      if (block.next_connection) {
        const covered = block === first && covered_y !== undefined && { covered_y };
        this.add(block.next_connection, plug, { x, y, width: 0, height: 0, ...covered });
      }
    }
  }

  private add(connection: Connection, plug: Connection, place: Omit<LandingPlace, 'connection' | 'plug' | 'mouth'>) {
    if (!connection.fits(plug)) return;
    const mouth = this.mouth?.connection;
    const takes_rest = connection.target_connection && mouth?.fits(connection.target_connection);
    this.places.push({ connection, plug, ...(takes_rest && { mouth }), ...place });
  }

  /** The place that a stack at a point is meant for; `current` is the one it was meant for until now. */
  find(stack: DraggedStack, current: LandingPlace | undefined): LandingPlace | undefined {
    // Small blocks are hit no more exactly than large ones.
    const scale = Math.min(1, this.workspace.get_scale());
    const distance = (place: LandingPlace) => this.get_distance(place, stack) * scale;
    let nearest = current && distance(current) <= FAR ? current : undefined;
    // Slots lie inside one another and the pointer always enters the outer one first, so they must not stick.
    let least = nearest ? distance(nearest) - (nearest.width === 0 ? STICKY : 0) : NEAR;
    for (const place of this.places) {
      const away = distance(place);
      if (away < least) {
        nearest = place;
        least = away;
      }
    }
    return nearest;
  }

  private get_distance({ x, y, width, height, covered_y = y, has_inner_places }: LandingPlace, stack: DraggedStack) {
    if (width === 0) {
      // Steps line up at the left by themselves, so a hand may be less exact sideways.
      return Math.hypot((stack.x - x) / 2, Math.min(Math.abs(stack.y - y), Math.abs(stack.y - covered_y)));
    }
    const [left, top] = stack.pointer;
    const is_under_pointer =
      Math.abs(left - (x + width / 2)) <= width / 2 + SLOT_MARGIN &&
      Math.abs(top - (y + height / 2)) <= height / 2 + SLOT_MARGIN;
    const from_end = Math.hypot(stack.x - x, stack.y + this.height / 2 - (y + height / 2));
    // A value that is held further right is laid by its left end: the slot that this covers comes before the one under
    // the pointer. Of several the smallest is the innermost.
    const away = from_end <= COVERED ? -1 - 1 / width : is_under_pointer ? -1 / width : from_end;
    return away + (has_inner_places ? NESTING : 0);
  }
}
