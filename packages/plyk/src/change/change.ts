/**
 * The heart of the engine. An edit runs inside `transaction(fn)`; every block that it touches is compared with its
 * stored form of before, and that one difference (`Patch`) gives the events, the undo step and, through the patch
 * listeners, the operations for the document. All of it happens before the outermost `transaction` returns.
 *
 * `replace_entries` goes the other way: it brings live blocks into a given stored state (loading, undo, co-editors).
 * `open_transaction` spans an edit over time, such as a drag, and can be cancelled as if nothing had happened.
 *
 * While events are off nothing is recorded; the difference is taken over silently before the next recorded edit.
 */

import type { Block } from '../model/block.ts';
import type { UndoStep, Workspace } from '../model/workspace.ts';
import type { CommentRecord } from '../stored/block_data.ts';
import { apply_entries, type BlockEntries } from '../stored/build.ts';
import { type BlockEntry, entry_in, entry_of, is_deep_equal } from '../stored/record.ts';
import { events } from './event_service.ts';
import { events_of } from './patch_events.ts';

export type Change<T> = { before: T | undefined; after: T | undefined };

/** What an edit changed: blocks and comments by id, undefined where there is none. */
export type Patch = { blocks: Map<string, Change<BlockEntry>>; comments: Map<string, Change<CommentRecord>> };

/** Handlers on blocks may change blocks again; a chain longer than this never ends. */
const MOST_ROUNDS = 20;

let depth = 0;
const open = new Set<Workspace>();
/** Workspaces with changes made while events were off. */
const silent = new Set<Workspace>();

export function transaction<T>(edit: () => T): T {
  if (depth === 0 && !events.is_enabled()) return edit();
  begin();
  try {
    return edit();
  } finally {
    end();
  }
}

/** An edit that stays open until it is committed or cancelled. */
export function open_transaction() {
  begin();
  let is_open = true;
  const close = (finish: () => void) => {
    if (is_open) {
      is_open = false;
      finish();
      end();
    }
  };
  return {
    commit: () => close(() => {}),
    cancel: () => close(() => open.forEach(take_back)),
  };
}

const waiting: (() => void)[] = [];

/** Runs a task between edits: now, or after the edit under way has been reported. */
export function between_edits(task: () => void) {
  if (depth === 0) {
    task();
  } else {
    waiting.push(task);
  }
}

function begin() {
  if (depth === 0) {
    silent.forEach(settle);
    silent.clear();
  }
  depth += 1;
}

function end() {
  if (depth > 1) {
    depth -= 1;
    return;
  }
  const reports: (() => void)[] = [];
  try {
    for (const workspace of open) reports.push(finish(workspace));
  } finally {
    open.clear();
    depth = 0;
  }
  run_all([...reports, ...waiting.splice(0)]);
}

export function touch(workspace: Workspace, id: string) {
  if (depth === 0 && events.is_enabled()) {
    transaction(() => touch(workspace, id));
    return;
  }
  workspace.touched.add(id);
  workspace.given.delete(id);
  (depth > 0 ? open : silent).add(workspace);
}

/** A workspace that is gone has nothing more to settle; its blocks would be kept until the next edit. */
export function forget_workspace(workspace: Workspace) {
  silent.delete(workspace);
}

/** Runs all of them, whatever fails; the first error is thrown at the end. */
function run_all(calls: (() => void)[]) {
  const errors: unknown[] = [];
  for (const call of calls) {
    try {
      call();
    } catch (error) {
      errors.push(error);
    }
  }
  if (errors.length > 0) throw errors[0];
}

/** Takes the difference of one workspace, lets its blocks react, and gives what is left to report. */
function finish(workspace: Workspace): () => void {
  const total: Patch = { blocks: new Map(), comments: new Map() };
  const made: ReturnType<typeof events_of> = [];
  const errors: (() => void)[] = [];
  for (let round = 0; round < MOST_ROUNDS; round += 1) {
    const patch = settle(workspace);
    if (is_empty(patch)) break;
    merge_patch(total, patch);
    const fresh = events_of(workspace, patch);
    made.push(...fresh);
    const listening = workspace.get_listening_blocks();
    try {
      run_all(fresh.map((event) => () => workspace.tell_blocks(event, listening)));
    } catch (error) {
      errors.push(() => {
        throw error;
      });
    }
    if (events.undoing) {
      // What the blocks do on their own was undone with the rest: the stored state counts.
      take_back(workspace);
    }
  }
  const blocks = is_empty(total) ? new Map() : workspace.follow(total);
  if (blocks.size > 0) {
    const set_free = [...blocks].flatMap(([id, entry]) => {
      const parent_id = workspace.data.blocks[id]?.parent_id;
      return parent_id && entry?.record.parent_id === null ? [[id, parent_id] as const] : [];
    });
    replace_entries(workspace, { blocks, comments: new Map() });
    for (const [id, parent_id] of set_free) {
      const parent = workspace.get_block_by_id(parent_id);
      if (parent) workspace.get_block_by_id(id)?.move_beside(parent);
    }
    const patch = settle(workspace);
    merge_patch(total, patch);
    made.push(...events_of(workspace, patch));
  }
  if (is_empty(total)) return () => run_all(errors);
  if (events.undoing) events.undoing.patch = total;
  else if (!workspace.is_flyout) push_undo(workspace, total);
  return () =>
    run_all([
      ...made.map((event) => () => workspace.tell_listeners(event)),
      () => workspace.tell_patch(total),
      ...errors,
    ]);
}

const is_empty = (patch: Patch) => patch.blocks.size === 0 && patch.comments.size === 0;

/** Compares what was touched with its stored form, and stores it again. */
function settle(workspace: Workspace): Patch {
  const { data, touched, given } = workspace;
  const patch: Patch = { blocks: new Map(), comments: new Map() };
  for (const id of new Set([...touched, ...given.keys()])) {
    const before = entry_in(data, id);
    const after = current_entry(workspace, id);
    if (!is_deep_equal(before, after)) {
      patch.blocks.set(id, { before, after });
      if (after) {
        data.blocks[id] = after.record;
        data.connections[id] = after.children;
      } else {
        delete data.blocks[id];
        delete data.connections[id];
      }
    }
    const comment_before = data.comments[id];
    const comment_after = workspace.get_comment_by_id(id)?.get_record();
    if (!is_deep_equal(comment_before, comment_after)) {
      patch.comments.set(id, { before: comment_before, after: comment_after });
      if (comment_after) {
        data.comments[id] = comment_after;
      } else {
        delete data.comments[id];
      }
    }
  }
  touched.clear();
  given.clear();
  return patch;
}

/** A block's stored form as of now. */
export function current_entry(workspace: Workspace, id: string): BlockEntry | undefined {
  if (workspace.given.has(id)) return workspace.given.get(id);
  const block = workspace.get_block_by_id(id);
  return block ? (workspace.touched.has(id) ? entry_of(block) : entry_in(workspace.data, id)) : undefined;
}

/** Adds a later difference to an earlier one. */
function merge_patch(total: Patch, later: Patch) {
  merge_changes(total.blocks, later.blocks);
  merge_changes(total.comments, later.comments);
}

function merge_changes<T>(total: Map<string, Change<T>>, later: Map<string, Change<T>>) {
  for (const [id, { before, after }] of later) {
    const earlier = total.get(id);
    const merged = { before: earlier ? earlier.before : before, after };
    if (is_deep_equal(merged.before, merged.after)) {
      total.delete(id);
    } else {
      total.set(id, merged);
    }
  }
}

function push_undo(workspace: Workspace, patch: Patch) {
  const stack = workspace.get_undo_stack();
  const group = events.get_group();
  const last = stack.at(-1);
  if (group && last?.group === group) {
    merge_patch(last.patch, patch);
    if (is_empty(last.patch)) stack.pop();
  } else {
    stack.push({ patch, group });
  }
  workspace.get_redo_stack().length = 0;
}

/**
 * Blocks or notes were changed from elsewhere: steps that know them as they were can't be taken back any more, nor can
 * those before.
 */
export function forget_steps(stack: UndoStep[], changed_ids: string[]) {
  const touches = ({ patch }: UndoStep) => changed_ids.some((id) => patch.blocks.has(id) || patch.comments.has(id));
  stack.splice(0, stack.findLastIndex(touches) + 1);
}

/**
 * Takes back the last step, or with `redo` what the last undo did, and gives it. The step then holds what this changed.
 * Nothing happens in the middle of an edit.
 */
export function undo(workspace: Workspace, redo: boolean): UndoStep | undefined {
  const from = redo ? workspace.get_redo_stack() : workspace.get_undo_stack();
  const to = redo ? workspace.get_undo_stack() : workspace.get_redo_stack();
  const step = depth === 0 ? from.pop() : undefined;
  if (!step) return undefined;
  to.push(step);
  try {
    transaction(() => {
      replace_entries(workspace, pick_side(step.patch, 'before'));
      // From here on, for all who hear of it.
      events.undoing = step;
    });
  } finally {
    events.undoing = undefined;
  }
  return step;
}

type Entries = { blocks: BlockEntries; comments: Map<string, CommentRecord | undefined> };

/** One of the two states that a difference lies between. */
export function pick_side(patch: Patch, side: 'before' | 'after'): Entries {
  return {
    blocks: new Map([...patch.blocks].map(([id, change]) => [id, change[side]])),
    comments: new Map([...patch.comments].map(([id, change]) => [id, change[side]])),
  };
}

/** Brings blocks and comments into the given stored state, which from then on counts as it is written. */
export function replace_entries(workspace: Workspace, { blocks, comments }: Entries) {
  workspace.change(() => {
    // Menus that change their block's shape must do so here, though they keep still when told of an undo.
    const { undoing } = events;
    events.undoing = undefined;
    const differing = apply_entries(workspace, blocks);
    events.undoing = undoing;
    for (const [id, entry] of blocks) {
      workspace.touched.delete(id);
      workspace.given.set(id, entry);
    }
    for (const block of differing) workspace.touch(block);
    workspace.differs_from_stored ||= differing.size > 0 && !events.is_enabled();
    for (const [id, record] of comments) {
      const comment = workspace.get_comment_by_id(id);
      if (record) {
        (comment ?? workspace.new_comment(id)).restore(record);
      } else {
        comment?.dispose();
      }
    }
  });
}

/** Changes how a block looks here, which is no edit: until there is one, it counts as it was. */
export function change_look(block: Block, change: () => void) {
  const { workspace, id } = block;
  const entry = current_entry(workspace, id);
  events.without(change);
  workspace.touched.delete(id);
  workspace.given.set(id, entry);
}

/** Undoes everything since the last difference was taken. */
function take_back(workspace: Workspace) {
  const { data, touched, given } = workspace;
  const ids = [...touched, ...given.keys()];
  if (ids.length > 0) {
    replace_entries(workspace, {
      blocks: new Map(ids.map((id) => [id, entry_in(data, id)])),
      comments: new Map(ids.map((id) => [id, data.comments[id]])),
    });
  }
}
