import { Field } from './field.ts';

/** A plain text on a block. */
export class FieldLabel extends Field {
  override field_type = 'FieldLabel';
  override serializable = false;

  constructor({ text }: { text?: string } = {}) {
    super(text);
  }
}

/** A text that the block's data decides, stored under the field's name. */
export class FieldLabelSerializable extends FieldLabel {
  override serializable = true;
}
