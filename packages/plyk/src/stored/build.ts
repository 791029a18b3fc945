/** Brings live blocks into the state that stored data describes: loading, undo, cancelled drags and co-editors alike. */
import type { Block } from '../model/block.ts';
import type { Workspace } from '../model/workspace.ts';
import { beside } from './beside.ts';
import type { BlockConnection, BlockRecord } from './block_data.ts';
import { cut_mutations } from './empty_inputs.ts';
import { type BlockEntry, entry_in, is_deep_equal } from './record.ts';
import { block_dom_to_json } from './xml_read.ts';
import { dom_to_text, text_to_dom } from './xml_text.ts';

/** Block id -> what it is to be; undefined: not there. */
export type BlockEntries = Map<string, BlockEntry | undefined>;

/**
 * Makes the blocks what the entries say. Blocks that no entry names stay as they are. Gives the blocks that could not
 * take their entry in full, because their definition has changed since it was stored.
 */
export function apply_entries(workspace: Workspace, entries: BlockEntries): Set<Block> {
  const present = new Set([...entries.keys()].filter((id) => workspace.get_block_by_id(id)));
  try {
    return bring_to(workspace, entries);
  } catch (error) {
    take_back(workspace, entries, present);
    throw error;
  }
}

/** A definition failed half way: nothing half-built stays behind, and what was there is as it was. */
function take_back(workspace: Workspace, entries: BlockEntries, present: Set<string>) {
  const before: BlockEntries = new Map();
  for (const id of entries.keys()) {
    const stored = entry_in(workspace.data, id);
    if (!present.has(id)) {
      before.set(id, undefined);
      for (const child of workspace.get_block_by_id(id)?.get_children() ?? []) {
        if (child.is_shadow()) before.set(child.id, undefined);
      }
    } else if (stored) {
      before.set(id, stored);
    }
  }
  bring_to(workspace, before);
}

/** Says which block it was that could not be built. */
function name_failing<T>({ id, type }: BlockRecord, build: () => T): T {
  try {
    return build();
  } catch (error) {
    throw new Error(`Block ${id} (${type}) cannot be built: ${error instanceof Error ? error.message : error}`, {
      cause: error,
    });
  }
}

function bring_to(workspace: Workspace, entries: BlockEntries): Set<Block> {
  const differing = new Set<Block>();
  take_apart(workspace, entries);
  for (const [id, entry] of entries) {
    if (!entry) workspace.get_block_by_id(id)?.discard();
  }
  const cut = cut_mutations(entries);
  for (const [id, entry] of entries) {
    if (!entry) continue;
    const mutation = cut.get(id);
    const record = mutation === undefined ? entry.record : { ...entry.record, mutation };
    name_failing(record, () => make_or_update(workspace, id, record));
  }
  for (const [id, entry] of entries) {
    const block = entry && workspace.get_block_by_id(id);
    if (block) {
      if (cut.has(id)) differing.add(block);
      hang_children(block, entry.children, differing);
      name_failing(entry.record, () => place_shadows(block, entry.record, differing));
    }
  }
  for (const [id, entry] of entries) {
    const before = workspace.data.blocks[id];
    const block = workspace.get_block_by_id(id);
    // The place that it returns to is gone: it stays where it lies.
    if (entry?.record.parent_id && before?.parent_id === null && block && !block.parent_block) {
      differing.add(block);
      block.move_to(...before.location);
    }
  }
  return differing;
}

/** Unties every child that is to hang elsewhere or nowhere. */
function take_apart(workspace: Workspace, entries: BlockEntries) {
  for (const [id, entry] of entries) {
    const block = workspace.get_block_by_id(id);
    for (const socket of block?.get_child_connections() ?? []) {
      const child = socket.targetBlock();
      if (!child || is_deep_equal(entry?.children[child.id], socket.describe())) continue;
      socket.unlink();
      // It was put there since.
      if (child.is_shadow() && !entries.has(child.id)) child.discard();
    }
    if (!entry) block?.get_parent_connection()?.unlink();
  }
}

/** Builds one block element with everything in it; ids that are taken are replaced. Gives the top block. */
export function build_element(workspace: Workspace, element: Element): Block {
  const data = block_dom_to_json(element, null, (id) => workspace.get_block_by_id(id) !== null);
  const ids = Object.keys(data.blocks);
  apply_entries(workspace, new Map(ids.map((id) => [id, entry_in(data, id)])));
  const top = workspace.get_block_by_id(ids[0] ?? '');
  if (!top) throw new Error('The element holds no block');
  // Elements may be written in any way. A live shadow's text is always ours, or an edit that is taken back would leave
  // a difference.
  for (const { connection } of ids.flatMap((id) => workspace.get_block_by_id(id)?.inputList ?? [])) {
    if (connection?.targetBlock()?.is_shadow()) connection.forget_shadow_text();
  }
  return top;
}

export function spawn_shadow(workspace: Workspace, text: string): Block {
  return build_element(workspace, text_to_dom(text));
}

const says_the_same = (mutation: string, live: string) =>
  mutation === live || (mutation !== '' && live !== '' && dom_to_text(text_to_dom(mutation)) === live);

function make_or_update(workspace: Workspace, id: string, record: BlockRecord) {
  const present = workspace.get_block_by_id(id);
  const is_fit = present?.keeps_itself || says_the_same(record.mutation, present?.get_mutation_text() ?? '');
  if (present && present.type === record.type && is_fit) {
    fill(present, record);
    return;
  }
  // A block whose shape changes is built afresh: the same way as from a file, whatever its mutator can take back.
  const socket = present?.get_parent_connection();
  for (const child of present?.get_child_connections() ?? []) child.unlink();
  socket?.unlink();
  present?.discard();
  const block = workspace.new_block(record.type, id);
  fill(block, record);
  const plug = block.output_connection ?? block.previous_connection;
  if (socket && plug) socket.link(plug);
}

/** Takes over what the record says. The mutation and then the fields may change the shape. */
function fill(block: Block, record: BlockRecord) {
  block.rendered = false;
  block.set_shadow(record.is_shadow);
  if ((record.mutation || block.keeps_itself) && record.mutation !== block.get_mutation_text()) {
    block.domToMutation?.(text_to_dom(record.mutation || '<mutation/>'));
  }
  for (const name in record.fields) {
    const field = block.get_field(name);
    if (field) {
      const constraints = record.field_constraints[name];
      if (constraints) field.set_constraints(constraints);
      field.set_extra_attributes(record.field_extra_attr[name] ?? {});
      const value = record.fields[name] ?? '';
      if (field.get_value() !== value) field.load_value(value);
    }
  }
  block.set_collapsed(record.collapsed === true);
  block.set_disabled(record.disabled === true);
  block.set_deletable(record.deletable);
  block.set_movable(record.movable);
  block.set_editable(record.editable);
  block.set_visible(record.visible);
  block.set_comment_text(record.comment);
  block.set_location(record.location);
  block.rendered = true;
}

function socket_for(block: Block, link: BlockConnection) {
  return link.type === 'next' ? block.next_connection : block.get_input(link.input_name)?.connection;
}

function hang_children(block: Block, children: Record<string, BlockConnection>, differing: Set<Block>) {
  for (const id in children) {
    const child = block.workspace.get_block_by_id(id);
    const link = children[id];
    if (!child || !link) continue;
    const socket = socket_for(block, link);
    if (socket) child.fit_place?.(socket);
    const plug = child.output_connection ?? child.previous_connection;
    if (!socket || !plug) {
      // The block has no such place any more: the child stays on the workspace, a shadow has no life of its own.
      differing.add(block);
      if (child.is_shadow()) {
        child.dispose();
      } else {
        differing.add(child);
        child.move_to(...beside(block.get_location()));
      }
      continue;
    }
    if (socket.target_connection === plug) continue;
    const occupant = socket.targetBlock();
    socket.unlink();
    if (occupant?.is_shadow()) occupant.dispose();
    plug.target_connection?.unlink();
    socket.link(plug);
  }
}

/** The record's shadow texts count; an input whose shadow has no block of its own gets one. */
function place_shadows(block: Block, record: BlockRecord, differing: Set<Block>) {
  for (const { name, connection } of block.inputList) {
    if (!connection) continue;
    const text = record.shadows[name];
    if (text !== undefined) {
      connection.set_shadow_text(text);
    } else if (connection.targetBlock()?.is_shadow() === false && connection.get_shadow_text()) {
      // The definition has got one since.
      differing.add(block);
    }
    if (!connection.target_connection && connection.get_shadow_text()) {
      connection.respawn_shadow();
      differing.add(block);
    }
  }
}
