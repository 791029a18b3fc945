/** The events that a difference between two stored states stands for. */

import type { Workspace } from '../model/workspace.ts';
import type { BlockConnection, BlockRecord, CommentRecord } from '../stored/block_data.ts';
import { is_deep_equal } from '../stored/record.ts';
import type { Change, Patch } from './change.ts';
import {
  type BaseEvent,
  type BlockPlace,
  type ChangedElement,
  ChangeEvent,
  CreateEvent,
  DeleteEvent,
  MoveEvent,
} from './events.ts';

type Blocks = Patch['blocks'];
type Side = 'before' | 'after';
type Link = { parent_id: string; connection: BlockConnection };
type Links = Record<Side, Map<string, Link>>;

/** What came and went first, then what moved, then what changed. */
export function events_of(workspace: Workspace, { blocks, comments }: Patch): BaseEvent[] {
  const links = { before: links_in(blocks, 'before'), after: links_in(blocks, 'after') };
  const trees: BaseEvent[] = [];
  const changes: BaseEvent[] = [];
  for (const [id, { before, after }] of blocks) {
    if (before && after) {
      // A block that exists on both sides gives only its changes here; whether it moved is found
      // by `moves_of`.
      changes.push(...changes_of(workspace, before.record, after.record));
      continue;
    }
    const record = (after ?? before)?.record;
    const side = after ? 'after' : 'before';
    // Shadows come and go with what covers them; only blocks are news, and only the top of each tree.
    if (record && !record.is_shadow && !is_new(blocks, links[side].get(id)?.parent_id)) {
      const ids = ids_of_tree(blocks, id, side);
      const TreeEvent = after ? CreateEvent : DeleteEvent;
      trees.push(new TreeEvent(workspace.id, record.type, ids));
    }
  }
  for (const [id, change] of comments) {
    (change.before && change.after ? changes : trees).push(event_of_comment(workspace, id, change));
  }
  return [...trees, ...moves_of(workspace, blocks, links), ...changes];
}

/** Child id -> where it hangs. A child that changes its place changes the lists of both parents. */
function links_in(blocks: Blocks, side: Side): Map<string, Link> {
  const links = new Map<string, Link>();
  for (const [parent_id, change] of blocks) {
    for (const [id, connection] of Object.entries(change[side]?.children ?? {})) {
      links.set(id, { parent_id, connection });
    }
  }
  return links;
}

/**
 * True also for a block that went: it lacks one of the two sides. A block outside the patch does
 * not count as new.
 */
const is_new = (blocks: Blocks, id: string | undefined) => {
  const change = id === undefined ? undefined : blocks.get(id);
  return change !== undefined && (!change.before || !change.after);
};

function ids_of_tree(blocks: Blocks, top: string, side: Side): string[] {
  const ids = [top];
  // `ids` grows while the loop walks it, so deeper blocks are reached too: a with b and c, and d
  // in b, gives a, b, c, d. A child that exists on both sides is left out, as it did not come or
  // go with the tree.
  for (const id of ids) {
    ids.push(...Object.keys(blocks.get(id)?.[side]?.children ?? {}).filter((child) => is_new(blocks, child)));
  }
  return ids;
}

function moves_of(workspace: Workspace, blocks: Blocks, links: Links): BaseEvent[] {
  const moves: BaseEvent[] = [];
  // A moved child need not have an entry of its own, so the ids in the parents' lists count as
  // well.
  for (const id of new Set([...blocks.keys(), ...links.before.keys(), ...links.after.keys()])) {
    const change = blocks.get(id);
    const old_link = links.before.get(id);
    const new_link = links.after.get(id);
    // Locations matter only for a block that is free on both sides; otherwise the links are
    // compared. A block whose parent is outside the patch has no link on either side, so it has
    // not moved.
    const is_free = !old_link && !new_link && change?.after?.record.parent_id === null;
    const has_moved = is_free
      ? change?.before !== undefined && !is_deep_equal(change.before.record.location, change.after?.record.location)
      : !is_deep_equal(old_link, new_link);
    const is_gone = change !== undefined && !change.after;
    // A new block plugged into an old parent is not held back here: after its create event comes a
    // move event with an empty old place. Blocks deeper in a new tree are covered by the create
    // event of its top.
    const is_inside_new_tree = change !== undefined && !change.before && is_new(blocks, new_link?.parent_id);
    const block = workspace.get_block_by_id(id);
    if (has_moved && !is_gone && !is_inside_new_tree && block && !block.is_shadow()) {
      moves.push(
        new MoveEvent(
          workspace.id,
          id,
          place_of(old_link, change?.before?.record),
          place_of(new_link, change?.after?.record),
        ),
      );
    }
  }
  return moves;
}

/**
 * A link wins over a location. In input `DO` of a, the place has parent a and that input name;
 * below a, the parent alone. With neither link nor record it is empty.
 */
function place_of(link: Link | undefined, record: BlockRecord | undefined): BlockPlace {
  if (!link) return record ? { coordinate: record.location } : {};
  const { parent_id, connection } = link;
  return connection.type === 'input' ? { parent_id, input_name: connection.input_name } : { parent_id };
}

/**
 * Each name is both a key of the stored record and a `ChangedElement`. Fields are compared one by
 * one below, and `comment_expand` is for workspace comments.
 */
const CHANGING = ['mutation', 'collapsed', 'disabled', 'visible', 'comment'] as const satisfies ChangedElement[];

function changes_of(workspace: Workspace, before: BlockRecord, after: BlockRecord): BaseEvent[] {
  const block = { id: after.id, workspace };
  const changes: BaseEvent[] = [];
  for (const element of CHANGING) {
    if (before[element] !== after[element]) {
      changes.push(new ChangeEvent(element, { block, old_value: before[element], new_value: after[element] }));
    }
  }
  // The names of both sides, each once: a field that came or went is reported too, with undefined
  // for the side that lacks it.
  for (const name of Object.keys({ ...before.fields, ...after.fields })) {
    const old_value = before.fields[name];
    const new_value = after.fields[name];
    if (old_value !== new_value) changes.push(new ChangeEvent('field', { block, name, old_value, new_value }));
  }
  return changes;
}

function event_of_comment(workspace: Workspace, id: string, { before, after }: Change<CommentRecord>): BaseEvent {
  const block = { id, workspace };
  if (!before || !after) {
    // A workspace comment is reported as a tree of one. Listeners to create and delete events can
    // tell it from a block only by the type `comment`.
    const TreeEvent = after ? CreateEvent : DeleteEvent;
    return new TreeEvent(workspace.id, 'comment', [id]);
  }
  return before.expanded === after.expanded
    ? new ChangeEvent('comment', { block, old_value: before.text, new_value: after.text })
    : new ChangeEvent('comment_expand', { block, old_value: before.expanded, new_value: after.expanded });
}
