/** What a block is made of: inputs in their order, a plug on each open side, colour and tooltip. */

import type { BlockDefinition } from '../definitions/definitions.ts';
import { json_init } from '../definitions/json_init.ts';
import { block_color } from '../drawing/theme.ts';
import type { Field } from '../fields/field.ts';
import { CONNECTION_TYPE, InputType } from '../interfaces.ts';
import { dom_to_text, text_to_dom } from '../stored/xml_text.ts';
import { array } from '../utils/array.ts';
import type { Block } from './block.ts';
import { Connection } from './connection.ts';
import { Input } from './input.ts';

/** An index, or the name of the input that is to follow. */
type InputPlace = number | string;

/** What a block says of itself; a function is asked each time. */
type Tooltip = string | (() => string);

type Check = string | string[] | null;

/** Blocks without a colour of their own are plain values. */
const PLAIN_VALUE = block_color('TEXTS_HUE').fill;

function with_id(shadow_xml: string, id: string) {
  const shadow = text_to_dom(shadow_xml);
  shadow.setAttribute('id', id);
  return dom_to_text(shadow);
}

export abstract class BlockShape {
  inputList: Input[] = [];
  output_connection: Connection | null = null;
  previous_connection: Connection | null = null;
  next_connection: Connection | null = null;
  /** Whether the inputs stand in one row. */
  inputs_inline = false;
  private tooltip: Tooltip = '';
  protected colour = PLAIN_VALUE;
  /** True once the block is complete. While it is built from data, its shape follows the data, shadows included. */
  rendered = false;
  /** Input name -> id that its shadow had, for inputs that come and go. */
  cache_id: Record<string, string> = {};

  jsonInit(this: Block, definition: BlockDefinition) {
    json_init(this, definition);
  }

  // Inputs. Without a place a new one comes last.

  append_value_input(this: Block, name: string, place?: InputPlace) {
    return this.append_input(InputType.VALUE, name, place);
  }

  append_statement_input(this: Block, name: string, place?: InputPlace) {
    return this.append_input(InputType.STATEMENT, name, place);
  }

  append_dummy_input(this: Block, name = '', place?: InputPlace) {
    return this.append_input(InputType.DUMMY, name, place);
  }

  /** A value input with a shadow of its own, given as XML text. */
  append_shadow_input(this: Block, name: string, shadow_xml: string, place?: InputPlace) {
    const input = this.append_value_input(name, place);
    const former_id = this.cache_id[name];
    input.connection?.set_shadow_text(former_id ? with_id(shadow_xml, former_id) : shadow_xml);
    if (this.rendered) input.connection?.respawn_shadow();
    return input;
  }

  protected append_input(this: Block, type: InputType, name: string, place?: InputPlace) {
    const input = new Input(type, name, this);
    input.visible = !this.collapsed;
    this.inputList.splice(this.index_of_place(place), 0, input);
    this.touch();
    return input;
  }

  protected index_of_place(place: InputPlace | undefined) {
    const index = typeof place === 'string' ? this.inputList.findIndex((input) => input.name === place) : (place ?? -1);
    return index < 0 ? this.inputList.length : index;
  }

  /** A shadow in the input goes with it, a block is set free. */
  remove_input(this: Block, name: string) {
    const input = this.get_input(name);
    if (!input) return;
    this.workspace.change(() => {
      const shadow_id = input.connection?.get_shadow_dom()?.getAttribute('id');
      if (shadow_id) this.cache_id[name] = shadow_id;
      input.connection?.vacate();
      array.remove(this.inputList, input);
      input.dispose();
      this.touch();
    });
  }

  /** Without a next one the input goes to the end. */
  move_input_before(this: Block, name: string, next_name?: string) {
    const input = this.get_input(name);
    if (input) {
      array.remove(this.inputList, input);
      this.inputList.splice(this.index_of_place(next_name), 0, input);
      this.touch();
    }
  }

  get_input(name: string): Input | null {
    return this.inputList.find((input) => input.name === name) ?? null;
  }

  get_input_target_block(name: string): this | null {
    return (this.get_input(name)?.connection?.targetBlock() ?? null) as this | null;
  }

  // Fields

  get_field(name: string): Field | null {
    for (const { fieldRow } of this.inputList) {
      for (const field of fieldRow) {
        if (field.name === name) return field;
      }
    }
    return null;
  }

  get_field_value(name: string): string | null {
    return this.get_field(name)?.get_value() ?? null;
  }

  set_field_value(name: string, value: string) {
    this.get_field(name)?.set_value(value);
  }

  // The sides

  set_output(this: Block, on: boolean, check?: Check) {
    this.output_connection = this.side(this.output_connection, on, CONNECTION_TYPE.OUTPUT_VALUE, check);
  }

  set_previous_statement(this: Block, on: boolean, check?: Check) {
    this.previous_connection = this.side(this.previous_connection, on, CONNECTION_TYPE.PREVIOUS_STATEMENT, check);
  }

  set_next_statement(this: Block, on: boolean, check?: Check) {
    this.next_connection = this.side(this.next_connection, on, CONNECTION_TYPE.NEXT_STATEMENT, check);
  }

  /** Opens a side, or closes it and sets free what hung there. */
  protected side(this: Block, plug: Connection | null, on: boolean, type: CONNECTION_TYPE, check?: Check) {
    this.touch();
    if (!on) {
      plug?.disconnect();
      return null;
    }
    const opened = plug ?? new Connection(this, type);
    opened.set_check(check);
    return opened;
  }

  /** Every socket that can hold a child: the inputs in order, then the underside. */
  get_child_connections(): Connection[] {
    const connections: Connection[] = [];
    for (const { connection } of this.inputList) {
      if (connection) connections.push(connection);
    }
    if (this.next_connection) connections.push(this.next_connection);
    return connections;
  }

  /** Whether blocks can stand inside. */
  is_wrap_shape() {
    return this.inputList.some((input) => input.type === InputType.STATEMENT);
  }

  /** A hat: scripts begin with it. */
  is_starting_block() {
    return !this.output_connection && !this.previous_connection && (!!this.next_connection || this.is_wrap_shape());
  }

  /** Number of else branches of an if block (0 or 1). */
  get_else_count() {
    return this.get_input('ELSE') ? 1 : 0;
  }

  // Looks

  set_inputs_inline(this: Block, inline: boolean) {
    this.inputs_inline = inline;
    this.redraw();
  }

  set_colour(this: Block, colour: string) {
    this.colour = colour;
    this.redraw();
  }

  /** A CSS colour. */
  get_colour() {
    return this.colour;
  }

  set_tooltip(tooltip: Tooltip) {
    this.tooltip = tooltip;
  }

  /** A shadow without a tooltip speaks for the block it sits in. */
  get_tooltip(this: Block): string {
    const text = typeof this.tooltip === 'function' ? this.tooltip() : this.tooltip;
    return text || (this.is_shadow() && this.parent_block?.get_tooltip()) || '';
  }
}
