/**
 * A block as data: its shape (see `BlockShape`), where it hangs and what is stored of it. It knows no page element.
 *
 * Workspaces make blocks with `new_block`; a drawn workspace makes `BlockSvg`, a subclass, by overriding `make_block`.
 * A subclass draws nothing in its constructor: `touch` (stored data changed) and `redraw` (only the look changed) tell
 * it that it is out of date, so a block that is built and thrown away costs no drawing.
 *
 * Whatever changes stored data does it inside `workspace.change(...)` and calls `touch`.
 */

import type { BaseEvent } from '../change/events.ts';
import type { Field } from '../fields/field.ts';
import type { BlockVisibility } from '../interfaces.ts';
import { dom_to_text } from '../stored/xml_text.ts';
import { BlockShape } from './block_shape.ts';
import { COLLAPSED_INPUT, CollapsedText, describe_inputs, shorten } from './block_text.ts';
import type { Connection } from './connection.ts';
import type { Workspace } from './workspace.ts';

export class Block extends BlockShape {
  readonly id: string;
  readonly type: string;
  readonly workspace: Workspace;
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

  disposed = false;
  /** Options that an input's controller reads. */
  declare stash_opt?: Record<string, unknown>;

  // What definitions, mixins and mutators may bring.
  declare onchange?: (event: BaseEvent) => void;
  declare mutationToDom?: () => Element | null;
  declare domToMutation?: (element: Element) => void;
  /** Its `domToMutation` also changes a block that has a shape already. Others are built afresh, which ends their selection. */
  declare keeps_itself?: boolean;
  declare addMutation?: (value?: string) => void;
  declare removeMutation?: () => void;
  declare updateShape_?: () => void;
  declare itemCount_?: number;
  /** For a block that stands for others: it takes the kind of plug that its place in stored data needs. */
  declare fit_place?: (socket: Connection) => void;
  declare show_editor?: (set_value: (value: string) => void, value: string, field: Field) => void;

  /** Its text goes on with that of the block below: alone it would be the same on many scripts. */
  declare is_named_with_next?: boolean;

  /** Gives what is dragged in place of this block, which stays. */
  declare make_drag_copy?: () => Block;

  constructor(workspace: Workspace, type: string, id: string) {
    super();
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

  // Looking inside

  get_workspace() {
    return this.workspace;
  }

  get is_in_flyout() {
    return this.workspace.is_flyout;
  }

  // The blocks around this one are of its kind: a drawn workspace holds drawn blocks alone.

  get_children(): this[] {
    return this.get_child_connections().flatMap((connection) => (connection.targetBlock() as this | null) ?? []);
  }

  /** This block and everything that hangs on it, parents before children, in reading order. */
  get_descendants(_ordered = false): this[] {
    const blocks = [this];
    // The list grows while it is walked, so that a long script needs no deep recursion.
    const waiting = this.get_children().reverse();
    for (let block = waiting.pop(); block; block = waiting.pop()) {
      blocks.push(block);
      waiting.push(...block.get_children().reverse());
    }
    return blocks;
  }

  get_next_block(): this | null {
    return (this.next_connection?.targetBlock() ?? null) as this | null;
  }

  /** The underside of the last block of this stack; null when it ends in a cap. */
  get_last_connection(): Connection | null {
    let last = this.next_connection;
    for (let next = last?.targetBlock(); next; next = last?.targetBlock()) last = next.next_connection;
    return last;
  }

  /** The socket this block hangs in. */
  get_parent_connection(): Connection | null {
    return (this.output_connection ?? this.previous_connection)?.target_connection ?? null;
  }

  get parent_block(): this | null {
    return (this.get_parent_connection()?.source_block ?? null) as this | null;
  }

  get_root_block(): this {
    let root = this;
    for (let parent = root.parent_block; parent; parent = root.parent_block) root = parent;
    return root;
  }

  /** The block that has this one inside, not merely above it. */
  get_surround_parent(): this | null {
    let socket = this.get_parent_connection();
    while (socket && !socket.input) socket = socket.source_block.get_parent_connection();
    return (socket?.source_block ?? null) as this | null;
  }

  get_collapsed_surround_parent(): this | null {
    return this.find_around((block) => block.collapsed);
  }

  /** The nearest block around this one of which the test is true. */
  find_around(test: (block: this) => boolean): this | null {
    let around = this.get_surround_parent();
    while (around && !test(around)) around = around.get_surround_parent();
    return around;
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

  /** For code that has written `disabled` itself. */
  update_disabled() {
    this.touch();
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
    if (collapsed === this.collapsed) return;
    this.workspace.change(() => {
      if (collapsed) {
        this.append_dummy_input(COLLAPSED_INPUT).append_field(new CollapsedText());
      } else {
        this.remove_input(COLLAPSED_INPUT);
      }
      for (const input of this.inputList) input.visible = !collapsed || input.name === COLLAPSED_INPUT;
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
      for (const block of this.get_root_block().get_descendants()) block.set_visible(visibility);
    });
  }

  /**
   * The block as one line of text; `empty` stands for sockets and menus without content. With `max` the text is cut to
   * that length and ends in dots.
   */
  to_string(max?: number, empty = ''): string {
    const collapsed = this.get_input(COLLAPSED_INPUT)?.fieldRow[0];
    if (collapsed) return collapsed.get_text();
    const own = describe_inputs(this, empty);
    const next = this.is_named_with_next ? this.get_next_block() : null;
    const text = next ? `${own} ${next.to_string(undefined, empty)}` : own;
    return max === undefined ? text : shorten(text, max);
  }

  /** Only what is drawn knows what it covers. */
  move_beside(_other: Block) {}

  /** Takes the block out of its place; with `heal`, what hung below it closes the gap. */
  unplug(heal = false) {
    const socket = this.get_parent_connection();
    const below = heal ? this.next_connection?.target_connection : null;
    this.workspace.change(() => {
      below?.disconnect();
      socket?.disconnect();
      if (below && socket?.fits(below) && !socket.target_connection) socket.connect(below);
    });
  }

  /** Removes the block and everything that hangs on it; with `heal`, what hung below it stays. */
  dispose(heal = false) {
    if (this.disposed) return;
    this.workspace.change(() => {
      if (this.get_parent_connection() || heal) this.unplug(heal);
      for (const block of this.get_descendants()) block.discard();
    });
  }

  /** The last step of every removal; the drawn block takes its page elements away here. */
  discard() {
    this.disposed = true;
    this.workspace.forget_block(this);
  }
}
