/**
 * Edits that two people make at the same moment are merged key by key. Together they may say what no script can be: two
 * steps below one block, a block inside itself, a step below one that is gone. Every editor settles that alike.
 */
import type { BlockConnection, BlockDataJson, BlockRecord } from '../stored/block_data.ts';

type Link = { parent_id: string; child_id: string; connection: BlockConnection };

/** Child id -> where it hangs. */
type Tree = Map<string, Link>;

/**
 * The scripts themselves when nothing is wrong with them. A block that has lost its place stays, as a script of its own
 * at the place that `get_place` gives; a shadow without a place goes.
 */
export function settle_conflicts(scripts: BlockDataJson, get_place: (id: string) => [number, number]): BlockDataJson {
  const { blocks, connections } = scripts;
  const links = list_links(scripts);
  const known = links.filter((link) => has_ends(link, blocks));
  let tree = hang(known);
  if (tree.size < known.length) tree = hang(known.sort((a, b) => rank(a, blocks) - rank(b, blocks) || compare(a, b)));
  cut_circles(tree);
  const linked = new Set(known.map(({ child_id }) => child_id));
  const loose = Object.values(blocks).filter(
    ({ id, parent_id }) => !tree.has(id) && (linked.has(id) || parent_id !== null),
  );
  const is_sound =
    tree.size === links.length &&
    loose.length === 0 &&
    links.every((link) => knows_its_place(link, blocks)) &&
    Object.keys(connections).every((id) => blocks[id]);
  if (is_sound) return scripts;

  const settled: BlockDataJson = { ...scripts, blocks: { ...blocks }, connections: {} };
  for (const record of loose) {
    if (record.is_shadow) {
      delete settled.blocks[record.id];
    } else {
      const location = is_free(record) ? record.location : get_place(record.id);
      settled.blocks[record.id] = { ...record, parent_id: null, location };
    }
  }
  for (const id of Object.keys(settled.blocks)) settled.connections[id] = {};
  for (const { parent_id, child_id, connection } of tree.values()) {
    const child = settled.blocks[child_id];
    const children = settled.connections[parent_id];
    if (child && children) {
      children[child_id] = connection;
      settled.blocks[child_id] = { ...child, parent_id, location: [0, 0] };
    }
  }
  return settled;
}

/** Of the record's own: an id may be any word. */
const has_ends = ({ parent_id, child_id }: Link, blocks: Record<string, BlockRecord>) =>
  Object.hasOwn(blocks, parent_id) && Object.hasOwn(blocks, child_id);

const is_free = ({ location: [x, y] }: BlockRecord) => x !== 0 || y !== 0;

/**
 * Whether anything is wrong that a run or a workspace would stumble over. Older records may say less of their place. It is
 * asked of every script that opens, so it makes no list of them.
 */
export function has_conflict({ blocks, connections }: BlockDataJson) {
  const parents = new Map<string, string>();
  for (const [parent_id, children] of Object.entries(connections)) {
    const taken = new Set<string>();
    for (const child_id in children) {
      const place = place_of(children[child_id] as BlockConnection);
      const has_both = Object.hasOwn(blocks, parent_id) && Object.hasOwn(blocks, child_id);
      if (!has_both || parents.has(child_id) || taken.has(place)) return true;
      taken.add(place);
      parents.set(child_id, parent_id);
    }
  }
  return has_circle(parents) || Object.values(blocks).some(({ id, parent_id }) => parent_id && !parents.has(id));
}

function has_circle(parents: Map<string, string>) {
  const seen_from = new Map<string, string>();
  for (const start of parents.keys()) {
    let id: string | undefined = start;
    for (; id !== undefined && !seen_from.has(id); id = parents.get(id)) seen_from.set(id, start);
    if (id !== undefined && seen_from.get(id) === start) return true;
  }
  return false;
}

/** Older records name no parent. */
function knows_its_place({ parent_id, child_id }: Link, blocks: Record<string, BlockRecord>) {
  const child = blocks[child_id];
  return child && !is_free(child) && (child.parent_id === null || child.parent_id === parent_id);
}

function list_links({ connections }: BlockDataJson): Link[] {
  return Object.entries(connections).flatMap(([parent_id, children]) =>
    Object.entries(children).map(([child_id, connection]) => ({ parent_id, child_id, connection })),
  );
}

const place_of = (connection: BlockConnection) => (connection.type === 'next' ? '' : connection.input_name);

/** Where two want the same, the first in the list has it. */
function hang(links: Link[]): Tree {
  const tree: Tree = new Map();
  const taken = new Set<string>();
  for (const link of links) {
    const { parent_id, child_id, connection } = link;
    const place = `${parent_id} ${place_of(connection)}`;
    if (!tree.has(child_id) && !taken.has(place)) {
      taken.add(place);
      tree.set(child_id, link);
    }
  }
  return tree;
}

/** A block comes before a shadow, and the parent that the child itself names before another. */
function rank({ parent_id, child_id }: Link, blocks: Record<string, BlockRecord>) {
  const child = blocks[child_id];
  return (child?.is_shadow ? 2 : 0) + (child?.parent_id === parent_id ? 0 : 1);
}

const name_of = ({ parent_id, child_id }: Link) => `${parent_id} ${child_id}`;
const compare = (a: Link, b: Link) => (name_of(a) < name_of(b) ? -1 : 1);

/** Of the blocks in a circle the one with the first id comes loose. */
function cut_circles(tree: Tree) {
  const seen = new Set<string>();
  for (const start of [...tree.keys()]) {
    const path: string[] = [];
    let id: string | undefined = start;
    while (id !== undefined && !seen.has(id)) {
      seen.add(id);
      path.push(id);
      id = tree.get(id)?.parent_id;
    }
    const circle = id === undefined ? [] : path.slice(path.indexOf(id)).sort();
    if (id !== undefined && path.includes(id) && circle[0]) tree.delete(circle[0]);
  }
}
