import { Field } from '../field.ts';

/** A text that the child types. */
export class FieldTextInput extends Field {
  override field_type = 'FieldTextInput';
  spellcheck = true;

  set_spellcheck(on: boolean) {
    this.spellcheck = on;
  }
}
