import { EditableField } from './field_editable.ts';

/** A text that the child types. */
export class FieldTextInput extends EditableField {
  override field_type = 'FieldTextInput';
  spellcheck = true;

  protected override bind_input(input: HTMLInputElement) {
    super.bind_input(input);
    input.spellcheck = this.spellcheck;
  }

  set_spellcheck(on: boolean) {
    this.spellcheck = on;
  }
}
