/**
 * Base of everything that stands in a block's rows: labels, texts, numbers, menus, images, buttons.
 *
 * A kind says what its value is (`set_value`, `get_text`) and works without a page. Add a kind with
 * `registry.register(kind, class)`; it is made with the argument record of the block's definition.
 *
 * Drawing goes in three steps, all called by the drawn block:
 * 1. `measure` tells silhouette and size. It must not touch page elements: most blocks are laid out and never seen.
 *    The answer depends on `ground`, which the block sets before: the same menu is a dark pill on a coloured body, the
 *    content of a white slot, or bare text on a value block that holds nothing else.
 * 2. `init` builds `svg_group`, once, when the block first comes into view.
 * 3. `render_` brings the elements up to date with text, `size_`, `ground`, `colours` and `corner`, whenever one of them
 *    changed.
 * A kind whose text or look changes calls `redraw`. `is_clickable` says whether a press belongs to the field
 * (`show_editor`) or to the block below it.
 */

import { events } from '../change/event_service.ts';
import { UIEvent } from '../change/events.ts';
import { baseline, type RowItem, SIZE } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import { text_width } from '../drawing/text_width.ts';
import { type BlockColours, disabled_colours } from '../drawing/theme.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { UIEventType } from '../interfaces.ts';
import type { Block } from '../model/block.ts';
import { runtime_data } from '../runtime_data.ts';
import type { FieldConstraints } from '../stored/block_data.ts';

/** Gives the value to take, or null to refuse it. Runs at every change, loading included. */
export type FieldValidator = (value: string) => string | null | undefined;

/** What a field stands on. */
export type FieldGround = 'body' | 'slot' | 'bare';

/** The field that a page element belongs to. */
const fields_by_group = new WeakMap<Element, Field>();

export function field_at(element: Element | null): Field | undefined {
  for (let at = element; at; at = at.parentElement) {
    const field = fields_by_group.get(at);
    if (field) return field;
  }
  return undefined;
}

export class Field {
  /** What the editor asks a field's kind by. */
  field_type = 'Field';
  name: string | undefined;
  source_block: Block | null = null;
  /** Whether the value is stored with the block. */
  serializable = true;
  /** An image adds nothing to what its block says. */
  is_image = false;
  visible = true;

  svg_group: SVGGElement | undefined;
  protected text_element: SVGTextElement | undefined;
  /** The ground or frame, for kinds that have one. Its stroke may show that a pop-up is open. */
  border_rect: SVGRectElement | undefined;
  size_ = { width: 0, height: 0 };
  /** Where on the block it stands. Texts stand there by themselves: browsers take long over groups that are moved. */
  protected corner: [x: number, y: number] = [0, 0];
  ground: FieldGround = 'body';
  colours: BlockColours = disabled_colours;

  protected value_: string;
  /** Shown instead of the value's own text. */
  protected text_: string | undefined;
  validator: FieldValidator | undefined;

  constructor(value = '', validator?: FieldValidator) {
    this.value_ = value;
    this.validator = validator;
  }

  get_value(): string {
    return this.value_;
  }

  set_value(value: string | number) {
    const asked = String(value);
    const checked = this.validator?.call(this, asked);
    if (checked === null) return;
    this.take_value(checked ?? asked);
  }

  /** Takes a stored value. A kind that corrects what is typed keeps it as it stands. */
  load_value(value: string) {
    this.set_value(value);
  }

  /** The text shown on the block. */
  get_text(): string {
    return this.text_ ?? this.value_;
  }

  /** Shows a text and leaves the value. */
  set_text(text: string) {
    this.text_ = text;
    this.redraw();
  }

  /** Bounds of a number, as stored; nothing for other kinds. */
  get_constraints(): FieldConstraints | undefined {
    return undefined;
  }

  set_constraints(_constraints: FieldConstraints) {}

  /** What else is stored of this field ("exceptions", "allow_text"). */
  get_extra_attributes(): Record<string, unknown> | undefined {
    return undefined;
  }

  set_extra_attributes(_attributes: Record<string, unknown>) {}

  /** The text as it is drawn: without outer blanks, and never longer than a block can bear. */
  protected get_shown_text() {
    const text = this.get_text().trim();
    const longest = this.source_block?.workspace.field_max_length ?? text.length;
    return text.length > longest ? `${text.slice(0, longest)}…` : text;
  }

  measure(): RowItem {
    return { shape: 'text', width: text_width(this.get_shown_text()), height: SIZE.slot };
  }

  /** Builds the page elements. */
  init() {
    this.svg_group = svg_element('g');
    this.text_element = svg_element('text', { class: 'blocklyText' }, this.svg_group);
  }

  /** Brings the page elements up to date. */
  protected render_() {
    const text = this.text_element;
    if (text) {
      const [x, y] = this.corner;
      text.textContent = this.get_shown_text();
      text.setAttribute('x', String(x));
      text.setAttribute('y', String(y + baseline(this.size_.height)));
      text.classList.toggle('blocklySlotText', this.ground === 'slot');
    }
  }

  /** For kinds whose elements stand where they are in their group. */
  protected move_group() {
    this.svg_group?.setAttribute('transform', `translate(${this.corner.join(' ')})`);
  }

  /** Draws the field at a place of its block, its elements included the first time. */
  draw(x: number, y: number): SVGGElement | undefined {
    this.corner = [x, y];
    if (!this.svg_group) {
      this.init();
      if (this.svg_group) fields_by_group.set(this.svg_group, this);
    }
    this.render_();
    return this.svg_group;
  }

  /** Whether a press on the field is meant for it and not for its block. */
  is_clickable() {
    return false;
  }

  get_size() {
    return this.size_;
  }

  /** The look of a field whose menu is open or which is typed into. */
  change_editor_style(editing: boolean) {
    // A field that is all its block holds is edited as the whole block.
    const edited = this.ground === 'body' ? this.svg_group : (this.source_block as BlockSvg | null)?.svg_group;
    edited?.classList.toggle('blocklyEditing', editing);
  }

  /** The place of its upper left corner, in px of the page. */
  get_absolute_xy(): [number, number] {
    const { left = 0, top = 0 } = this.svg_group?.getBoundingClientRect() ?? {};
    return [left + scrollX, top + scrollY];
  }

  /** Editing begins or ends: the field looks like it, and listeners are told. */
  focus(on: boolean) {
    const { editing } = runtime_data;
    if (on === (editing === this)) return;
    if (on) editing?.focus(false);
    runtime_data.editing = on ? this : undefined;
    this.change_editor_style(on);
    const workspace_id = this.source_block?.workspace.id;
    if (!workspace_id) return;
    const values = { old_value: on ? undefined : this, new_value: on ? this : undefined };
    events.fire(new UIEvent({ type: UIEventType.FIELD_FOCUS_CHANGE, workspace_id, ...values }));
  }

  /** Opens the editor; kinds without one do nothing. */
  show_editor() {}

  dispose() {
    this.svg_group?.remove();
    this.source_block = null;
  }

  protected take_value(value: string) {
    this.text_ = undefined;
    if (value === this.value_) {
      this.redraw();
      return;
    }
    const block = this.source_block;
    if (!block) {
      this.value_ = value;
      return;
    }
    block.workspace.change(() => {
      this.value_ = value;
      block.touch();
    });
  }

  protected redraw() {
    this.source_block?.redraw();
  }
}
