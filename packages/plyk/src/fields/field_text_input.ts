import type { FieldValidator } from './field.ts';
import { EditableField } from './field_editable.ts';

type FieldTextInputOptions = { text?: string; validator?: FieldValidator; spellcheck?: boolean };

/** A text that the child types. */
export class FieldTextInput extends EditableField {
  override field_type = 'FieldTextInput';
  private readonly spellcheck: boolean;

  constructor({ text, validator, spellcheck = true }: FieldTextInputOptions = {}) {
    super(text, validator);
    this.spellcheck = spellcheck;
  }

  protected override bind_input(input: HTMLInputElement) {
    super.bind_input(input);
    input.spellcheck = this.spellcheck;
  }
}
