import { events } from '../change/event_service.ts';
import { type RowItem, SIZE } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import { text_width } from '../drawing/text_width.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { InputType } from '../interfaces.ts';
import type { Block } from '../model/block.ts';
import { widget_div } from '../page/widget_div.ts';
import { gen_uid } from '../utils/uid.ts';
import { Field } from './field.ts';
import { lay_over, refuse_text, replace_text, show_hint } from './input_box.ts';

const SIDE = 12;

/**
 * What the child types into: a white capsule on a block, or the whole of a white slot.
 *
 * The field's value is at every moment what it would be if the typing ended now, while the block shows what is typed.
 * The whole of it is one step to undo. A kind that shows more beside the input overrides `show_editor`, `take_value` and
 * `finish_editing`.
 */
export class EditableField extends Field {
  /** What Escape, and an input left without a value, bring back. */
  protected value_before_editing = '';
  protected input: HTMLInputElement | undefined;
  private undo_group = '';
  /** The last text that could stand in the input. */
  private typed = '';
  private typing: AbortController | undefined;

  override measure(): RowItem {
    // An empty text has a place, too: whoever presses the slot means it.
    const width = Math.max(SIZE.slot_min - 2 * SIDE, text_width(this.get_shown_text()));
    return this.ground === 'slot'
      ? { shape: 'text', width, height: SIZE.slot }
      : { shape: 'capsule', width: width + 2 * SIDE, height: SIZE.slot };
  }

  override init() {
    super.init();
    this.text_element?.setAttribute('text-anchor', 'middle');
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
    this.text_element?.setAttribute('x', String(left + width / 2));
  }

  override is_clickable() {
    return true;
  }

  /** The input has a ring of its own. Firefox would count one round the field to the size that the input takes over. */
  override change_editor_style() {}

  override show_editor() {
    if (!this.source_block) return;
    widget_div.show(this, () => this.finish_editing());
    this.open_input();
  }

  /** Puts the input over the field, with its text selected. */
  protected open_input(): HTMLInputElement {
    const input = document.createElement('input');
    input.className = 'blocklyHtmlInput';
    this.input = input;
    this.begin_with_value(input);
    this.undo_group = gen_uid();
    this.bind_input(input);
    widget_div.DIV.append(input);
    this.place_input();
    input.focus({ preventScroll: true });
    input.select();
    return input;
  }

  private begin_with_value(input: HTMLInputElement) {
    this.typed = this.get_value();
    this.value_before_editing = this.typed;
    replace_text(input, this.typed);
    show_hint(input, '');
  }

  protected bind_input(input: HTMLInputElement) {
    input.addEventListener('input', (event) => {
      const { isComposing, data } = event as InputEvent;
      if (!isComposing) this.type(input, data);
      // A word that an input method is still composing is nothing yet, but it is seen.
      else this.set_text(input.value);
      this.place_input();
    });
    input.addEventListener('compositionend', ({ data }) => {
      this.type(input, data);
      this.place_input();
    });
    input.addEventListener('blur', () => widget_div.hide_if_owner(this));
    input.addEventListener('keydown', (event) => {
      if (!['Enter', 'Tab', 'Escape'].includes(event.key)) return;
      event.preventDefault();
      if (event.key === 'Escape') input.value = this.value_before_editing;
      widget_div.hide_if_owner(this);
      if (event.key === 'Tab') this.get_neighbour(event.shiftKey ? -1 : 1)?.show_editor();
    });
    this.typing = new AbortController();
    const { signal } = this.typing;
    window.addEventListener('resize', () => requestAnimationFrame(() => this.place_input()), { signal });
  }

  /** The field to which Tab leads, on the same statement. */
  private get_neighbour(step: 1 | -1) {
    let block = this.source_block;
    while (block?.output_connection && block.parent_block) block = block.parent_block;
    const fields = block ? editable_fields(block) : [];
    return fields[fields.indexOf(this) + step];
  }

  /** `added`: what has come into the text. */
  private type(input: HTMLInputElement, added: string | null) {
    const text = this.read_typed(input.value);
    if (text === undefined) {
      refuse_text(input, this.typed, added);
      this.set_text(this.typed);
      return;
    }
    if (text !== input.value) replace_text(input, text);
    this.typed = text;
    events.in_group(this.undo_group, () => this.take_typed(text));
    show_hint(input, this.get_hint(text));
  }

  /** What a typed text stands as in the input; undefined when it can't stand there. */
  protected read_typed(text: string): string | undefined {
    return text;
  }

  /** Takes over a text that may not be finished. */
  private take_typed(text: string) {
    this.set_value(this.read_finished(text));
    this.set_text(text);
  }

  /** What a text stands for when nothing more is typed. */
  protected read_finished(text: string) {
    return text;
  }

  /** What to say of a text that will not be kept as it is. */
  protected get_hint(_text: string) {
    return '';
  }

  /** The editor closes, for whatever reason. */
  protected finish_editing() {
    const { input } = this;
    this.input = undefined;
    this.typing?.abort();
    if (!input || !this.source_block || this.source_block.disposed) return;
    const { value } = input;
    events.in_group(this.undo_group, () => {
      // What was not changed stays as it is stored, whatever the field makes of it now.
      if (value === this.value_before_editing) this.load_value(value);
      else this.set_value(this.read_finished(value));
    });
  }

  /** A value that is not typed here, such as a co-editor's, shows in the input, and the typing goes on from it. */
  protected override take_value(value: string) {
    super.take_value(value);
    if (!this.input || events.get_group() === this.undo_group) return;
    this.begin_with_value(this.input);
    requestAnimationFrame(() => this.place_input());
  }

  private place_input() {
    const { input, svg_group } = this;
    const block = this.source_block as BlockSvg | null;
    if (!input || !svg_group || !block) return;
    block.workspace.draw();
    const covered = this.ground === 'slot' ? block.svg_group : svg_group;
    lay_over(input, covered.getBoundingClientRect(), block.workspace.get_scale());
  }
}

/** Those of a block and of the values in it, in reading order. */
const editable_fields = (block: Block): EditableField[] =>
  block.inputList.flatMap(({ type, fieldRow, connection }) => {
    const own = fieldRow.filter((field) => field instanceof EditableField && block.editable);
    const value = type === InputType.VALUE && connection?.targetBlock();
    return [...(own as EditableField[]), ...(value ? editable_fields(value) : [])];
  });
