import { Field } from '../field.ts';
import { type RowItem, SIZE } from '../shapes.ts';
import { svg_element } from '../svg.ts';
import { text_width } from '../text_width.ts';

const SIDE = 12;

/** What the child types into: a white capsule on a block, or the whole of a white slot. */
export class EditableField extends Field {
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
    const filled = this.ground !== 'slot';
    // On a slot the ground is the slot itself; the rectangle only catches the pointer there.
    this.border_rect?.setAttribute('width', String(width));
    this.border_rect?.setAttribute('fill', filled ? '#fff' : 'transparent');
    this.text_element?.classList.add('blocklySlotText');
    this.text_element?.setAttribute('x', String((width - text_width(this.get_shown_text())) / 2));
  }

  override is_clickable() {
    return true;
  }
}
