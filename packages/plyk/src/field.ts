/**
 * Base of everything that stands in a block's rows: labels, texts, numbers, menus, pictures, buttons.
 *
 * A kind says what its value is (`set_value`, `get_text`) and works without a page. Its drawn half, `init` (once, when
 * the block is first drawn) and `render_` (whenever its text or look changed; leaves the size in `size_`), touches page
 * elements and is called by the drawn block only. Add a kind with `registry.register(kind, class)`; it is made with the
 * argument record of the block's definition.
 */
import type { Block } from './block.ts';
import type { FieldConstraints } from './block_data.ts';

/** Gives the value to take, or null to refuse it. Runs at every change, loading included. */
export type FieldValidator = (value: string) => string | null | undefined;

export class Field {
  /** What the editor asks a field's kind by. */
  field_type = 'Field';
  name: string | undefined;
  source_block: Block | null = null;
  /** Whether the value is stored with the block. */
  serializable = true;
  visible = true;

  svg_group: SVGGElement | undefined;
  protected text_element: SVGTextElement | undefined;
  protected border_rect: SVGRectElement | undefined;
  size_ = { width: 0, height: 0 };

  protected value_: string;
  /** Shown instead of the value's own text. */
  protected text_: string | undefined;
  protected validator: FieldValidator | undefined;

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
    if (checked === null) {
      return;
    }
    this.take_value(checked ?? asked);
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

  set_validator(validator: FieldValidator | undefined) {
    this.validator = validator;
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

  /** Builds the page elements. */
  init() {}

  /** Brings the page elements up to date and measures them. */
  protected render_() {}

  get_size() {
    return this.size_;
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
