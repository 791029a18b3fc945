import { ChangeEvent } from './change/events.ts';
import { css_text } from './drawing/css.ts';
import { FieldColour } from './fields/field_colour.ts';
import { FieldDropdown } from './fields/field_dropdown.ts';
import { FieldIcon, FieldImage } from './fields/field_image.ts';
import { FieldLabelSerializable } from './fields/field_label.ts';
import { MutationAddButton, MutationRemoveButton } from './fields/field_mutation.ts';
import { FieldNumber } from './fields/field_number.ts';
import { FieldTextInput } from './fields/field_text_input.ts';

/** What block definitions make fields and events with: `new (di_container.get(BINDING.FieldImage))({ src })`. */
const bindings = {
  /** The style sheet of everything drawn, for images that must stand alone. */
  css_text,
  ChangeEvent,
  FieldColour,
  FieldDropdown,
  FieldIcon,
  FieldImage,
  FieldLabelSerializable,
  FieldNumber,
  FieldTextInput,
  MutationAddButton,
  MutationRemoveButton,
};

type Bindings = typeof bindings;

export const BINDING = Object.fromEntries(Object.keys(bindings).map((name) => [name, name])) as {
  [Name in keyof Bindings]: Name;
};

export const di_container = {
  get<Name extends keyof Bindings>(name: Name): Bindings[Name] {
    return bindings[name];
  },
};
