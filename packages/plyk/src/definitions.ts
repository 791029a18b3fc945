/**
 * Block definitions: `Blocks` holds them by type, `json_init` builds a block from a record, `extensions` are shared
 * members and set-up steps that records name, `registry` holds the kinds of fields that records name.
 */
import type { Block } from './block.ts';
import type { Field } from './field.ts';
import { FieldColour } from './fields/field_colour.ts';
import { FieldDropdown, type MenuGenerator } from './fields/field_dropdown.ts';
import { FieldIcon, FieldImage } from './fields/field_image.ts';
import { FieldLabel, FieldLabelSerializable } from './fields/field_label.ts';
import { FieldNumber } from './fields/field_number.ts';
import { FieldTextInput } from './fields/field_text_input.ts';
import type { InputAlign } from './input.ts';
import { resolve_messages } from './messages.ts';
import { shadows } from './shadows.ts';

export type BlockArgument = { type: string; name?: string } & Record<string, unknown>;

/** A block definition as data. Texts may hold "%{BKY_KEY}", filled in whenever a block is made. */
export type BlockDefinition = {
  type?: string;
  /** "%1" ... place the arguments. */
  message0?: string;
  args0?: BlockArgument[];
  previousStatement?: boolean | string | string[] | null;
  nextStatement?: boolean | string | string[] | null;
  output?: boolean | string | string[] | null;
  colour?: string;
  inputsInline?: boolean;
  extensions?: string[];
  mutator?: string;
  tooltip?: string;
};

/** A definition in code; every member but `init` is copied onto the block. */
export type BlockInit = { init(this: Block): void; [member: string]: unknown } & ThisType<Block>;

export type BlockRegistry = Record<string, BlockInit>;

/** Block type -> definition. The last one written wins; it is read whenever a block is made. */
export const Blocks: BlockRegistry = Object.create(null);

/** The records are read anew for each block, so extensions may still be added to them. */
export function define_blocks_with_json_array(definitions: (BlockDefinition & { type: string })[]) {
  for (const definition of definitions) {
    Blocks[definition.type] = {
      init() {
        this.jsonInit(definition);
      },
    };
  }
}

export function init_block(block: Block) {
  const definition = Blocks[block.type];
  if (!definition) {
    throw new Error(`Unknown block type "${block.type}" (block ${block.id})`);
  }
  add_members(block, definition);
  definition.init.call(block);
}

export type Members = object & ThisType<Block>;

/** Copies members onto a block. Several may bring `onchange`: all of them are called. */
function add_members(block: Block, members: Members) {
  for (const [key, added] of Object.entries(members)) {
    if (key === 'init') {
      continue;
    }
    const earlier = block.onchange;
    if (key === 'onchange' && earlier) {
      block.onchange = function (event) {
        earlier.call(this, event);
        (added as typeof earlier).call(this, event);
      };
    } else {
      (block as unknown as Record<string, unknown>)[key] = added;
    }
  }
}

type Extension = (block: Block) => void;

export class Extensions {
  private readonly by_name = new Map<string, Extension>();

  /** A step that runs on each new block that names it. */
  register(name: string, extension: (this: Block) => void) {
    this.by_name.set(name, (block) => extension.call(block));
  }

  register_mixin(name: string, members: Members) {
    this.by_name.set(name, (block) => add_members(block, members));
  }

  /** A mixin with `mutationToDom` (writes what changes the shape) and `domToMutation` (takes it). */
  register_mutator(name: string, members: Members) {
    this.register_mixin(name, members);
  }

  apply(name: string, block: Block) {
    const extension = this.by_name.get(name);
    if (!extension) {
      throw new Error(`Unknown extension "${name}" of block type "${block.type}"`);
    }
    extension(block);
  }
}

export const extensions = new Extensions();

/** Fields are made with their argument record, message references filled in. */
export type FieldClass = new (argument: never) => Field;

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
    if (!make) {
      throw new Error(`Unknown field kind "${argument.type}"`);
    }
    const field = make(argument);
    if (argument.name !== undefined) {
      field.name = argument.name;
    }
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

/** Builds a block: message and fields first, then the extensions, then the mutator. */
export function json_init(block: Block, definition: BlockDefinition) {
  if (definition.colour !== undefined) {
    block.set_colour(resolve_messages(definition.colour));
  }
  if (definition.inputsInline !== undefined) {
    block.set_inputs_inline(definition.inputsInline);
  }
  if (definition.tooltip !== undefined) {
    block.set_tooltip(resolve_messages(definition.tooltip));
  }
  place_arguments(block, resolve_messages(definition.message0 ?? ''), definition.args0 ?? []);
  set_side(definition.output, (check) => block.set_output(true, check));
  set_side(definition.previousStatement, (check) => block.set_previous_statement(true, check));
  set_side(definition.nextStatement, (check) => block.set_next_statement(true, check));
  for (const name of definition.extensions ?? []) {
    extensions.apply(name, block);
  }
  if (definition.mutator) {
    extensions.apply(definition.mutator, block);
  }
}

type Check = string | string[] | null;

/** True and null mean "anything fits"; false and absent mean that the side is closed. */
function set_side(value: boolean | Check | undefined, open: (check: Check) => void) {
  if (value !== undefined && value !== false) {
    open(value === true ? null : value);
  }
}

/** A message cut into texts and argument numbers. Messages repeat, so the pieces are kept. */
const pieces_by_message = new Map<string, (string | number)[]>();

function cut_message(message: string): (string | number)[] {
  let pieces = pieces_by_message.get(message);
  if (!pieces) {
    pieces = message
      .split(/(%\d+)/)
      .filter((piece) => piece.trim() !== '')
      .map((piece) => (/^%\d+$/.test(piece) ? Number(piece.slice(1)) - 1 : piece));
    pieces_by_message.set(message, pieces);
  }
  return pieces;
}

function place_arguments(block: Block, message: string, args: BlockArgument[]) {
  const pieces = cut_message(message);
  let row: Field[] = [];
  const placed = new Set<number>();
  const place = (index: number) => {
    const argument = args[index];
    if (!argument || placed.has(index)) {
      return;
    }
    placed.add(index);
    if (argument.type.startsWith('input_')) {
      append_input(block, argument, row);
      row = [];
    } else {
      row.push(registry.create(resolve_argument(argument)));
    }
  };
  for (const piece of pieces) {
    if (typeof piece === 'number') {
      place(piece);
    } else {
      row.push(new FieldLabel({ text: piece }));
    }
  }
  // Some messages do not name every argument; their blocks must still load.
  args.forEach((_argument, index) => {
    place(index);
  });
  if (row.length > 0) {
    append_input(block, { type: 'input_dummy' }, row);
  }
}

function append_input(block: Block, argument: BlockArgument, row: Field[]) {
  const name = argument.name ?? '';
  const input =
    argument.type === 'input_statement'
      ? block.append_statement_input(name)
      : argument.type === 'input_dummy'
        ? block.append_dummy_input(name)
        : block.append_value_input(name);
  for (const field of row) {
    input.append_field(field);
  }
  input.set_check(argument.check as Check | undefined);
  if (argument.align) {
    input.set_align(argument.align as InputAlign);
  }
  const shadow =
    argument.type === 'input_shadow'
      ? shadows[text_of(argument.field_type)]?.(text_of(argument.default_text))
      : (argument.default_shadow as string | undefined);
  if (shadow) {
    input.connection?.set_shadow_text(shadow);
  }
}

function resolve_argument(argument: BlockArgument): BlockArgument {
  const resolved = { ...argument };
  for (const key of ['text', 'src', 'width', 'height', 'alt', 'colour']) {
    const value = resolved[key];
    if (typeof value === 'string') {
      resolved[key] = resolve_messages(value);
    }
  }
  return resolved;
}
