/**
 * A block as data: its shape (inputs, fields, connections) and what is stored of it. It knows no page element.
 *
 * Workspaces make blocks with `new_block`; a drawn workspace makes `BlockSvg`, a subclass, by overriding `make_block`.
 * A subclass draws nothing in its constructor: `touch` (stored data changed) and `redraw` (only the look changed) tell
 * it that it is out of date, so a block that is built and thrown away costs no drawing.
 *
 * Whatever changes stored data does it inside `workspace.change(...)` and calls `touch`.
 */
import { array } from './array.ts';
import { Connection } from './connection.ts';
import { type BlockDefinition, json_init } from './definitions.ts';
import type { BaseEvent } from './events.ts';
import type { Field } from './field.ts';
import { FieldImage } from './fields/field_image.ts';
import { FieldLabel } from './fields/field_label.ts';
import { Input } from './input.ts';
import { type BlockVisibility, CONNECTION_TYPE, InputType } from './interfaces.ts';
import type { Workspace } from './workspace.ts';
import { dom_to_text, escape_text } from './xml_text.ts';

/** The input that a collapsed block shows instead of its own. */
export const COLLAPSED_INPUT = '_TEMP_COLLAPSED_INPUT';

/** Follows what the hidden inputs say. */
class CollapsedText extends FieldLabel {
  override get_text() {
    return this.source_block?.describe() ?? '';
  }
}

export type InputPlace = number | string;

export class Block {
  readonly id: string;
  readonly type: string;
  readonly workspace: Workspace;
  inputList: Input[] = [];
  output_connection: Connection | null = null;
  previous_connection: Connection | null = null;
  next_connection: Connection | null = null;

  collapsed = false;
  disabled = false;
  deletable = true;
  movable = true;
  editable = true;
  visible: BlockVisibility = 'visible';
  /** Workspace units; means something only while the block has no parent. */
  protected location: [number, number] = [0, 0];
  protected comment: string | null = null;
  private shadow = false;

  inputs_inline = false;
  protected colour = '';
  tooltip = '';
  /** True once the block is complete. While it is built from data, its shape follows the data, shadows included. */
  rendered = false;
  disposed = false;
  /** Input name -> id that its shadow had, for inputs that come and go. */
  cache_id: Record<string, string> = {};
  /** Options that an input's controller reads. */
  declare stash_opt?: Record<string, unknown>;

  // What definitions, mixins and mutators may bring.
  declare onchange?: (event: BaseEvent) => void;
  declare mutationToDom?: () => Element | null;
  declare domToMutation?: (element: Element) => void;
  declare addMutation?: (value?: string) => void;
  declare removeMutation?: () => void;
  declare updateShape_?: () => void;
  declare itemCount_?: number;
  /** For a block that stands for others: it takes the kind of plug that its place in stored data needs. */
  declare fit_place?: (socket: Connection) => void;
  declare show_editor?: (set_value: (value: string) => void, value: string, field: Field) => void;

  /** Gives what is dragged in place of this block, which stays. */
  declare make_drag_copy?: () => Block;

  constructor(workspace: Workspace, type: string, id: string) {
    this.workspace = workspace;
    this.type = type;
    this.id = id;
  }

  // Telling that something changed

  /** The stored data of this block changed. */
  touch() {
    this.workspace.touch(this);
    if (this.shadow) {
      const socket = this.get_parent_connection();
      socket?.forget_shadow_text();
      socket?.source_block.touch();
    }
    this.redraw();
  }

  /** The look changed; a drawn block notes that it must be laid out again. */
  redraw() {}

  /** Draws at once; an undrawn block has nothing to do. */
  render(_with_parents = true) {}

  private set_stored<K extends 'collapsed' | 'disabled' | 'deletable' | 'movable' | 'editable' | 'visible'>(
    key: K,
    value: this[K],
  ) {
    if (this[key] !== value) {
      this.workspace.change(() => {
        this[key] = value;
        this.touch();
      });
    }
  }

  // Building the shape

  jsonInit(definition: BlockDefinition) {
    json_init(this, definition);
  }

  append_value_input(name: string, place?: InputPlace) {
    return this.append_input(InputType.VALUE, name, place);
  }

  append_statement_input(name: string, place?: InputPlace) {
    return this.append_input(InputType.STATEMENT, name, place);
  }

  append_dummy_input(name = '', place?: InputPlace) {
    return this.append_input(InputType.DUMMY, name, place);
  }

  /** A value input with a shadow of its own, given as XML text. */
  append_shadow_input(name: string, shadow_xml: string, place?: InputPlace) {
    const input = this.append_value_input(name, place);
    const id = this.cache_id[name];
    input.connection?.set_shadow_text(
      id ? shadow_xml.replace(/^<\w+/, (tag) => `${tag} id='${escape_text(id)}'`) : shadow_xml,
    );
    if (this.rendered) {
      input.connection?.respawn_shadow();
    }
    return input;
  }

  /** `place` is an index or the name of the input that is to follow; without one the input comes last. */
  private append_input(type: InputType, name: string, place?: InputPlace) {
    const input = new Input(type, name, this);
    this.inputList.splice(this.index_of_place(place), 0, input);
    this.touch();
    return input;
  }

  private index_of_place(place: InputPlace | undefined) {
    const index = typeof place === 'string' ? this.inputList.findIndex((input) => input.name === place) : (place ?? -1);
    return index < 0 ? this.inputList.length : index;
  }

  /** A shadow in the input goes with it, a block is set free. */
  remove_input(name: string) {
    const input = this.get_input(name);
    if (!input) {
      return;
    }
    this.workspace.change(() => {
      const child = input.connection?.targetBlock();
      if (child?.is_shadow()) {
        this.cache_id[name] = child.id;
        input.connection?.unlink();
        child.dispose();
      } else if (child) {
        const place = child.get_location();
        input.connection?.unlink();
        child.move_to(place[0], place[1]);
      }
      array.remove(this.inputList, input);
      input.dispose();
      this.touch();
    });
  }

  /** Without a next one the input goes to the end. */
  move_input_before(name: string, next_name?: string) {
    const input = this.get_input(name);
    if (input) {
      array.remove(this.inputList, input);
      this.inputList.splice(this.index_of_place(next_name), 0, input);
      this.touch();
    }
  }

  set_output(on: boolean, check?: string | string[] | null) {
    this.output_connection = this.side(this.output_connection, on, CONNECTION_TYPE.OUTPUT_VALUE, check);
  }

  set_previous_statement(on: boolean, check?: string | string[] | null) {
    this.previous_connection = this.side(this.previous_connection, on, CONNECTION_TYPE.PREVIOUS_STATEMENT, check);
  }

  set_next_statement(on: boolean, check?: string | string[] | null) {
    this.next_connection = this.side(this.next_connection, on, CONNECTION_TYPE.NEXT_STATEMENT, check);
  }

  private side(
    current: Connection | null,
    on: boolean,
    type: CONNECTION_TYPE,
    check: string | string[] | null | undefined,
  ) {
    if (!on) {
      current?.disconnect();
      return null;
    }
    const connection = current ?? new Connection(this, type);
    connection.set_check(check);
    this.redraw();
    return connection;
  }

  set_inputs_inline(inline: boolean) {
    this.inputs_inline = inline;
    this.redraw();
  }

  set_colour(colour: string) {
    this.colour = colour;
    this.redraw();
  }

  /** A CSS colour. */
  get_colour() {
    return this.colour;
  }

  set_tooltip(tooltip: string) {
    this.tooltip = tooltip;
  }

  // Looking inside

  get_workspace() {
    return this.workspace;
  }

  get is_in_flyout() {
    return this.workspace.is_flyout;
  }

  get_input(name: string): Input | null {
    return this.inputList.find((input) => input.name === name) ?? null;
  }

  get_input_target_block(name: string): Block | null {
    return this.get_input(name)?.connection?.targetBlock() ?? null;
  }

  get_field(name: string): Field | null {
    for (const input of this.inputList) {
      for (const field of input.fieldRow) {
        if (field.name === name) {
          return field;
        }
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

  /** Every socket that can hold a child: the inputs in order, then the underside. */
  get_child_connections(): Connection[] {
    const connections: Connection[] = [];
    for (const { connection } of this.inputList) {
      if (connection) {
        connections.push(connection);
      }
    }
    if (this.next_connection) {
      connections.push(this.next_connection);
    }
    return connections;
  }

  get_children(): Block[] {
    return this.get_child_connections().flatMap((connection) => connection.targetBlock() ?? []);
  }

  /** This block and everything that hangs on it, parents before children, in reading order. */
  get_descendants(_ordered = false): Block[] {
    const blocks: Block[] = [this];
    // The list grows while it is walked, so that a long script needs no deep recursion.
    const waiting: Block[] = this.get_children().reverse();
    for (let block = waiting.pop(); block; block = waiting.pop()) {
      blocks.push(block);
      waiting.push(...block.get_children().reverse());
    }
    return blocks;
  }

  get_next_block(): Block | null {
    return this.next_connection?.targetBlock() ?? null;
  }

  /** The underside of the last block of this stack; null when it ends in a cap. */
  get_last_connection(): Connection | null {
    let last = this.next_connection;
    for (let next = last?.targetBlock(); next; next = last?.targetBlock()) {
      last = next.next_connection;
    }
    return last;
  }

  /** The socket this block hangs in. */
  get_parent_connection(): Connection | null {
    return (this.output_connection ?? this.previous_connection)?.target_connection ?? null;
  }

  get parent_block(): Block | null {
    return this.get_parent_connection()?.source_block ?? null;
  }

  get_root_block(): Block {
    let root: Block = this;
    for (let parent = root.parent_block; parent; parent = root.parent_block) {
      root = parent;
    }
    return root;
  }

  /** The block that has this one inside, not merely above it. */
  get_surround_parent(): Block | null {
    let socket = this.get_parent_connection();
    while (socket && !socket.input) {
      socket = socket.source_block.get_parent_connection();
    }
    return socket?.source_block ?? null;
  }

  get_collapsed_surround_parent(): Block | null {
    let parent = this.get_surround_parent();
    while (parent && !parent.collapsed) {
      parent = parent.get_surround_parent();
    }
    return parent;
  }

  is_shadow() {
    return this.shadow;
  }

  /** Shadows can't be thrown away: they belong to their parent. */
  set_shadow(shadow: boolean) {
    this.shadow = shadow;
    this.deletable = !shadow;
  }

  /** Previews of a drop are drawn, they are no blocks. */
  is_insertion_marker() {
    return false;
  }

  is_deletable() {
    return this.deletable && !this.shadow;
  }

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

  // What is stored

  /** What the mutator writes, as XML text; empty without one. */
  get_mutation_text(): string {
    const mutation = this.mutationToDom?.();
    return mutation ? dom_to_text(mutation) : '';
  }

  /** Where the block is; one inside a stack answers with the stack's place, unless it is drawn. */
  get_location(): [number, number] {
    return this.get_root_block().location;
  }

  /** Scripts are ordered by place, and (0, 0) means "inside another block": a free block never sits there. */
  move_to(x: number, y: number) {
    this.set_location(x === 0 && y === 0 ? [1, 1] : [x, y]);
  }

  set_location(location: [number, number]) {
    this.workspace.change(() => {
      this.location = location;
      this.touch();
    });
  }

  set_disabled(disabled: boolean) {
    this.set_stored('disabled', disabled);
  }

  set_deletable(deletable: boolean) {
    this.set_stored('deletable', deletable);
  }

  set_movable(movable: boolean) {
    this.set_stored('movable', movable);
  }

  set_editable(editable: boolean) {
    this.set_stored('editable', editable);
  }

  set_visible(visibility: BlockVisibility) {
    this.set_stored('visible', visibility);
  }

  /** A collapsed block shows one line of text instead of its inputs. */
  set_collapsed(collapsed: boolean) {
    if (collapsed === this.collapsed) {
      return;
    }
    this.workspace.change(() => {
      if (collapsed) {
        this.append_dummy_input(COLLAPSED_INPUT).append_field(new CollapsedText());
      } else {
        this.remove_input(COLLAPSED_INPUT);
      }
      for (const input of this.inputList) {
        input.visible = !collapsed || input.name === COLLAPSED_INPUT;
      }
      this.set_stored('collapsed', collapsed);
    });
  }

  get_comment_text() {
    return this.comment;
  }

  set_comment_text(text: string | null) {
    if (text !== this.comment) {
      this.workspace.change(() => {
        this.comment = text;
        this.touch();
      });
    }
  }

  get_visibility(): BlockVisibility {
    return this.visible;
  }

  /** Shows or hides the whole stack that this block is part of. */
  set_chunk_visibility(visibility: BlockVisibility) {
    this.workspace.change(() => {
      for (const block of this.get_root_block().get_descendants()) {
        block.set_visible(visibility);
      }
    });
  }

  /** The block as one line of text; `empty` stands for sockets and menus without content. */
  to_string(max?: number, empty = ''): string {
    const text = this.get_input(COLLAPSED_INPUT)?.fieldRow[0]?.get_text() ?? this.describe(empty);
    return max !== undefined && text.length > max ? `${text.slice(0, Math.max(0, max - 3))}...` : text;
  }

  /** What the inputs say, whether they show or not. */
  describe(empty = ''): string {
    const pieces = this.inputList
      .filter(({ name }) => name !== COLLAPSED_INPUT)
      .flatMap(({ fieldRow, connection }) => [
        ...fieldRow.map((field) => (field instanceof FieldImage ? '' : field.get_text().trim())),
        ...(connection ? [connection.targetBlock()?.to_string(undefined, empty) ?? empty] : []),
      ]);
    return (
      pieces
        .filter((piece) => piece !== '')
        .join(' ')
        .trim() || '...'
    );
  }

  /** Takes the block out of its place; with `heal`, what hung below it closes the gap. */
  unplug(heal = false) {
    const socket = this.get_parent_connection();
    const below = heal ? this.next_connection?.target_connection : null;
    this.workspace.change(() => {
      below?.disconnect();
      socket?.disconnect();
      if (below && socket?.fits(below) && !socket.target_connection) {
        socket.connect(below);
      }
    });
  }

  /** Removes the block and everything that hangs on it; with `heal`, what hung below it stays. */
  dispose(heal = false) {
    if (this.disposed) {
      return;
    }
    this.workspace.change(() => {
      if (this.get_parent_connection() || heal) {
        this.unplug(heal);
      }
      for (const block of this.get_descendants()) {
        block.discard();
      }
    });
  }

  /** The last step of every removal; the drawn block takes its page elements away here. */
  discard() {
    this.disposed = true;
    this.workspace.forget_block(this);
  }
}
