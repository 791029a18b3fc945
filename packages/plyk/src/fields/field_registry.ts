/** The kinds of fields that block definitions name. */
import type { BlockArgument } from '../definitions/definitions.ts';
import type { Field } from './field.ts';
import { FieldColour } from './field_colour.ts';
import { FieldDropdown, type MenuGenerator } from './field_dropdown.ts';
import { FieldIcon, FieldImage } from './field_image.ts';
import { FieldLabel, FieldLabelSerializable } from './field_label.ts';
import { FieldNumber } from './field_number.ts';
import { FieldTextInput } from './field_text_input.ts';

/** Fields are made with their argument record, message references filled in. */
type FieldClass = new (argument: never) => Field;

class FieldRegistry {
  private readonly kinds = new Map<string, (argument: BlockArgument) => Field>();

  register(kind: string, field_class: FieldClass) {
    this.kinds.set(kind, (argument) => new field_class(argument as never));
  }

  register_maker(kind: string, make: (argument: BlockArgument) => Field) {
    this.kinds.set(kind, make);
  }

  create(argument: BlockArgument): Field {
    const make = this.kinds.get(argument.type);
    if (!make) throw new Error(`Unknown field kind "${argument.type}"`);
    const field = make(argument);
    if (argument.name !== undefined) field.name = argument.name;
    return field;
  }
}

export const registry = new FieldRegistry();

const text_of = (value: unknown) => (value === undefined || value === null ? '' : String(value));

registry.register('field_label', FieldLabel);
registry.register('field_label_serializable', FieldLabelSerializable);
registry.register('field_input', FieldTextInput);
registry.register('field_number', FieldNumber);
registry.register('field_image', FieldImage);
registry.register('field_colour', FieldColour);
registry.register_maker(
  'field_icon',
  ({ src, width, height, alt, is_head }) =>
    new FieldIcon({
      src: text_of(src),
      width: Number(width),
      height: Number(height),
      opt_alt: text_of(alt),
      opt_is_head: is_head === true,
    }),
);
registry.register_maker(
  'field_dropdown',
  ({ options }) => new FieldDropdown({ menu_generator: options as MenuGenerator }),
);
registry.register_maker(
  'field_dropdown_advanced',
  ({ advanced_options, selected_index }) =>
    new FieldDropdown({
      menu_generator_advanced: advanced_options as MenuGenerator,
      selected_index: selected_index as number | (() => number),
    }),
);
