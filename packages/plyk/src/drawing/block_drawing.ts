/**
 * The page elements of one block: made when it comes into view, kept until it is removed.
 *
 * `group` holds, in this order: the body (always the first path), what stands on it, the blocks inside and the block
 * below. So the group is the image of everything that hangs on the block, as far as it is in view.
 */

import { BlockVisibility } from '../interfaces.ts';
import { BlockNote } from '../notes/block_note.ts';
import { is_boolean, outline_path, type PlacedField } from './block_layout.ts';
import { LIFTED_SHADOW } from './css.ts';
import { capsule_path, fold_paths, hex_path, SIZE } from './shapes.ts';
import { prefers_stillness, svg_element } from './svg.ts';
import { disabled_colours, shared_colours } from './theme.ts';
import type { BlockSvg } from './view.ts';

export class BlockDrawing {
  readonly group: SVGGElement;
  note: BlockNote | undefined;
  private readonly block: BlockSvg;
  private readonly body: SVGPathElement;
  /** Paper edges and empty places: made again with each drawing. */
  private extras: SVGElement[] = [];
  private place: [number, number] = [0, 0];
  private drawn_layout: unknown;
  private disabled = false;

  constructor(block: BlockSvg) {
    this.block = block;
    this.group = svg_element('g', { class: 'blocklyBlock', 'data-id': block.id });
    this.body = svg_element('path', { class: 'blocklyPath', 'stroke-width': 1 }, this.group);
  }

  /** Hangs the group into the page; a change of place may take some milliseconds. */
  place_in(parent: SVGGElement, x: number, y: number, motion: number) {
    const { group, place } = this;
    const has_moved = x !== place[0] || y !== place[1];
    this.place = [x, y];
    if (group.parentNode !== parent) parent.append(group);
    else if (has_moved && motion > 0) this.glide([place[0] - x, place[1] - y], motion);
    if (has_moved) group.setAttribute('transform', `translate(${x} ${y})`);
  }

  /** Comes to its place from a point that lies `way` from it. */
  glide([dx, dy]: [number, number], duration: number, { fades_shadow = false } = {}) {
    if (prefers_stillness()) return;
    const [x, y] = this.place;
    const transform = [`translate(${x + dx}px, ${y + dy}px)`, `translate(${x}px, ${y}px)`];
    const filter = fades_shadow && { filter: [LIFTED_SHADOW, 'drop-shadow(0 0 0 transparent)'] };
    this.group.animate({ transform, ...filter }, { duration, easing: 'ease-out' });
  }

  /** Brings the block's own elements up to date; what is inside and below has its own turn. */
  draw(disabled: boolean, motion: number) {
    const { block, body } = this;
    if (this.drawn_layout === block.layout && this.disabled === disabled) return;
    this.drawn_layout = block.layout;
    this.disabled = disabled;
    this.draw_outline(motion);
    this.paint();
    let last: Element = body;
    for (const element of [...this.draw_extras(), ...this.draw_fields()]) {
      if (last.nextSibling !== element) last.after(element);
      last = element;
    }
    this.draw_note();
    if (block.get_parent_connection()) this.show_visibility(BlockVisibility.VISIBLE);
    else block.update_chunk_visibility();
  }

  show_visibility(visibility: BlockVisibility) {
    const { classList } = this.group;
    classList.toggle('blocklyBlockTranslucent', visibility === BlockVisibility.TRANSLUCENT);
    classList.toggle('blocklyBlockHidden', visibility === BlockVisibility.HIDDEN);
  }

  private draw_outline(motion: number) {
    const { block, body } = this;
    const path = outline_path(block, block.layout, block.workspace.options.notch);
    const before = body.getAttribute('d');
    if (before === path) return;
    body.setAttribute('d', path);
    if (before && motion > 0) {
      body.animate({ d: [`path("${before}")`, `path("${path}")`] }, { duration: motion, easing: 'ease-out' });
    }
  }

  private get_colours() {
    return this.disabled ? disabled_colours : this.block.get_colours();
  }

  private paint() {
    const { block, body, disabled } = this;
    const { slot, outline, fields } = block.layout;
    if (slot) {
      const is_hole = is_boolean(block.output_connection) && fields.length === 0;
      body.setAttribute('fill', is_hole ? this.get_hole_colour() : shared_colours.slot);
      body.setAttribute('stroke', 'none');
      return;
    }
    const colours = this.get_colours();
    body.setAttribute('fill', disabled ? `url(#${block.workspace.disabled_pattern_id})` : colours.fill);
    body.setAttribute('stroke', outline === 'bar' ? colours.stroke : colours.edge);
    body.style.setProperty('--pressed', colours.dark);
  }

  /** An empty condition is a hole in the block around it. */
  private get_hole_colour() {
    const around = this.block.parent_block ?? this.block;
    return this.disabled ? disabled_colours.light : around.get_colours().light;
  }

  private draw_extras() {
    for (const element of this.extras) element.remove();
    this.extras = [];
    const { collapsed, layout } = this.block;
    const { fill, stroke, light } = this.get_colours();
    if (collapsed && layout.outline === 'bar') {
      for (const d of fold_paths(layout.width, layout.height - SIZE.fold)) {
        this.extras.push(svg_element('path', { d, fill, stroke }));
      }
    }
    for (const { connection, x, y, width, height } of layout.sockets) {
      if (width > 0 && !connection.targetBlock()) {
        const d = is_boolean(connection) ? hex_path(width, height) : capsule_path(width, height);
        this.extras.push(svg_element('path', { d, transform: `translate(${x} ${y})`, fill: light }));
      }
    }
    return this.extras;
  }

  private draw_fields() {
    const { layout, inputList } = this.block;
    const places: PlacedField[] = layout.head ? [layout.head, ...layout.fields] : layout.fields;
    const elements = new Set<SVGGElement>();
    for (const { field, x, y } of places) {
      field.colours = this.get_colours();
      const element = field.draw(x, y);
      if (element) elements.add(element);
    }
    for (const { svg_group } of inputList.flatMap(({ fieldRow }) => fieldRow)) {
      if (svg_group && !elements.has(svg_group)) svg_group.remove();
    }
    return elements;
  }

  private draw_note() {
    const { block } = this;
    if (block.get_comment_text() === null || block.collapsed) {
      this.note?.remove();
      this.note = undefined;
      return;
    }
    this.note ??= new BlockNote(block);
    this.note.draw();
    this.group.append(this.note.svg_group);
  }

  /** Also that of a block out of sight, which has none yet. */
  get_note() {
    if (!this.note) {
      this.note = new BlockNote(this.block);
      this.note.draw();
    }
    return this.note;
  }
}
