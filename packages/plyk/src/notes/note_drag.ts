import { open_transaction } from '../change/change.ts';
import { DragAreas } from '../drag/drag_areas.ts';
import type { Drag } from '../drag/gesture.ts';
import { DragArea } from '../interfaces.ts';
import type { NoteSvg } from './note_svg.ts';

/** One drag of a note, as one edit: cancelled, it has never happened. */
export class NoteDrag implements Drag {
  readonly element: NoteSvg;
  private readonly edit = open_transaction();
  private readonly areas: DragAreas;
  /** From the note's corner to the pointer, in workspace units. */
  private readonly grip: [number, number];
  private pointer: [number, number];

  constructor(note: NoteSvg, x: number, y: number) {
    this.element = note;
    this.pointer = [x, y];
    const { workspace, svg_group } = note;
    const { location } = note.get_record();
    const at = workspace.from_page(x, y);
    this.grip = [at[0] - location[0], at[1] - location[1]];
    this.areas = new DragAreas(workspace, note.id, x, y);
    workspace.injection_div.classList.add('blocklyDragging');
    svg_group.classList.add('blocklyLifted');
    workspace.svg_group.append(svg_group);
    this.areas.start(false);
  }

  move(x: number, y: number) {
    this.pointer = [x, y];
    this.follow();
    this.areas.update(x, y);
  }

  follow() {
    const [x, y] = this.element.workspace.from_page(...this.pointer);
    this.element.update({ location: [Math.round(x - this.grip[0]), Math.round(y - this.grip[1])] });
  }

  can_scroll() {
    return this.areas.is_in(DragArea.WORKSPACE);
  }

  drop() {
    const outcome = this.element.disposed ? 'return' : this.areas.end(true);
    this.put_down();
    if (outcome === 'delete') this.element.dispose();
    if (outcome === 'return') this.edit.cancel();
    else this.edit.commit();
  }

  cancel() {
    this.areas.end(false, true);
    this.put_down();
    this.edit.cancel();
  }

  private put_down() {
    const { workspace, svg_group, disposed } = this.element;
    workspace.injection_div.classList.remove('blocklyDragging');
    svg_group.classList.remove('blocklyLifted');
    if (!disposed) workspace.note_layer.append(svg_group);
  }
}
