import type { FieldConstraints } from '../block_data.ts';
import type { FieldValidator } from '../field.ts';
import { EditableField } from './field_editable.ts';

export type FieldNumberOptions = {
  value?: string | number;
  min?: number | string | null;
  max?: number | string | null;
  precision?: number | string | null;
  mod?: boolean | string | number | null;
};

const bound_of = (value: unknown, none: number) => {
  const number = value === null || value === undefined || value === '' ? Number.NaN : Number(value);
  return Number.isNaN(number) ? none : number;
};

const stored_bound = (bound: number) => (Number.isFinite(bound) ? String(bound) : 'null');

/** A number, kept as the text that was typed. */
export class FieldNumber extends EditableField {
  override field_type = 'FieldNumber';
  min = Number.NEGATIVE_INFINITY;
  max = Number.POSITIVE_INFINITY;
  /** Values are rounded to multiples of it; 0 leaves them. */
  precision = 0;
  /** "true" wraps a value that leaves the range round to its other end, as angles do. */
  mod: string | null = null;
  /** Values that are taken although they lie outside the range. */
  exceptions: number[] = [];
  allow_text = false;

  constructor(options: FieldNumberOptions = {}, validator?: FieldValidator) {
    super(String(options.value ?? 0), validator);
    this.take_constraints(options);
  }

  override set_value(value: string | number) {
    super.set_value(this.constrain(String(value)));
  }

  override load_value(value: string) {
    this.take_value(value);
  }

  /** Half a number shows, but counts only when it is whole and allowed. */
  protected override take_typed(text: string) {
    if (this.constrain(text) === text) this.set_value(text);
    else this.set_text(text);
  }

  protected override read_finished(text: string) {
    const is_number = text.trim() !== '' && !Number.isNaN(Number(text));
    return is_number || this.allow_text ? text : this.value_before_editing;
  }

  /** The nearest value that the constraints allow; an empty or unfinished text stays for the editor to judge. */
  constrain(text: string): string {
    const number = Number(text);
    if (text.trim() === '' || Number.isNaN(number)) {
      return this.allow_text || text.trim() === '' ? text : this.value_;
    }
    if (this.exceptions.includes(number)) {
      return text;
    }
    let kept = number;
    if (this.mod === 'true' && Number.isFinite(this.min) && Number.isFinite(this.max) && this.max > this.min) {
      if (kept < this.min || kept > this.max) {
        const span = this.max - this.min;
        kept = this.min + ((((kept - this.min) % span) + span) % span);
      }
    } else {
      kept = Math.min(this.max, Math.max(this.min, kept));
    }
    if (this.precision > 0) {
      // Rounded again by the digits of the precision, or 0.1 steps would show 0.30000000000000004.
      const digits = Math.min(20, (String(this.precision).split('.')[1] ?? '').length);
      kept = Number((Math.round(kept / this.precision) * this.precision).toFixed(digits));
    }
    return kept === number ? text : String(kept);
  }

  set_range(min: number | null, max: number | null) {
    this.set_constraints({ min, max, precision: this.precision, mod: this.mod });
  }

  set_precision(precision: number | null) {
    this.set_constraints({ min: this.min, max: this.max, precision, mod: this.mod });
  }

  set_mod(mod: string | null) {
    this.set_constraints({ min: this.min, max: this.max, precision: this.precision, mod });
  }

  set_exceptions(exceptions: number[] | null) {
    this.set_extra_attributes({ exceptions: exceptions ?? [], allow_text: this.allow_text });
  }

  set_allow_text(allow_text: boolean) {
    this.set_extra_attributes({ exceptions: this.exceptions, allow_text });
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
