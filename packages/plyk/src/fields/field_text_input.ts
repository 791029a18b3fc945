import { EditableField } from './field_editable.ts';

/** A text that the child types. */
export class FieldTextInput extends EditableField {
  override field_type = 'FieldTextInput';
  spellcheck = true;

  set_spellcheck(on: boolean) {
    this.spellcheck = on;
  }
}
