/**
 * Keeps the main workspace and the stored scripts of the entity it shows in step: each local change becomes operations
 * on the document, each change of a co-editor reaches the live blocks.
 */
import { type Doc, insertOp, type JSONOp, type as json1, type Path, replaceOp } from 'ot-json1';
import type { Workspace } from '../model/workspace.ts';
import { Plyk } from '../plyk.ts';
import { beside } from '../stored/beside.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import { check_block_data } from '../stored/check_block_data.ts';
import { entry_in, is_deep_equal } from '../stored/record.ts';
import { type BlockOp, ops_of_blocks, ops_of_comments } from './block_ops.ts';
import { between_edits, current_entry, forget_steps, type Patch, pick_side, replace_entries } from './change.ts';
import { events } from './event_service.ts';
import { settle_conflicts } from './settle_conflicts.ts';

/** May add operations for what the adapter itself does not write. */
type OTPlugin = object & { ops_of?(patch: Patch, stored: BlockDataJson): BlockOp[] };

/** Workspace comments. */
export class GlobalCommentPlugin implements OTPlugin {
  ops_of(patch: Patch, stored: BlockDataJson) {
    return ops_of_comments(patch, stored);
  }
}

/** Told of blocks that the program is about to change by other ways than the child's editing. */
export class ConflictResolver {
  /** The blocks are compared with their stored form when the edit under way ends. */
  after_analyze_op(ids: string | string[]) {
    for (const id of [ids].flat()) Plyk.mainWorkspace?.get_block_by_id(id)?.touch();
  }
}

export class OTAdapter {
  private readonly get_block_data: () => BlockDataJson;
  private readonly apply_ops: (ops: BlockOp[]) => void;
  private readonly plugins: OTPlugin[] = [];
  private workspace: Workspace | undefined;
  /** Co-editors changed the document during an edit, and the workspace does not show it yet. */
  private is_behind = false;

  /** `get_block_data` gives the stored scripts of the entity that is shown. */
  constructor(get_block_data: () => BlockDataJson, apply_ops: (ops: BlockOp[]) => void) {
    this.get_block_data = get_block_data;
    this.apply_ops = apply_ops;
  }

  register_plugins(plugins: OTPlugin[]) {
    this.plugins.push(...plugins);
  }

  /** Follows the main workspace from now on. */
  start() {
    const workspace = Plyk.mainWorkspace;
    this.workspace = workspace;
    workspace?.add_patch_listener((patch) => this.send(workspace, patch));
  }

  /** Forgets what was held back; the entity it belonged to is gone. */
  reset() {
    this.is_behind = false;
  }

  /**
   * Takes over a co-editor's operation that the document holds already. Nothing is recorded or reported. A child who
   * is dragging a block sees it after the drop.
   */
  decompose_and_transform_op(_op: BlockOp) {
    this.is_behind = true;
    between_edits(() => this.catch_up());
  }

  readonly op_generator = {
    /** One operation that adds the blocks and comments; null when there are none. */
    generate_create_op({ blocks = {}, connections = {}, comments = {} }: Partial<BlockDataJson>): BlockOp | null {
      const inserts = Object.entries({ blocks, connections, comments }).flatMap(([part, entries]) =>
        Object.entries(entries).map(([id, entry]) => insertOp([part, id], entry as Doc)),
      );
      return compose_all(inserts);
    },

    /** One operation that puts a block or comment at a place; null when the scripts lack it. */
    generate_move_op: (
      part: 'blocks' | 'comments',
      id: string,
      _is_top: boolean,
      location: [number, number],
    ): BlockOp | null => {
      const record = this.get_block_data()[part][id];
      const path: Path = [part, id, 'location'];
      return record ? (replaceOp(path, record.location, location) as BlockOp) : null;
    },
  };

  private send(workspace: Workspace, patch: Patch) {
    const stored = this.get_block_data();
    const now = as_of_now(workspace, patch);
    if (this.is_behind) {
      this.write(without_removed(now, stored), stored);
    } else if (workspace.differs_from_stored) {
      workspace.differs_from_stored = false;
      this.write(difference(stored, workspace), stored);
    } else {
      this.write(now, stored);
    }
  }

  private write(patch: Patch, stored: BlockDataJson) {
    const ops = [ops_of_blocks(patch, stored), ...this.plugins.map((plugin) => plugin.ops_of?.(patch, stored) ?? [])];
    if (ops.flat().length > 0) this.apply_ops(ops.flat());
  }

  private catch_up() {
    const { workspace } = this;
    if (!workspace || !this.is_behind) return;
    const stored = this.get_block_data();
    const settled = settle_conflicts(stored, (id) => free_place(workspace, id));
    const changed_ids = show_stored(workspace, settled);
    for (const stack of [workspace.get_undo_stack(), workspace.get_redo_stack()]) forget_steps(stack, changed_ids);
    this.is_behind = false;
    if (settled !== stored || workspace.differs_from_stored) {
      workspace.differs_from_stored = false;
      this.write(difference(stored, workspace), stored);
    }
  }
}

/** By halves: joined one after another, thousands of operations would take minutes. */
function compose_all(ops: JSONOp[]): JSONOp {
  const middle = ops.length >> 1;
  return middle === 0
    ? (ops[0] ?? null)
    : json1.compose(compose_all(ops.slice(0, middle)), compose_all(ops.slice(middle)));
}

/** Where a block is to lie that has lost its place in a script. */
function free_place(workspace: Workspace, id: string): [number, number] {
  const [x, y] = workspace.get_block_by_id(id)?.get_location() ?? [0, 0];
  return x === 0 && y === 0 ? beside([0, 0]) : [x, y];
}

/** Others who heard of the change may have changed its blocks again. */
function as_of_now(workspace: Workspace, { blocks, comments }: Patch): Patch {
  const ids = [...blocks].map(([id, { before }]) => [id, { before, after: current_entry(workspace, id) }] as const);
  return { blocks: new Map(ids), comments };
}

/** What a co-editor removed meanwhile stays removed. */
function without_removed(patch: Patch, stored: BlockDataJson): Patch {
  const blocks = [...patch.blocks].filter(([id, { before }]) => !before || stored.blocks[id]);
  const comments = [...patch.comments].filter(([id, { before }]) => !before || stored.comments[id]);
  return { blocks: new Map(blocks), comments: new Map(comments) };
}

/** What brings the stored scripts to what the workspace shows. */
function difference(stored: BlockDataJson, workspace: Workspace): Patch {
  const patch: Patch = { blocks: new Map(), comments: new Map() };
  for (const id of new Set([...Object.keys(stored.blocks), ...workspace.get_all_blocks().map((block) => block.id)])) {
    const before = entry_in(stored, id);
    const after = current_entry(workspace, id);
    if (!is_deep_equal(before, after)) patch.blocks.set(id, { before, after });
  }
  for (const id of new Set([...Object.keys(stored.comments), ...workspace.get_comments().map(({ id }) => id)])) {
    const before = stored.comments[id];
    const after = workspace.get_comment_by_id(id)?.get_record();
    if (!is_deep_equal(before, after)) patch.comments.set(id, { before, after });
  }
  return patch;
}

/** Brings the live blocks and notes that differ from the stored scripts into line, and gives their ids. */
function show_stored(workspace: Workspace, stored: BlockDataJson) {
  check_block_data(stored);
  const { blocks, comments } = pick_side(difference(stored, workspace), 'before');
  events.without(() => replace_entries(workspace, { blocks, comments }));
  return [...blocks.keys(), ...comments.keys()];
}
