/**
 * The drawn block. Its layout is worked out when somebody needs it; its page elements are made when it comes into view
 * (`block_canvas.ts` sees to that) and kept until it is removed.
 *
 * `svg_group` holds, in this order: the body (always the first path), the fields, the blocks inside and the block
 * below. So the group of a block is the picture of everything that hangs on it, as far as it is in view;
 * `draw_whole` completes it.
 */
import { Block } from './block.ts';
import { type BlockLayout, colours_of, is_boolean, lay_out, outline_path, type PlacedField } from './block_layout.ts';
import { BlockNote } from './block_note.ts';
import type { Connection } from './connection.ts';
import { LIFTED_SHADOW } from './css.ts';
import { BlockVisibility } from './interfaces.ts';
import { capsule_path, fold_paths, hex_path, SIZE } from './shapes.ts';
import { prefers_stillness, svg_element } from './svg.ts';
import { type BlockColours, disabled_colours, shared_colours } from './theme.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

/** Where a block is to land: its parent keeps this much room free for it. */
export type LandingGap = { connection: Connection; height: number };

export class BlockSvg extends Block {
  declare readonly workspace: WorkspaceSvg;
  readonly uses_drag_surface = true;
  private group: SVGGElement | undefined;
  private body: SVGPathElement | undefined;
  /** Paper edges and empty places: made anew with each layout. */
  private extras: SVGElement[] = [];
  private layout_: BlockLayout | undefined;
  private drawn_layout: BlockLayout | undefined;
  private drawn_disabled = false;
  private drawn_at: [number, number] = [0, 0];
  private landing_gap: LandingGap | undefined;
  private note: BlockNote | undefined;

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
    this.workspace.request_draw();
    let block: BlockSvg | null = this;
    while (block?.layout_) {
      block.layout_ = undefined;
      block = block.get_surround_parent() as BlockSvg | null;
    }
  }

  set_landing_gap(gap: LandingGap | undefined) {
    this.landing_gap = gap;
    this.redraw();
  }

  get_landing_gap(connection: Connection | null) {
    return this.landing_gap && this.landing_gap.connection === connection ? this.landing_gap.height : 0;
  }

  /** Where a child in one of this block's sockets stands, seen from this block's corner. */
  get_child_offset(connection: Connection): [number, number] {
    const gap = this.get_landing_gap(connection);
    if (connection === this.next_connection) return [0, this.layout.height + gap];
    const socket = this.layout.sockets.find((placed) => placed.connection === connection);
    return socket ? [socket.x, socket.y + gap] : [0, 0];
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

  /** In page px. */
  get_page_position(): [number, number] {
    return this.workspace.to_page(this.get_location());
  }

  // Page elements

  get svg_group(): SVGGElement {
    this.group ??= svg_element('g', { class: 'blocklyBlock', 'data-id': this.id });
    return this.group;
  }

  get_svg_root() {
    return this.svg_group;
  }

  get_colours(): BlockColours {
    return colours_of(this);
  }

  /** Hangs the group into the page; a change of place may take some milliseconds. */
  place_in(parent: SVGGElement, x: number, y: number, motion: number) {
    const group = this.svg_group;
    const moved = x !== this.drawn_at[0] || y !== this.drawn_at[1];
    if (group.parentNode !== parent) parent.append(group);
    else if (moved && motion > 0) {
      const places = [this.drawn_at, [x, y]].map(([left, top]) => ({ transform: `translate(${left}px, ${top}px)` }));
      group.animate(places, { duration: motion, easing: 'ease-out' });
    }
    if (moved) group.setAttribute('transform', `translate(${x} ${y})`);
    this.drawn_at = [x, y];
  }

  /**
   * Shows the block where it was let go, in px of the page, and lets it glide to its place while its shadow fades.
   * `still` hangs below it and has not moved.
   */
  glide_from([left, top]: [number, number], duration: number, still?: BlockSvg) {
    if (prefers_stillness()) return;
    const [x, y] = this.get_page_position();
    const scale = this.workspace.get_scale();
    const way: [number, number] = [(left - x) / scale, (top - y) / scale];
    const fade = [LIFTED_SHADOW, 'drop-shadow(0 0 0 transparent)'];
    this.glide(way, duration, fade);
    still?.glide([-way[0], -way[1]], duration);
  }

  private glide([dx, dy]: [number, number], duration: number, filters: string[] = []) {
    const [x, y] = this.drawn_at;
    const transform = [`translate(${x + dx}px, ${y + dy}px)`, `translate(${x}px, ${y}px)`];
    this.svg_group.animate(
      { transform, ...(filters.length > 0 && { filter: filters }) },
      { duration, easing: 'ease-out' },
    );
  }

  /** Brings the block's own elements up to date; what is inside and below has its own turn. */
  draw_body(disabled: boolean, motion: number) {
    const { layout } = this;
    if (this.drawn_layout === layout && this.drawn_disabled === disabled) return;
    this.drawn_layout = layout;
    this.drawn_disabled = disabled;
    const group = this.svg_group;
    this.body ??= svg_element('path', { class: 'blocklyPath' }, group);
    const path = outline_path(this, layout, this.workspace.options.notch);
    const before = this.body.getAttribute('d');
    if (before && before !== path && motion > 0) {
      this.body.animate([{ d: `path("${before}")` }, { d: `path("${path}")` }], {
        duration: motion,
        easing: 'ease-out',
      });
    }
    this.body.setAttribute('d', path);
    this.paint(this.body, disabled);
    this.draw_content(this.body, disabled);
    this.draw_note();
    if (!this.get_parent_connection()) this.update_chunk_visibility();
    else group.classList.remove(...VISIBILITY_CLASSES);
  }

  private paint(body: SVGPathElement, disabled: boolean) {
    const { layout } = this;
    const colours = this.get_colours();
    if (layout.slot) {
      const hole = is_boolean(this.output_connection) && layout.fields.length === 0;
      body.setAttribute('fill', hole ? this.get_hole_colour(disabled) : shared_colours.slot);
      body.setAttribute('stroke', 'none');
    } else {
      body.setAttribute('fill', disabled ? `url(#${this.workspace.disabled_pattern_id})` : colours.fill);
      const edge = layout.outline === 'bar' ? colours.stroke : colours.edge;
      body.setAttribute('stroke', disabled ? disabled_colours.stroke : edge);
    }
    body.setAttribute('stroke-width', '1');
  }

  /** An empty condition is a hole in the block around it. */
  private get_hole_colour(disabled: boolean) {
    const around = (this.parent_block as BlockSvg | null) ?? this;
    return disabled ? disabled_colours.light : around.get_colours().light;
  }

  /** Everything on the body, in reading order. */
  private draw_content(body: SVGPathElement, disabled: boolean) {
    for (const element of this.extras) element.remove();
    this.extras = this.make_extras(disabled ? disabled_colours : this.get_colours());
    const content = [...this.extras, ...this.draw_fields(disabled)];
    let last: Element = body;
    for (const element of content) {
      if (last.nextSibling !== element) last.after(element);
      last = element;
    }
  }

  private make_extras(colours: BlockColours) {
    const { layout } = this;
    const extras: SVGElement[] = [];
    if (this.collapsed && layout.outline === 'bar') {
      for (const d of fold_paths(layout.width, layout.height - SIZE.fold)) {
        extras.push(svg_element('path', { d, fill: colours.fill, stroke: colours.stroke }));
      }
    }
    for (const { connection, x, y, width, height } of layout.sockets) {
      if (width > 0 && !connection.targetBlock()) {
        const d = is_boolean(connection) ? hex_path(width, height) : capsule_path(width, height);
        extras.push(svg_element('path', { d, transform: `translate(${x} ${y})`, fill: colours.light }));
      }
    }
    return extras;
  }

  private draw_fields(disabled: boolean) {
    const { layout, inputList } = this;
    const colours = disabled ? disabled_colours : this.get_colours();
    const places: PlacedField[] = [...layout.fields];
    if (layout.head) {
      const { width, height } = layout.head.measure();
      layout.head.size_ = { width, height };
      places.unshift({ field: layout.head, x: -width / 2, y: SIZE.bar - SIZE.head - height / 2 });
    }
    const elements = new Set<SVGGElement>();
    for (const { field, x, y } of places) {
      field.colours = colours;
      const element = field.draw();
      if (element) {
        element.setAttribute('transform', `translate(${x} ${y})`);
        elements.add(element);
      }
    }
    for (const { svg_group } of inputList.flatMap(({ fieldRow }) => fieldRow)) {
      if (svg_group && !elements.has(svg_group)) svg_group.remove();
    }
    return elements;
  }

  /** The element of the block's note. Its display value may be changed to hide the note for a while. */
  get comment_svg(): SVGGElement | undefined {
    return this.note?.svg_group;
  }

  private draw_note() {
    if (this.get_comment_text() === null || this.collapsed) {
      this.note?.svg_group.remove();
      this.note = undefined;
      return;
    }
    this.note ??= new BlockNote(this);
    this.note.draw();
    this.svg_group.append(this.note.svg_group);
  }

  edit_comment() {
    this.render();
    this.note?.edit();
  }

  /** Draws at once, seen or not: the block and all that hangs on it. */
  override render(_with_parents = true) {
    this.redraw();
    this.draw_whole();
  }

  /** Completes the group of this block, for a picture of it. */
  draw_whole(): SVGGElement {
    this.workspace.canvas.draw_whole(this);
    return this.svg_group;
  }

  override discard() {
    super.discard();
    this.group?.remove();
    this.workspace.canvas.forget(this);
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

  update_disabled() {
    this.redraw();
  }

  /** Whether a block around this one can't run. */
  is_in_disabled() {
    let around = this.get_surround_parent();
    while (around && !around.disabled) around = around.get_surround_parent();
    return around !== null;
  }

  /** Shows how visible the whole stack is. */
  update_chunk_visibility() {
    const root = this.get_root_block() as BlockSvg;
    const visibility = root.get_visibility();
    root.svg_group.classList.toggle('blocklyBlockTranslucent', visibility === BlockVisibility.TRANSLUCENT);
    root.svg_group.classList.toggle('blocklyBlockHidden', visibility === BlockVisibility.HIDDEN);
  }

  show_context_menu(event: MouseEvent) {
    this.workspace.menus.show_for_block(this, event);
  }
}

const VISIBILITY_CLASSES = ['blocklyBlockTranslucent', 'blocklyBlockHidden'];
