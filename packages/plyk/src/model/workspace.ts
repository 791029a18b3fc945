/**
 * A set of blocks with its listeners and undo history; it draws nothing. `WorkspaceSvg` extends it: `make_block` gives
 * the drawn kind of block, `forget_block` and `touch` tell it what to draw again.
 *
 * `change(fn)` is the one way to edit. See `change.ts` for what follows from it.
 */

import { forget_workspace, type Patch, touch, transaction, undo } from '../change/change.ts';
import { events } from '../change/event_service.ts';
import type { BaseEvent } from '../change/events.ts';
import { init_block } from '../definitions/definitions.ts';
import type { BlockEventType } from '../interfaces.ts';
import { WorkspaceComment } from '../notes/workspace_comment.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import type { BlockEntries } from '../stored/build.ts';
import type { BlockEntry } from '../stored/record.ts';
import { gen_uid } from '../utils/uid.ts';
import { Block } from './block.ts';

type ChangeListener = (event: BaseEvent) => void;
type PatchListener = (patch: Patch) => void;

export type UndoStep = {
  patch: Patch;
  group: string | undefined;
  /** Where an edit that scrolls has found and left the view. */
  view?: Record<'before' | 'after', { x: number; y: number }>;
};

type WorkspaceOptions = { id?: string };

export class Workspace {
  readonly id: string;
  readonly is_flyout: boolean = false;
  /** Longer texts are cut where they are drawn; their values stay whole. */
  field_max_length = 100;
  protected readonly blocks = new Map<string, Block>();
  protected readonly comments = new Map<string, WorkspaceComment>();

  /**
   * The blocks as they were after the last transaction, in the stored form: what the document holds. Records are
   * replaced, never changed.
   */
  data: BlockDataJson = { blocks: {}, connections: {}, comments: {} };
  /** Blocks and comments that may differ from `data`. */
  readonly touched = new Set<string>();
  /** Stored forms that blocks were just brought into; they count as written, whatever the block would write. */
  readonly given = new Map<string, BlockEntry | undefined>();

  /** Blocks could not be built just as they were stored: their definition has changed. The next edit stores them again. */
  differs_from_stored = false;

  /** Gives the blocks that have to change with those of an edit, an undo or a redo. */
  follow: (patch: Patch) => BlockEntries = () => new Map();

  private undo_stack: UndoStep[] = [];
  private redo_stack: UndoStep[] = [];
  private readonly listeners = new Set<ChangeListener>();
  private readonly listeners_by_type = new Map<string, Set<ChangeListener>>();
  private readonly patch_listeners = new Set<PatchListener>();

  constructor({ id = gen_uid() }: WorkspaceOptions = {}) {
    this.id = id;
    events.workspaces.set(id, this);
  }

  // Editing

  /** Runs an edit. What it changed is compared, recorded and reported when the outermost edit ends. */
  change<T>(edit: () => T): T {
    return transaction(edit);
  }

  /** Notes that a block or comment may have changed. */
  touch(element: Block | WorkspaceComment) {
    touch(this, element.id);
  }

  /** An empty block of a type, with the start values of its fields. An unknown type is an error. */
  new_block(type: string, id: string = gen_uid()): Block {
    if (this.blocks.has(id)) throw new Error(`Block ${id} exists already`);
    return this.change(() => {
      const block = this.make_block(type, id);
      this.blocks.set(id, block);
      try {
        init_block(block);
      } catch (error) {
        this.blocks.delete(id);
        throw error;
      }
      this.touch(block);
      return block;
    });
  }

  protected make_block(type: string, id: string): Block {
    return new Block(this, type, id);
  }

  forget_block(block: Block) {
    this.blocks.delete(block.id);
    if (this.data.blocks[block.id]) {
      this.touch(block);
    } else {
      // Never stored: a scratch block leaves no trace.
      this.touched.delete(block.id);
      this.given.delete(block.id);
    }
  }

  new_comment(id: string = gen_uid()): WorkspaceComment {
    return this.change(() => {
      const comment = this.make_comment(id);
      this.comments.set(id, comment);
      this.touch(comment);
      return comment;
    });
  }

  protected make_comment(id: string): WorkspaceComment {
    return new WorkspaceComment(this, id);
  }

  forget_comment(comment: WorkspaceComment) {
    this.comments.delete(comment.id);
    this.touch(comment);
  }

  /** Removes everything. */
  clear() {
    this.change(() => {
      for (const block of this.get_top_blocks()) block.dispose();
      for (const comment of this.get_comments()) comment.dispose();
    });
    this.differs_from_stored = false;
  }

  dispose() {
    events.without(() => this.clear());
    this.listeners.clear();
    this.listeners_by_type.clear();
    this.patch_listeners.clear();
    events.workspaces.delete(this.id);
    forget_workspace(this);
  }

  // Looking inside

  get_block_by_id(id: string): Block | null {
    return this.blocks.get(id) ?? null;
  }

  get_all_blocks(): Block[] {
    return [...this.blocks.values()];
  }

  /** Blocks without a parent; `ordered` from top to bottom as they lie. */
  get_top_blocks(ordered = false): Block[] {
    const tops = this.get_all_blocks().filter((block) => !block.get_parent_connection());
    return ordered
      ? tops
          .map((block) => ({ block, at: block.get_location() }))
          .sort((a, b) => a.at[1] - b.at[1] || a.at[0] - b.at[0])
          .map(({ block }) => block)
      : tops;
  }

  get_comments(): WorkspaceComment[] {
    return [...this.comments.values()];
  }

  get_comment_by_id(id: string): WorkspaceComment | null {
    return this.comments.get(id) ?? null;
  }

  /** A block or a workspace comment. */
  get_element_from_db(id: string): Block | WorkspaceComment | null {
    return this.get_block_by_id(id) ?? this.get_comment_by_id(id);
  }

  // History

  /** Takes back the last step, or with `redo` does it again. */
  undo(redo = false) {
    return undo(this, redo);
  }

  /** The very list in use; it changes with each edit. */
  get_undo_stack() {
    return this.undo_stack;
  }

  set_undo_stack(stack: UndoStep[]) {
    this.undo_stack = stack;
  }

  get_redo_stack() {
    return this.redo_stack;
  }

  set_redo_stack(stack: UndoStep[]) {
    this.redo_stack = stack;
  }

  clear_undo() {
    this.undo_stack.length = 0;
    this.redo_stack.length = 0;
  }

  // Listening

  /** Called with every event. */
  add_change_listener(listener: ChangeListener) {
    this.listeners.add(listener);
    return listener;
  }

  remove_change_listener(listener: ChangeListener) {
    this.listeners.delete(listener);
  }

  add_event_listener(type: BlockEventType, listener: ChangeListener) {
    const listeners = this.listeners_by_type.get(type) ?? new Set();
    this.listeners_by_type.set(type, listeners.add(listener));
    return listener;
  }

  remove_event_listener(type: BlockEventType, listener: ChangeListener) {
    this.listeners_by_type.get(type)?.delete(listener);
  }

  /** Called with what each edit changed, after the events of that edit. */
  add_patch_listener(listener: PatchListener) {
    this.patch_listeners.add(listener);
    return listener;
  }

  remove_patch_listener(listener: PatchListener) {
    this.patch_listeners.delete(listener);
  }

  /** Hands an event to the blocks that listen, then to the listeners, at once. */
  deliver(event: BaseEvent) {
    this.tell_blocks(event);
    this.tell_listeners(event);
  }

  /** Few blocks want to hear of events: whoever has many to tell asks once who does. */
  get_listening_blocks(): Block[] {
    return this.get_all_blocks().filter(({ onchange }) => onchange);
  }

  tell_blocks(event: BaseEvent, listening = this.get_listening_blocks()) {
    for (const block of listening) {
      if (!block.disposed) block.onchange?.(event);
    }
  }

  tell_listeners(event: BaseEvent) {
    if (events.are_listeners_enabled()) {
      for (const listener of [...(this.listeners_by_type.get(event.kind) ?? []), ...this.listeners]) listener(event);
    }
  }

  tell_patch(patch: Patch) {
    for (const listener of [...this.patch_listeners]) listener(patch);
  }
}
