/*
 * Draws one workspace note as SVG and turns presses and menu choices on it into changes of its
 * record. Such a change goes through update(), which replaces the record and calls redraw(); that
 * moves the group and rebuilds its content only if more than the place has changed. One NotePaper
 * draws the unfolded note, gives its height to get_area() and takes the typing, while a folded
 * note is a sheet of fixed size.
 */
import { Msg } from '../definitions/messages.ts';
import type { Press } from '../drag/gesture.ts';
import { make_pan } from '../drag/pan.ts';
import type { Area } from '../drawing/area.ts';
import { svg_element } from '../drawing/svg.ts';
import { note_colours } from '../drawing/theme.ts';
import type { MenuEntry } from '../injection_options.ts';
import { context_menu } from '../page/context_menu.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import type { CommentRecord } from '../stored/block_data.ts';
import { bring_into_view } from './bring_into_view.ts';
import { NoteDrag } from './note_drag.ts';
import { colours_of_note, NotePaper } from './note_paper.ts';
import { WorkspaceComment } from './workspace_comment.ts';

type Place = [x: number, y: number];

const FOLDED = { width: 36, height: 32 };

/** A note that lies on the workspace: dragged, folded to a small sheet, coloured and thrown away like blocks. */
export class NoteSvg extends WorkspaceComment {
  /**
   * Only narrows the type: a real field here would be initialised after super() and wipe what the
   * base constructor has set.
   */
  declare readonly workspace: WorkspaceSvg;
  /** Notes are dragged where they lie, not on the layer of the blocks. */
  readonly uses_drag_surface = false;
  readonly svg_group = svg_element('g', { class: 'blocklyNote' });
  private readonly paper = new NotePaper();
  /**
   * The record at the last redraw. It is undefined before the first, which therefore builds the
   * image in any case.
   */
  private drawn: CommentRecord | undefined;

  constructor(workspace: WorkspaceSvg, id: string) {
    super(workspace, id);
    this.svg_group.dataset.id = id;
  }

  get_svg_root() {
    return this.svg_group;
  }

  get_area(): Area {
    const { location, size, expanded } = this.get_record();
    const [left, top] = location;
    // Unfolded, the height is the paper's and not size[1]. Folded at [10, 20], the note covers 10
    // to 46 across and 20 to 52 down.
    const { width, height } = expanded ? { width: size[0], height: this.paper.height } : FOLDED;
    return { left, top, right: left + width, bottom: top + height };
  }

  get_location(): Place {
    return this.get_record().location;
  }

  move_to(x: number, y: number) {
    this.update({ location: [Math.round(x), Math.round(y)] });
  }

  override redraw() {
    const { svg_group, drawn } = this;
    const record = this.get_record();
    svg_group.setAttribute('transform', `translate(${record.location.join(' ')})`);
    // Appended only while it has no parent, so a later redraw does not change which note lies on
    // top.
    if (!svg_group.parentNode) this.workspace.note_layer.append(svg_group);
    const { text, theme, size, expanded } = record;
    // The local `drawn` still holds the previous record for the comparison below. `size` is
    // compared by identity: update() keeps the array unless it is given another, and a new array
    // with equal numbers draws again.
    this.drawn = record;
    // A note that is only moved keeps its image.
    if (drawn && drawn.text === text && drawn.theme === theme && drawn.size === size && drawn.expanded === expanded) {
      return;
    }
    if (expanded) {
      this.paper.draw(this.get_note());
      // The button comes last, so it lies over the paper and gets the press.
      svg_group.replaceChildren(this.paper.group, draw_fold_button(size[0]));
    } else {
      svg_group.replaceChildren(this.draw_icon());
    }
  }

  private get_note() {
    const { text, theme, size } = this.get_record();
    return { text, theme, width: size[0], height: size[1] };
  }

  /** The unfolded note for an image, without its button. */
  draw_copy() {
    // A node has only one parent, so putting this.paper's own group into an image would take it
    // out of the note.
    const paper = new NotePaper();
    paper.draw(this.get_note());
    return paper;
  }

  /** The small sheet that stands for the note. */
  draw_icon(): SVGGElement {
    const { paper, head } = colours_of_note(this.get_record().theme);
    const icon = svg_element('g');
    svg_element('rect', { class: 'blocklyNotePaper', ...FOLDED, rx: 6, fill: paper }, icon);
    svg_element('path', { d: `M0 10V6a6 6 0 0 1 6-6H30a6 6 0 0 1 6 6v4z`, fill: head }, icon);
    svg_element('path', { class: 'blocklyNoteLines', d: 'M8 17h20M8 24h12' }, icon);
    return icon;
  }

  override dispose() {
    super.dispose();
    this.paper.close();
    this.svg_group.remove();
  }

  edit() {
    bring_into_view(this.workspace, this.get_area());
    // The getter reads the record at each call. The setter runs redraw(), which draws this same
    // paper again if the note is unfolded.
    this.paper.write(
      () => this.get_note(),
      (text) => this.update({ text }),
    );
  }

  press(target: Element): Press {
    const { workspace } = this;
    const folds = target.closest('.blocklyNoteFold') !== null;
    // The next Delete is for no block.
    workspace.select(null);
    if (workspace.options.readOnly) return { start: (x, y) => make_pan(workspace, x, y), click: () => {} };
    return {
      start: (x, y) => new NoteDrag(this, x, y),
      click: () => {
        // Read at the click, not at the press. A folded note opens wherever it is clicked; an
        // unfolded one folds by its button and is edited elsewhere.
        const { expanded } = this.get_record();
        if (folds || !expanded) this.update({ expanded: !expanded });
        else this.edit();
      },
    };
  }

  show_context_menu(event: MouseEvent) {
    const { theme } = this.get_record();
    // The present colour gets aria-current, which is where open_menu() puts the focus, so the
    // arrow keys start from it.
    const colours = Object.entries(note_colours).map(
      ([key, { head }]): MenuEntry => ({
        text: Msg[key] ?? key,
        name: key.toLowerCase(),
        enabled: true,
        attr: { 'data-colour': key, style: `--colour: ${head}`, ...(key === theme && { 'aria-current': 'true' }) },
        callback: () => this.update({ theme: key }),
      }),
    );
    const text = Msg.DELETE_COMMENT ?? 'DELETE_COMMENT';
    context_menu.show(event, [
      ...colours,
      { text, name: 'delete_comment', enabled: true, callback: () => this.dispose() },
    ]);
  }
}

function draw_fold_button(width: number) {
  const button = svg_element('g', { class: 'blocklyNoteFold', transform: `translate(${width - 24} 0)` });
  // A transparent fill still takes presses, which `none` would not, so all of the 24 by 20 counts
  // and not just the short stroke.
  svg_element('rect', { width: 24, height: 20, fill: 'transparent' }, button);
  svg_element('path', { d: 'M6 10h8' }, button);
  return button;
}
