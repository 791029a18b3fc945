/** Builds a block from its definition as data. */

import type { Field } from '../fields/field.ts';
import { FieldLabel } from '../fields/field_label.ts';
import { registry } from '../fields/field_registry.ts';
import type { Block } from '../model/block.ts';
import type { InputAlign } from '../model/input.ts';
import type { BlockArgument, BlockDefinition } from './definitions.ts';
import { extensions } from './extensions.ts';
import { resolve_messages } from './messages.ts';
import { shadows } from './shadows.ts';

/** Builds a block: message and fields first, then the extensions, then the mutator. */
export function json_init(block: Block, definition: BlockDefinition) {
  if (definition.colour !== undefined) block.set_colour(resolve_messages(definition.colour));
  if (definition.inputsInline !== undefined) block.set_inputs_inline(definition.inputsInline);
  if (definition.tooltip !== undefined) block.set_tooltip(resolve_messages(definition.tooltip));
  // References are filled in before the message is cut, so a translation may put %1 and %2 in
  // another order.
  place_arguments(block, resolve_messages(definition.message0 ?? ''), definition.args0 ?? []);
  set_side(definition.output, (check) => block.set_output(true, check));
  set_side(definition.previousStatement, (check) => block.set_previous_statement(true, check));
  set_side(definition.nextStatement, (check) => block.set_next_statement(true, check));
  // An unknown name throws and stops the build. Members of a later extension replace earlier ones
  // of the same name, except onchange.
  for (const name of definition.extensions ?? []) extensions.apply(name, block);
  if (definition.mutator) extensions.apply(definition.mutator, block);
}

type Check = string | string[] | null;

/** True and null mean "anything fits"; false and absent mean that the side is closed. */
function set_side(value: boolean | Check | undefined, open: (check: Check) => void) {
  if (value !== undefined && value !== false) open(value === true ? null : value);
}

/** A message cut into texts and argument numbers. Messages repeat, so the pieces are kept. */
const pieces_by_message = new Map<string, (string | number)[]>();

/**
 * The group in the pattern keeps the markers when splitting: "%1 set to %2 %" becomes 0, " set to
 * ", 1, " %". Blank pieces drop out. Callers share the kept array and must not change it.
 */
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

/**
 * Fields and labels gather in row until an input comes and takes them, so a label stands in front
 * of the socket that follows it.
 */
function place_arguments(block: Block, message: string, args: BlockArgument[]) {
  const pieces = cut_message(message);
  let row: Field[] = [];
  const placed = new Set<number>();
  const place = (index: number) => {
    const argument = args[index];
    // Ignores a number without an argument, such as %3 with two arguments, and a second mention,
    // which would add the same input twice.
    if (!argument || placed.has(index)) return;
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
  // Fields after the last input still need an input to sit in: the message "walk" alone becomes
  // one label in a dummy input.
  if (row.length > 0) append_input(block, { type: 'input_dummy' }, row);
}

function append_input(block: Block, argument: BlockArgument, row: Field[]) {
  const name = argument.name ?? '';
  const input =
    argument.type === 'input_statement'
      ? block.append_statement_input(name)
      : argument.type === 'input_dummy'
        ? block.append_dummy_input(name)
        : block.append_value_input(name);
  for (const field of row) input.append_field(field);
  input.set_check(argument.check as Check | undefined);
  if (argument.align) input.set_align(argument.align as InputAlign);
  const shadow =
    argument.type === 'input_shadow'
      ? shadows[String(argument.field_type)]?.(String(argument.default_text ?? ''))
      : (argument.default_shadow as string | undefined);
  // An unknown field_type has no maker and gives undefined, so the input stays without a shadow.
  if (shadow) input.connection?.set_shadow_text(shadow);
}

function resolve_argument(argument: BlockArgument): BlockArgument {
  // A copy, because the definition is read again for each block: texts written into it would stay
  // fixed when Msg changes.
  const resolved = { ...argument };
  for (const key of ['text', 'src', 'width', 'height', 'alt', 'colour']) {
    const value = resolved[key];
    if (typeof value === 'string') resolved[key] = resolve_messages(value);
  }
  return resolved;
}
