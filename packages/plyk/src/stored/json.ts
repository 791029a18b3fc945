/** Blocks in their stored form, `BlockDataJson`, both ways (`Plyk.json`). */

import { current_entry, replace_entries } from '../change/change.ts';
import type { Block } from '../model/block.ts';
import type { Workspace } from '../model/workspace.ts';
import type { WorkspaceComment } from '../notes/workspace_comment.ts';
import { is_call, name_of } from '../procedures/procedure_records.ts';
import { gen_uid } from '../utils/uid.ts';
import type { BlockDataJson } from './block_data.ts';
import { check_block_data } from './check_block_data.ts';
import { copy_stored, entry_in } from './record.ts';
import { block_dom_to_json, workspace_dom_to_json } from './xml_read.ts';

const empty_data = (): BlockDataJson => ({ blocks: {}, connections: {}, comments: {} });

function add_blocks(data: BlockDataJson, blocks: Iterable<Block>) {
  for (const { workspace, id } of blocks) {
    const entry = current_entry(workspace, id);
    if (entry) {
      data.blocks[id] = entry.record;
      data.connections[id] = entry.children;
    }
  }
  return data;
}

function workspace_to_json(workspace: Workspace): BlockDataJson {
  const data = add_blocks(empty_data(), workspace.get_all_blocks());
  for (const comment of workspace.get_comments()) data.comments[comment.id] = comment.get_record();
  return copy_stored(data);
}

/** A block with everything that hangs on it. */
function block_to_json(block: Block): BlockDataJson {
  return copy_stored(add_blocks(empty_data(), block.get_descendants()));
}

function comment_to_json(comment: WorkspaceComment): BlockDataJson {
  return copy_stored({ ...empty_data(), comments: { [comment.id]: comment.get_record() } });
}

/**
 * Builds the data into the workspace, beside what is there. Data that can't be built changes nothing. The workspace keeps
 * the records, so nobody may change them afterwards.
 */
function json_to_workspace(data: BlockDataJson, workspace: Workspace) {
  check_block_data(data);
  replace_entries(workspace, {
    blocks: new Map(Object.keys(data.blocks).map((id) => [id, entry_in(data, id)])),
    comments: new Map(Object.entries(data.comments ?? {})),
  });
}

/** Only inside tags: a child may have typed something alike. */
const SHADOW_IDS = /(<[^<>]*?\sid=["'])([^"']+)/g;
/** Mutations remember ids of shadows that are out of sight for now. */
const MUTATION_IDS = /(<[^<>]*?\s(?:id|time)=["'])([^"']+)/g;

/** The same blocks and comments under new ids, wherever an id stands. */
function reset_element_ids(data: BlockDataJson): BlockDataJson {
  const ids = new Map<string, string>();
  const renew = (id: string) => {
    const renewed = ids.get(id) ?? gen_uid();
    ids.set(id, renewed);
    return renewed;
  };
  const renew_in = (text: string, pattern: RegExp) =>
    text.replace(pattern, (_all, before: string, id: string) => before + renew(id));
  const renewed = empty_data();
  for (const [id, record] of Object.entries(data.blocks)) {
    renewed.blocks[renew(id)] = {
      ...copy_stored(record),
      id: renew(id),
      parent_id: record.parent_id && renew(record.parent_id),
      mutation: renew_in(record.mutation ?? '', MUTATION_IDS),
      shadows: Object.fromEntries(
        Object.entries(record.shadows ?? {}).map(([input, text]) => [input, renew_in(text, SHADOW_IDS)]),
      ),
    };
  }
  for (const [id, children] of Object.entries(data.connections)) {
    renewed.connections[renew(id)] = Object.fromEntries(
      Object.entries(children).map(([child, connection]) => [renew(child), { ...connection }]),
    );
  }
  for (const [id, comment] of Object.entries(data.comments ?? {})) {
    renewed.comments[renew(id)] = { ...copy_stored(comment), id: renew(id) };
  }
  return renewed;
}

/** The call blocks of a procedure. */
const find_caller_blocks = (data: BlockDataJson, procedure_name: string) =>
  Object.values(data.blocks).filter((record) => is_call(record) && name_of(record) === procedure_name);

export const json = {
  workspace_to_json,
  json_to_workspace,
  block_to_json,
  comment_to_json,
  block_dom_to_json,
  workspace_dom_to_json,
  reset_element_ids,
  find_caller_blocks,
};
