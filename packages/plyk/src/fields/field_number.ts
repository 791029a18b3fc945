import type { FieldConstraints } from '../stored/block_data.ts';
import type { FieldValidator } from './field.ts';
import { EditableField } from './field_editable.ts';
import { constrain, describe_rules, finish_number, read_typed_number, to_usual_width } from './number_rules.ts';

type StoredBound = number | string | null;

type FieldNumberOptions = {
  value?: string | number;
  min?: StoredBound;
  max?: StoredBound;
  precision?: StoredBound;
  mod?: boolean | string | number | null;
  validator?: FieldValidator;
};

const bound_of = (value: unknown, none: number) => {
  const number = value === null || value === undefined || value === '' ? Number.NaN : Number(value);
  return Number.isNaN(number) ? none : number;
};

const stored_bound = (bound: number) => (Number.isFinite(bound) ? String(bound) : 'null');

/** A number, kept as the text that was typed. Its rules are stored with the block. */
export class FieldNumber extends EditableField {
  override field_type = 'FieldNumber';
  min = Number.NEGATIVE_INFINITY;
  max = Number.POSITIVE_INFINITY;
  precision = 0;
  mod: string | null = null;
  exceptions: number[] = [];
  allow_text = false;

  constructor(options: FieldNumberOptions = {}) {
    super(String(options.value ?? 0), options.validator);
    this.take_constraints(options);
  }

  /** Takes the nearest value that the rules allow; a text that is no number changes nothing. */
  override set_value(value: string | number) {
    const text = String(value);
    const number = Number(text);
    if (text.trim() === '' || (this.allow_text && Number.isNaN(number))) {
      super.set_value(text);
    } else if (!Number.isNaN(number)) {
      const kept = constrain(number, this);
      super.set_value(kept === number ? text : kept);
    }
  }

  override load_value(value: string) {
    this.take_value(value);
  }

  protected override bind_input(input: HTMLInputElement) {
    super.bind_input(input);
    // The keys of some devices for numbers lack the minus.
    if (this.min >= 0 && !this.allow_text) input.inputMode = 'decimal';
  }

  protected override read_typed(text: string) {
    return this.allow_text ? text : read_typed_number(text);
  }

  protected override read_finished(text: string) {
    if (!this.allow_text) return finish_number(text) ?? this.value_before_editing;
    const number = to_usual_width(text);
    return Number.isNaN(Number(number)) ? text : number;
  }

  protected override get_hint(text: string) {
    const number = Number(text);
    return text === '' || Number.isNaN(number) || constrain(number, this) === number ? '' : describe_rules(this);
  }

  set_range(min: StoredBound, max: StoredBound) {
    this.set_constraints({ ...this.get_constraints(), min, max });
  }

  /** "true" lets values go round, as angles do. */
  set_mod(mod: string | null) {
    this.set_constraints({ ...this.get_constraints(), mod });
  }

  set_exceptions(exceptions: number[] | null) {
    this.set_extra_attributes({ exceptions: exceptions ?? [], allow_text: this.allow_text });
  }

  override get_constraints(): FieldConstraints {
    return {
      min: stored_bound(this.min),
      max: stored_bound(this.max),
      precision: String(this.precision),
      mod: this.mod,
    };
  }

  override set_constraints(constraints: FieldConstraints) {
    this.store(() => this.take_constraints(constraints));
  }

  override get_extra_attributes() {
    const { exceptions, allow_text } = this;
    return exceptions.length > 0 || allow_text
      ? { ...(exceptions.length > 0 && { exceptions }), ...(allow_text && { allow_text }) }
      : undefined;
  }

  override set_extra_attributes({ exceptions, allow_text }: Record<string, unknown>) {
    this.store(() => {
      this.exceptions = Array.isArray(exceptions) ? exceptions.map(Number) : [];
      this.allow_text = allow_text === true;
    });
  }

  private take_constraints({ min, max, precision, mod }: FieldNumberOptions) {
    this.min = bound_of(min, Number.NEGATIVE_INFINITY);
    this.max = bound_of(max, Number.POSITIVE_INFINITY);
    this.precision = bound_of(precision, 0);
    this.mod = mod === null || mod === undefined || mod === '' || mod === 'null' ? null : String(mod);
  }

  private store(change: () => void) {
    const block = this.source_block;
    if (!block) {
      change();
      return;
    }
    block.workspace.change(() => {
      change();
      block.touch();
    });
  }
}
