/** Notes that lie on the workspace: dragged, folded to a small sheet, coloured and thrown away like blocks. */
import type { Area } from '../area.ts';
import { open_transaction } from '../change.ts';
import { context_menu } from '../context_menu.ts';
import { DragAreas } from '../drag/drag_areas.ts';
import type { Drag } from '../drag/gesture.ts';
import { Msg } from '../messages.ts';
import { svg_element } from '../svg.ts';
import { note_colours } from '../theme.ts';
import type { WorkspaceSvg } from '../workspace_svg.ts';
import { draw_paper, HEAD_HEIGHT, write_on_paper } from './note_paper.ts';
import { WorkspaceComment } from './workspace_comment.ts';

const FOLDED = { width: 36, height: 32 };

export class NoteSvg extends WorkspaceComment {
  declare readonly workspace: WorkspaceSvg;
  /** Notes are dragged where they lie, not on the layer of the blocks. */
  readonly uses_drag_surface = false;
  readonly svg_group = svg_element('g', { class: 'blocklyNote' });
  private readonly paper = svg_element('g');

  constructor(workspace: WorkspaceSvg, id: string) {
    super(workspace, id);
    this.svg_group.dataset.id = id;
    this.svg_group.addEventListener('pointerdown', (event) => this.press(event));
    this.svg_group.addEventListener('contextmenu', (event) => this.show_context_menu(event));
  }

  get_svg_root() {
    return this.svg_group;
  }

  get_area(): Area {
    const { location, size } = this.get_record();
    return { left: location[0], top: location[1], right: location[0] + size[0], bottom: location[1] + size[1] };
  }

  override redraw() {
    const { location, text, theme, size, expanded } = this.get_record();
    const { svg_group, paper } = this;
    svg_group.setAttribute('transform', `translate(${location[0]} ${location[1]})`);
    if (expanded) {
      draw_paper(paper, { text, theme, width: size[0], height: size[1] });
      const fold = { class: 'blocklyNoteFold', transform: `translate(${size[0] - 22} 2)` };
      const button = svg_element('g', fold, paper);
      svg_element('rect', { width: 16, height: 16, fill: 'transparent' }, button);
      svg_element('path', { d: 'M4 8h8' }, button);
    } else {
      draw_paper(paper, { text: ' ', theme, ...FOLDED });
      const lines = { class: 'blocklyNoteLines', d: `M8 ${HEAD_HEIGHT + 4}h20M8 ${HEAD_HEIGHT + 10}h12` };
      paper.querySelector('text')?.replaceWith(svg_element('path', lines));
    }
    if (!paper.parentNode) svg_group.append(paper);
    if (!svg_group.parentNode) this.workspace.note_layer.append(svg_group);
  }

  override dispose() {
    super.dispose();
    this.svg_group.remove();
  }

  edit() {
    const { text } = this.get_record();
    write_on_paper(this.paper, text, (written) => {
      if (!this.disposed && written !== text) this.update({ text: written });
    });
  }

  private press(event: PointerEvent) {
    event.stopPropagation();
    const folds = (event.target as Element).closest('.blocklyNoteFold') !== null;
    this.workspace.gesture.start(event, {
      start: (x, y) => new NoteDrag(this, x, y),
      click: () => {
        const { expanded } = this.get_record();
        if (folds || !expanded) this.update({ expanded: !expanded });
        else this.edit();
      },
    });
  }

  private show_context_menu(event: MouseEvent) {
    event.preventDefault();
    event.stopPropagation();
    const entry = (key: string, name: string, callback: () => void) => ({
      text: Msg[key] ?? key,
      name,
      enabled: true,
      callback,
    });
    context_menu.show(event, [
      ...Object.keys(note_colours).map((theme) => entry(theme, theme.toLowerCase(), () => this.update({ theme }))),
      entry('DELETE_COMMENT', 'delete_comment', () => this.dispose()),
    ]);
  }
}

class NoteDrag implements Drag {
  private readonly note: NoteSvg;
  private readonly edit = open_transaction();
  private readonly areas: DragAreas;
  private readonly grip: [number, number];
  private pointer: [number, number];

  constructor(note: NoteSvg, x: number, y: number) {
    this.note = note;
    this.pointer = [x, y];
    const { location } = note.get_record();
    const at = note.workspace.from_page(x, y);
    this.grip = [at[0] - location[0], at[1] - location[1]];
    this.areas = new DragAreas(note.workspace, note.id, x, y);
    this.areas.start(false);
    note.workspace.note_layer.append(note.svg_group);
  }

  move(x: number, y: number) {
    this.pointer = [x, y];
    this.follow();
    this.areas.update(x, y);
  }

  follow() {
    const at = this.note.workspace.from_page(...this.pointer);
    this.note.update({ location: [Math.round(at[0] - this.grip[0]), Math.round(at[1] - this.grip[1])] });
  }

  can_scroll() {
    return this.areas.is_in('workspace');
  }

  drop() {
    const outcome = this.areas.end(true);
    if (outcome === 'delete') this.note.dispose();
    if (outcome === 'return') this.edit.cancel();
    else this.edit.commit();
  }

  cancel() {
    this.areas.end(false, true);
    this.edit.cancel();
  }
}
