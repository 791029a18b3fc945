/**
 * The drawn block. Its layout is worked out when somebody needs it, its page elements (`block_drawing.ts`) when it
 * comes into view: a block that is built, read and thrown away costs neither.
 */

import { Block } from '../model/block.ts';
import type { Connection } from '../model/connection.ts';
import { bring_into_view } from '../notes/bring_into_view.ts';
import { widget_div } from '../page/widget_div.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { page_hooks } from '../page_hooks.ts';
import { runtime_data } from '../runtime_data.ts';
import { contains, grown } from './area.ts';
import { measure_stack } from './block_canvas.ts';
import { BlockDrawing } from './block_drawing.ts';
import { type BlockLayout, lay_out } from './block_layout.ts';
import { way_beside } from './free_place.ts';
import { SIZE } from './shapes.ts';
import { type BlockColours, block_color } from './theme.ts';

/**
 * Where a block is to land, its parent keeps room free for it: above what hangs there, and below and left of that when
 * the block is to close round it.
 */
type Gap = { above: number; below: number; indent: number };

const NO_GAP: Gap = { above: 0, below: 0, indent: 0 };

export class BlockSvg extends Block {
  declare readonly workspace: WorkspaceSvg;
  readonly uses_drag_surface = true;
  private layout_: BlockLayout | undefined;
  private drawing_: BlockDrawing | undefined;
  private landing_gap: (Gap & { connection: Connection }) | undefined;

  // Layout

  get layout(): BlockLayout {
    this.layout_ ??= lay_out(this);
    return this.layout_;
  }

  get width() {
    return this.layout.width;
  }

  get height() {
    return this.layout.height;
  }

  /** Whatever is without a layout is inside blocks without one: the way up ends at the first of these. */
  override redraw() {
    this.workspace.request_draw(this);
    let block: BlockSvg | null = this;
    while (block?.layout_) {
      block.layout_ = undefined;
      block = block.get_surround_parent();
    }
  }

  set_landing_gap(gap: (Gap & { connection: Connection }) | undefined) {
    this.landing_gap = gap;
    this.redraw();
  }

  get_landing_gap(connection: Connection | null): Gap {
    return this.landing_gap && this.landing_gap.connection === connection ? this.landing_gap : NO_GAP;
  }

  /** Where a child in one of this block's sockets stands, seen from this block's corner. */
  get_child_offset(connection: Connection): [number, number] {
    const { above, indent } = this.get_landing_gap(connection);
    if (connection === this.next_connection) return [indent, this.layout.height + above];
    const socket = this.layout.sockets.find((placed) => placed.connection === connection);
    return socket ? [socket.x + indent, socket.y + above] : [0, 0];
  }

  /** In workspace units, wherever in a stack the block is. */
  override get_location(): [number, number] {
    let [x, y] = [0, 0];
    let block: BlockSvg = this;
    for (let socket = block.get_parent_connection(); socket; socket = block.get_parent_connection()) {
      const parent = socket.source_block as BlockSvg;
      const offset = parent.get_child_offset(socket);
      x += offset[0];
      y += offset[1];
      block = parent;
    }
    return [x + block.location[0], y + block.location[1]];
  }

  /** Goes beside the script of another block, where it covers nothing. */
  override move_beside(other: BlockSvg) {
    const { workspace } = this;
    const stacks = workspace.canvas.get_stacks().filter(({ root }) => root !== this);
    const taken = [...stacks.map(({ whole }) => whole), ...workspace.get_comments().map((note) => note.get_area())];
    const script = measure_stack(other.get_root_block()).whole;
    const view = grown(workspace.get_view_area(), -SIZE.text_pad);
    const [dx, dy] = way_beside(measure_stack(this).whole, script, taken, view);
    const [x, y] = this.get_location();
    this.move_to(Math.round(x + dx), Math.round(y + dy));
  }

  /** Scrolls to its stack, unless all of that is in view. */
  bring_into_view() {
    const { area } = measure_stack(this);
    if (!contains(this.workspace.get_view_area(), area)) bring_into_view(this.workspace, area);
  }

  /** A block that stood in the input is set down beside the script. */
  override remove_input(name: string) {
    this.workspace.change(() => {
      const inside = this.get_input_target_block(name);
      super.remove_input(name);
      if (inside && !inside.disposed) inside.move_beside(this);
    });
  }

  /** In page px. */
  get_page_position(): [number, number] {
    return this.workspace.to_page(this.get_location());
  }

  // Page elements

  get drawing(): BlockDrawing {
    this.drawing_ ??= new BlockDrawing(this);
    return this.drawing_;
  }

  get svg_group(): SVGGElement {
    return this.drawing.group;
  }

  get_svg_root() {
    return this.svg_group;
  }

  get_colours(): BlockColours {
    return block_color(this.get_colour());
  }

  /** Draws at once, seen or not: the block and all that hangs on it. */
  override render(_with_parents = true) {
    this.redraw();
    this.draw_whole();
  }

  /** Completes the group of this block, for an image of it. */
  draw_whole(): SVGGElement {
    this.workspace.canvas.draw_whole(this);
    return this.svg_group;
  }

  /**
   * Shows the block where it was let go, in px of the page, and lets it glide to its place while its shadow fades.
   * `still` hangs below it and has not moved.
   */
  glide_from([left, top]: [number, number], duration: number, still?: BlockSvg) {
    const [x, y] = this.get_page_position();
    const scale = this.workspace.get_scale();
    const [dx, dy] = [(left - x) / scale, (top - y) / scale];
    this.drawing.glide([dx, dy], duration, { fades_shadow: true });
    still?.drawing.glide([-dx, -dy], duration);
  }

  override discard() {
    super.discard();
    if (runtime_data.editing?.source_block === this) {
      widget_div.hide();
      // The next Backspace would take away the block that holds this one.
      this.workspace.select(null);
    }
    this.drawing_?.note?.remove();
    this.unselect();
    this.drawing_?.group.remove();
    this.workspace.canvas.forget(this);
    // Stacks are listed again, or scrolling would bring this one back.
    this.workspace.request_draw();
  }

  // Looks

  select() {
    this.workspace.select(this);
  }

  unselect() {
    if (this.workspace.selected === this) this.workspace.select(null);
  }

  /** Warm light round the stack that is running. */
  set_glow_stack(on: boolean) {
    const group = this.svg_group;
    group.classList.toggle('blocklySelected', on);
    if (on) group.setAttribute('filter', 'url(#blocklySelectedFilter)');
    else if (group.getAttribute('filter')?.includes('blocklySelectedFilter')) group.removeAttribute('filter');
  }

  /** The pointer rests on the block; in a flyout it then shows whole. */
  add_hover() {
    this.svg_group.classList.add('blocklyHover');
    this.workspace.set_hovered(this);
  }

  remove_hover() {
    this.svg_group.classList.remove('blocklyHover');
    this.workspace.set_hovered(null);
  }

  override get_visibility() {
    return page_hooks.get_visibility(this);
  }

  /** Whether a block around this one can't run. */
  is_in_disabled() {
    return this.find_around(({ disabled }) => disabled) !== null;
  }

  /** Shows how visible the whole stack is. */
  update_chunk_visibility() {
    const root = this.get_root_block();
    root.drawing.show_visibility(root.get_visibility());
  }

  /** The element of the block's note. Its display value may be changed to hide the note for a while. */
  get comment_svg(): SVGGElement | undefined {
    return this.drawing_?.note?.svg_group;
  }

  edit_comment() {
    // Only what is seen: a long script drawn whole is nested deeper than a page can bear.
    this.workspace.draw();
    this.drawing.note?.edit();
  }

  show_context_menu(event: MouseEvent) {
    this.workspace.menus.show_for_block(this, event);
  }
}
