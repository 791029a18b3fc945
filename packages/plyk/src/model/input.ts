/*
 * Groups the fields of one stretch of a block and builds the socket that closes it, once, in the
 * constructor. Labels and other fields come in through insert_field_at, to which append_field
 * hands the end of the row, and go out through remove_field. Both report to the block with touch,
 * while the setters for check and alignment do not.
 */
import { Field } from '../fields/field.ts';
import { FieldLabel } from '../fields/field_label.ts';
import { CONNECTION_TYPE, InputType } from '../interfaces.ts';
import { array } from '../utils/array.ts';
import type { Block } from './block.ts';
import { Connection } from './connection.ts';

export type InputAlign = 'LEFT' | 'CENTRE' | 'RIGHT';

/** A stretch of a block's row: some fields, then a socket (none on a dummy input). */
export class Input {
  readonly type: InputType;
  readonly name: string;
  readonly source_block: Block;
  readonly fieldRow: Field[] = [];
  readonly connection: Connection | null;
  align: InputAlign = 'LEFT';
  visible = true;

  constructor(type: InputType, name: string, source_block: Block) {
    this.type = type;
    this.name = name;
    this.source_block = source_block;
    // A statement socket has the same type as the underside of a block; the input handed over here
    // is what lets Connection.describe tell them apart.
    this.connection =
      type === InputType.DUMMY
        ? null
        : new Connection(
            source_block,
            type === InputType.VALUE ? CONNECTION_TYPE.INPUT_VALUE : CONNECTION_TYPE.NEXT_STATEMENT,
            this,
          );
  }

  set_check(types: string | string[] | null | undefined): this {
    this.connection?.set_check(types);
    return this;
  }

  set_align(align: InputAlign): this {
    this.align = align;
    return this;
  }

  /** A text becomes a label; the empty text shows nothing. */
  append_field(field: Field | string, name?: string): this {
    this.insert_field_at(this.fieldRow.length, field, name);
    return this;
  }

  /**
   * A field keeps the name it already has unless one is given.
   */
  insert_field_at(index: number, field: Field | string, name?: string) {
    const added = field instanceof Field ? field : new FieldLabel({ text: field });
    if (name !== undefined) added.name = name;
    added.source_block = this.source_block;
    this.fieldRow.splice(index, 0, added);
    this.source_block.touch();
  }

  remove_field(name: string) {
    const field = this.fieldRow.find((one) => one.name === name);
    if (field) {
      array.remove(this.fieldRow, field);
      field.dispose();
      this.source_block.touch();
    }
  }

  /**
   * Disposes the fields alone; remove_input vacates the socket before it calls this.
   */
  dispose() {
    for (const field of this.fieldRow) field.dispose();
  }
}
