import type { ReferenceKind } from '#document/references/entity_reference_fields.ts';
import type { MenuGenerator } from '#plyk';
import type { Argument, MenuRecord } from './block_table.ts';

// What stands in an input: XML of shadows.

const shadow = (type: string, field = '') => `<shadow type="${type}">${field}</shadow>`;

/** `limits`: "minimum,maximum,precision,wrap flag"; parts may be empty or missing. */
const number_field = (value: number, limits: string, more: string) =>
  `<field name="NUM"${limits && ` constraints="${limits}"`}${more && ` ${more}`}>${value}</field>`;

export const number_shadow = (value: number, limits = '', more = '') =>
  shadow('math_number', number_field(value, limits, more));

export const text_shadow = (text: string) => shadow('text', `<field name="TEXT">${text}</field>`);

/** A menu that can be covered by a value, such as the sounds. */
export const picker_shadow = shadow;

export const EMPTY_CONDITION = '<empty type="logic_empty"><field name="BOOL"></field></empty>';

/** What the child may say with: anything but a list. */
export const WORDS = ['Number', 'String', 'Boolean'];
export const ANYTHING = [...WORDS, 'Array'];

// Inputs

export const value = (name: string, check?: string | string[], content = ''): Argument => ({
  type: 'input_value',
  name,
  ...(check && { check }),
  toolbox: content && `<value name="${name}">${content}</value>`,
});

export const number = (name: string, start: number, limits?: string, more?: string) =>
  value(name, 'Number', number_shadow(start, limits, more));

/** A number that is also set with a dial or a slider. */
export const dial = (name: string, start: number, limits = '', more = ''): Argument => ({
  ...value(name, 'Number', shadow('controller_shadow', number_field(start, limits, more))),
  default_shadow: shadow('controller_shadow'),
});

export const words = (name: string, start: string, check = WORDS) => value(name, check, text_shadow(start));

export const condition = (name: string) => value(name, 'Boolean', EMPTY_CONDITION);

/** The place for the blocks inside. */
export const body: Argument = { type: 'input_statement', name: 'DO' };

/** The end of the row before `body`. */
export const row_end: Argument = { type: 'input_dummy' };

// Fields

/** A menu whose entries do not depend on the project. */
export const menu = (name: string, options: MenuGenerator, picker?: MenuRecord['picker']): Argument => ({
  type: 'field_dropdown',
  name,
  options,
  ...(picker && { menu: { picker } }),
});

/**
 * A menu of things of the project: `kind` says which, so that scripts can be searched for them and the toolbox keeps up
 * with them. `selected_index` is the entry that a new block shows, the first one if absent.
 */
export const project_menu = (
  name: string,
  kind: ReferenceKind | ReferenceKind[],
  advanced_options: MenuGenerator,
  selected_index?: number | (() => number),
): Argument => ({
  type: 'field_dropdown_advanced',
  name,
  advanced_options,
  selected_index,
  menu: { names: [kind].flat() },
});

export const colour_field = (name: string): Argument => ({ type: 'field_colour', name, colour: '#cc66cc' });

/** The image at the head of a hat; `key` is that of its URL. */
export const head_icon_field = (key: string): Argument => ({
  type: 'field_icon',
  is_head: true,
  src: `%{BKY_${key}}`,
  width: 38,
  height: 38,
  alt: '*',
});

export const block_image_field = (key: string): Argument => ({
  type: 'field_image',
  src: `%{BKY_${key}}`,
  width: '%{BKY_BLOCK_TYPE_ICON_WIDTH}',
  height: '%{BKY_BLOCK_TYPE_ICON_WIDTH}',
});
