import { Field } from '../field.ts';

export type FieldColourOptions = { colour?: string };

/** A colour patch; the value is a CSS colour. */
export class FieldColour extends Field {
  override field_type = 'FieldColour';

  constructor({ colour = '#ff0000' }: FieldColourOptions = {}) {
    super(colour);
  }
}
