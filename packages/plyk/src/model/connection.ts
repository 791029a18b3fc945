/**
 * One plug of a block. A value or statement input and the underside of a block hold a child; a block's output and its
 * upper side hang on a parent. `connect` and `disconnect` keep the rules that a child sees: a shadow steps aside for a
 * real block and comes back, what was below goes on below. `link` and `unlink` only tie and untie.
 */

import { CONNECTION_TYPE } from '../interfaces.ts';
import type { BlockConnection } from '../stored/block_data.ts';
import { spawn_shadow } from '../stored/build.ts';
import { dom_to_text, text_to_dom } from '../stored/xml_text.ts';
import { block_to_text } from '../stored/xml_write.ts';
import type { Block } from './block.ts';
import type { Input } from './input.ts';

const FITS: Record<CONNECTION_TYPE, CONNECTION_TYPE> = {
  [CONNECTION_TYPE.INPUT_VALUE]: CONNECTION_TYPE.OUTPUT_VALUE,
  [CONNECTION_TYPE.OUTPUT_VALUE]: CONNECTION_TYPE.INPUT_VALUE,
  [CONNECTION_TYPE.NEXT_STATEMENT]: CONNECTION_TYPE.PREVIOUS_STATEMENT,
  [CONNECTION_TYPE.PREVIOUS_STATEMENT]: CONNECTION_TYPE.NEXT_STATEMENT,
};

export class Connection {
  readonly source_block: Block;
  readonly type: CONNECTION_TYPE;
  /** The input this is the socket of; none for the four sides of the block itself. */
  readonly input: Input | undefined;
  target_connection: Connection | null = null;
  check: string[] | null = null;
  /** The shadow as XML text, stored with the parent. Undefined: none, or to be written again from the live shadow. */
  private shadow_text: string | undefined;

  constructor(source_block: Block, type: CONNECTION_TYPE, input?: Input) {
    this.source_block = source_block;
    this.type = type;
    this.input = input;
  }

  targetBlock(): Block | null {
    return this.target_connection?.source_block ?? null;
  }

  /** True for the side that holds a child. */
  is_superior() {
    return this.type === CONNECTION_TYPE.INPUT_VALUE || this.type === CONNECTION_TYPE.NEXT_STATEMENT;
  }

  set_check(types: string | string[] | null | undefined) {
    this.check = types ? (typeof types === 'string' ? [types] : types) : null;
  }

  /** Whether the two may be joined: the shapes match, and one side has no check or they share a type. */
  fits(other: Connection): boolean {
    if (FITS[this.type] !== other.type || this.source_block === other.source_block) return false;
    const { check } = this;
    return !check || !other.check || other.check.some((type) => check.includes(type));
  }

  /** How the child that hangs here is stored. */
  describe(): BlockConnection {
    const { input } = this;
    return input
      ? { type: 'input', input_type: input.type === 'statement' ? 'statement' : 'value', input_name: input.name }
      : { type: 'next' };
  }

  connect(other: Connection) {
    const [parent, child] = this.is_superior() ? [this, other] : [other, this];
    if (parent.target_connection === child) return;
    parent.source_block.workspace.change(() => {
      if (child.target_connection) child.disconnect();
      const displaced = parent.target_connection;
      if (displaced) parent.vacate();
      parent.link(child);
      if (displaced && !displaced.source_block.disposed) child.source_block.get_last_connection()?.take_over(displaced);
    });
  }

  /** Frees the child; the shadow that stood here before comes back. */
  disconnect() {
    const parent = this.is_superior() ? this : this.target_connection;
    const child = parent?.target_connection;
    if (!parent || !child) return;
    parent.source_block.workspace.change(() => {
      parent.set_free(child.source_block);
      parent.respawn_shadow();
    });
  }

  /** The block stays where it is, and as visible as the script that it was in. */
  private set_free(block: Block) {
    const place = block.get_location();
    const { visible } = block.get_root_block();
    this.unlink();
    block.move_to(place[0], place[1]);
    block.set_visible(visible);
  }

  link(child: Connection) {
    this.target_connection = child;
    child.target_connection = this;
    this.source_block.touch();
    child.source_block.touch();
  }

  unlink() {
    const child = this.target_connection;
    if (child) {
      this.target_connection = null;
      child.target_connection = null;
      this.source_block.touch();
      child.source_block.touch();
    }
  }

  /** The XML text of the shadow that shows while nothing covers this; undefined when there is none. */
  get_shadow_text(): string | undefined {
    const target = this.targetBlock();
    if (this.shadow_text === undefined && target?.is_shadow()) this.shadow_text = block_to_text(target);
    return this.shadow_text;
  }

  set_shadow_text(text: string | undefined) {
    this.shadow_text = text;
  }

  /** The live shadow changed: its text is written again when next asked for. */
  forget_shadow_text() {
    this.shadow_text = undefined;
  }

  get_shadow_dom(): Element | null {
    const text = this.get_shadow_text();
    return text ? text_to_dom(text) : null;
  }

  /** What the live shadow is to be from the next `respawn_shadow` on; null: none. */
  set_shadow_dom(element: Element | null) {
    const target = this.targetBlock();
    if (!element && target?.is_shadow()) this.vacate();
    this.shadow_text = element ? dom_to_text(element) : undefined;
    this.source_block.touch();
  }

  /** Puts the live shadow in place, or a new one in the place of the old; a block that covers it stays. */
  respawn_shadow() {
    const target = this.targetBlock();
    if (!this.shadow_text || (target && !target.is_shadow())) return;
    this.source_block.workspace.change(() => {
      this.vacate();
      const shadow = spawn_shadow(this.source_block.workspace, this.shadow_text ?? '');
      const plug = shadow.output_connection ?? shadow.previous_connection;
      if (plug) this.link(plug);
    });
  }

  /** Sends away what hangs here: a shadow for good, a block to stand on its own. */
  vacate() {
    const target = this.targetBlock();
    if (target?.is_shadow()) {
      this.get_shadow_text();
      this.unlink();
      target.dispose();
    } else if (target) {
      this.set_free(target);
    }
  }

  /** Hangs a displaced statement below; a displaced value stays where it was put. */
  private take_over(displaced: Connection) {
    if (this.fits(displaced) && !this.target_connection) this.link(displaced);
  }
}
