import { type RowItem, SIZE } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import { widget_div } from '../page/widget_div.ts';
import { page_hooks } from '../page_hooks.ts';
import { Field } from './field.ts';

type FieldColourOptions = { colour?: string };

/** White paper round the patch, of which 0.75 is half the patch's own edge. */
const RIM = 2.25;

/** A colour patch; the value is a CSS colour. */
export class FieldColour extends Field {
  override field_type = 'FieldColour';

  constructor({ colour = '#ff0000' }: FieldColourOptions = {}) {
    super(colour);
  }

  override measure(): RowItem {
    return { shape: 'capsule', width: SIZE.slot_min, height: SIZE.slot };
  }

  override init() {
    const height = SIZE.slot - 2 * RIM;
    this.svg_group = svg_element('g');
    svg_element('rect', { rx: SIZE.slot / 2, width: SIZE.slot_min, height: SIZE.slot, fill: '#fff' }, this.svg_group);
    const patch = { x: RIM, y: RIM, rx: height / 2, width: SIZE.slot_min - 2 * RIM, height };
    this.border_rect = svg_element('rect', { class: 'blocklyColourRect', ...patch }, this.svg_group);
  }

  protected override render_() {
    this.move_group();
    this.border_rect?.setAttribute('fill', this.get_value());
  }

  override is_clickable() {
    return true;
  }

  /** Opens the page's choice of colours, or else the system's. */
  override show_editor() {
    if (!this.svg_group || page_hooks.edit_field(this)) return;
    const input = document.createElement('input');
    input.type = 'color';
    input.className = 'blocklyColourInput';
    input.value = this.get_value();
    input.addEventListener('change', () => {
      this.set_value(input.value);
      widget_div.hide_if_owner(this);
    });
    widget_div.show(this);
    widget_div.DIV.append(input);
    const { left, top } = this.svg_group.getBoundingClientRect();
    widget_div.position(left, top);
    input.click();
  }
}
