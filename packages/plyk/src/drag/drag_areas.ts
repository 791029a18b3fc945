import { events } from '../change/event_service.ts';
import { type BaseEvent, DragAreaChangeEvent, EndDragEvent, StartDragEvent } from '../change/events.ts';
import { DragArea } from '../interfaces.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';

type Box = { left: number; top: number; right: number; bottom: number };

const holds = (box: Box, x: number, y: number) => x >= box.left && x < box.right && y >= box.top && y < box.bottom;

/** Of two areas that change at once the larger comes first: what is shown over the toolbox needs its image. */
const IN_ORDER = [DragArea.INJECTION_DIV, DragArea.WORKSPACE, DragArea.DELETE_AREA];

/** A listener that fails must not leave a drag hanging in the air. */
function report(event: BaseEvent) {
  try {
    events.fire(event);
  } catch (error) {
    reportError(error);
  }
}

/** What a drop means for the dragged element. */
type DropOutcome = 'stay' | 'delete' | 'return';

/** Tells the editor of a drag, and over which of its parts the element is. */
export class DragAreas {
  private readonly workspace: WorkspaceSvg;
  private readonly element_id: string;
  private readonly inside = new Map<DragArea, boolean>();

  constructor(workspace: WorkspaceSvg, element_id: string, x: number, y: number) {
    this.workspace = workspace;
    this.element_id = element_id;
    for (const area of IN_ORDER) this.inside.set(area, this.is_over(area, x, y));
  }

  start(from_flyout: boolean) {
    report(new StartDragEvent(this.workspace.id, this.element_id, from_flyout));
  }

  /** Tells of the drop. Outside the editor an element can't stay, and listeners may send it back. */
  end(is_deletable: boolean, is_cancelled = false): DropOutcome {
    const is_outside = !this.is_in(DragArea.INJECTION_DIV);
    const deletes = this.is_in(DragArea.DELETE_AREA);
    let outcome: DropOutcome = is_outside || (deletes && !is_deletable) ? 'return' : deletes ? 'delete' : 'stay';
    const cancel_move = () => {
      outcome = 'return';
    };
    report(new EndDragEvent(this.workspace.id, this.element_id, { is_outside, is_cancelled }, cancel_move));
    return outcome;
  }

  is_in(area: DragArea) {
    return this.inside.get(area) === true;
  }

  update(x: number, y: number) {
    for (const [area, was_in] of this.inside) {
      const is_in = this.is_over(area, x, y);
      if (is_in !== was_in) {
        this.inside.set(area, is_in);
        report(new DragAreaChangeEvent(this.workspace.id, this.element_id, area, is_in));
      }
    }
  }

  private is_over(area: DragArea, x: number, y: number): boolean {
    const { injection_div, svg_root } = this.workspace;
    switch (area) {
      case DragArea.INJECTION_DIV:
        return holds(injection_div.getBoundingClientRect(), x, y);
      case DragArea.DELETE_AREA:
        return this.get_delete_boxes().some((box) => holds(box, x, y));
      case DragArea.WORKSPACE:
        return holds(svg_root.getBoundingClientRect(), x, y) && !this.is_over(DragArea.DELETE_AREA, x, y);
    }
  }

  /** The toolbox with its margin, and the open flyout without: a block may be meant for a place right beside it. */
  private get_delete_boxes(): Box[] {
    const { toolbox, options } = this.workspace;
    if (!toolbox) return [];
    const { element, flyout } = toolbox;
    const [top, right, bottom, left] = options.delete_area_margin;
    const box = element.getBoundingClientRect();
    const around = { left: box.left - left, top: box.top - top, right: box.right + right, bottom: box.bottom + bottom };
    return flyout.is_visible() ? [around, flyout.svg_root.getBoundingClientRect()] : [around];
  }
}
