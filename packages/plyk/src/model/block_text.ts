/** What a block says, as one line of text. */

import type { Field } from '../fields/field.ts';
import { FieldLabel } from '../fields/field_label.ts';
import type { Block } from './block.ts';

/** The input that a collapsed block shows instead of its own. */
export const COLLAPSED_INPUT = '_TEMP_COLLAPSED_INPUT';

const COLLAPSED_LENGTH = 30;

/** Follows what the hidden inputs say. */
export class CollapsedText extends FieldLabel {
  override get_text() {
    return this.source_block ? describe_inputs(this.source_block, '') : '';
  }

  /** The dots say that there is more than the block shows. */
  protected override get_shown_text() {
    return `${[...this.get_text()].slice(0, COLLAPSED_LENGTH).join('').trimEnd()} …`;
  }
}

/** What the inputs say, whether they show or not; `empty` stands for sockets and menus without content. */
export function describe_inputs(block: Block, empty: string): string {
  const pieces: string[] = [];
  for (const { name, fieldRow, connection } of block.inputList) {
    if (name === COLLAPSED_INPUT) continue;
    pieces.push(...fieldRow.filter((field) => !field.is_image).map((field) => read_field(field, empty)));
    if (connection) pieces.push(connection.targetBlock()?.to_string(undefined, empty) ?? empty);
  }
  return pieces.filter((piece) => piece !== '').join(' ') || '...';
}

const read_field = (field: Field, empty: string) =>
  field.field_type === 'FieldDropdown' && field.get_value() === '' ? empty : field.get_text().trim();

/** The beginning of a text, with a mark that there may be more. */
export const shorten = (text: string, max: number) => `${text.slice(0, Math.max(0, max - 3))}...`;
