import { events } from '../event_service.ts';
import { Field } from '../field.ts';
import { runtime_data } from '../runtime_data.ts';
import { type RowItem, SIZE } from '../shapes.ts';
import { svg_element } from '../svg.ts';
import { text_width } from '../text_width.ts';
import { gen_uid } from '../uid.ts';
import type { BlockSvg } from '../view.ts';
import { widget_div } from '../widget_div.ts';

const SIDE = 12;

/**
 * What the child types into: a white capsule on a block, or the whole of a white slot.
 *
 * The typing happens in an input element that lies exactly over it. What is typed is taken over at once, and all of it
 * is one step to undo. A kind that shows more beside the input overrides `show_editor`, `finish_editing` and, to stay
 * open while that is used, `leave_input`.
 */
export class EditableField extends Field {
  /** What Escape, and an input left without a value, bring back. */
  protected value_before_editing = '';
  protected input: HTMLInputElement | undefined;
  private undo_group = '';

  override measure(): RowItem {
    const width = text_width(this.get_shown_text());
    return this.ground === 'slot'
      ? { shape: 'text', width, height: SIZE.slot }
      : { shape: 'capsule', width: Math.max(SIZE.slot_min, width + 2 * SIDE), height: SIZE.slot };
  }

  override init() {
    super.init();
    this.border_rect = svg_element('rect', { class: 'blocklyFieldRect', rx: SIZE.slot / 2, height: SIZE.slot });
    this.svg_group?.prepend(this.border_rect);
  }

  protected override render_() {
    super.render_();
    const { width } = this.size_;
    const [left, top] = this.corner;
    const filled = this.ground !== 'slot';
    // On a slot the ground is the slot itself; the rectangle only catches the pointer there.
    this.border_rect?.setAttribute('x', String(left));
    this.border_rect?.setAttribute('y', String(top));
    this.border_rect?.setAttribute('width', String(width));
    this.border_rect?.setAttribute('fill', filled ? '#fff' : 'transparent');
    this.text_element?.classList.add('blocklySlotText');
    this.text_element?.setAttribute('x', String(left + (width - text_width(this.get_shown_text())) / 2));
  }

  override is_clickable() {
    return true;
  }

  override show_editor() {
    if (!this.source_block) return;
    widget_div.show(this, () => this.finish_editing());
    this.open_input();
  }

  /** Puts the input over the field, with its text selected. */
  protected open_input(): HTMLInputElement {
    const input = document.createElement('input');
    input.className = 'blocklyHtmlInput';
    input.value = this.get_value();
    this.input = input;
    this.value_before_editing = input.value;
    this.undo_group = gen_uid();
    this.bind_input(input);
    widget_div.DIV.append(input);
    this.place_input();
    input.focus({ preventScroll: true });
    input.select();
    return input;
  }

  protected bind_input(input: HTMLInputElement) {
    const type = () => {
      events.in_group(this.undo_group, () => this.take_typed(input.value));
      this.place_input();
    };
    // A word that is still being composed is nothing yet.
    input.addEventListener('input', (event) => !(event as InputEvent).isComposing && type());
    input.addEventListener('compositionend', type);
    input.addEventListener('blur', () => this.leave_input());
    input.addEventListener('keydown', (event) => {
      if (event.isComposing || !['Enter', 'Tab', 'Escape'].includes(event.key)) return;
      event.preventDefault();
      if (event.key === 'Escape') input.value = this.value_before_editing;
      widget_div.hide_if_owner(this);
    });
  }

  /** The input lost the focus. */
  protected leave_input() {
    widget_div.hide_if_owner(this);
  }

  /** Takes over a text that may not be finished. */
  protected take_typed(text: string) {
    this.set_value(text);
  }

  /** The editor closes, for whatever reason. */
  protected finish_editing() {
    const { input } = this;
    this.input = undefined;
    if (input && this.source_block && !this.source_block.disposed) {
      events.in_group(this.undo_group, () => this.set_value(this.read_finished(input.value)));
    }
  }

  /** A value set by something else than typing, such as a pop-up beside the input, shows in the input too. */
  protected override take_value(value: string) {
    super.take_value(value);
    if (this.input && runtime_data.editing !== this) this.input.value = value;
  }

  /** What a text stands for now that nothing more will be typed. */
  protected read_finished(text: string) {
    return text;
  }

  private place_input() {
    const { input, svg_group } = this;
    const block = this.source_block as BlockSvg | null;
    if (!input || !svg_group || !block) return;
    block.workspace.draw();
    const frame = (this.ground === 'slot' ? block.svg_group : svg_group).getBoundingClientRect();
    const { style } = widget_div.DIV;
    style.left = `${frame.left}px`;
    style.top = `${frame.top}px`;
    input.style.width = `${frame.width}px`;
    input.style.height = `${frame.height}px`;
    input.style.fontSize = `${SIZE.font * block.workspace.get_scale()}px`;
  }
}
