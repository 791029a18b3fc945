/*
 * Refuses unfit stored scripts before `json_to_workspace` builds anything from them. The pass over
 * the connections makes sure that both ends exist, that a place holds one child and that a child
 * has one parent. `check_levels` relies on this: it climbs from each child along a single chain,
 * looking for loops and too deep nesting.
 */
import { Blocks } from '../definitions/definitions.ts';
import type { BlockDataJson } from './block_data.ts';

/** Nobody nests so deep: to draw more would overflow the stack. */
const MOST_LEVELS = 500;

/** Throws on data that is no set of block trees of known types; the message names the block. */
export function check_block_data({ blocks, connections }: BlockDataJson) {
  const name = (id: string) => `${id} (${blocks[id]?.type ?? 'missing'})`;
  const parents = new Map<string, string>();
  const inside = new Set<string>();
  for (const [id, { type }] of Object.entries(blocks)) {
    if (!Blocks[type]) throw new Error(`Block ${id} has the unknown type "${type}"`);
  }
  for (const [parent, children] of Object.entries(connections)) {
    const places = new Set<string>();
    for (const [child, connection] of Object.entries(children)) {
      if (!blocks[parent] || !blocks[child]) {
        throw new Error(`Block ${name(parent)} holds block ${name(child)}, and one of them does not exist`);
      }
      const place = connection.type === 'next' ? 'below it' : `in input "${connection.input_name}"`;
      if (places.has(place)) {
        throw new Error(`Block ${name(parent)} has two blocks ${place}; the second is ${name(child)}`);
      }
      places.add(place);
      if (parents.has(child)) {
        throw new Error(`Block ${name(child)} hangs on two blocks, ${parents.get(child)} and ${parent}`);
      }
      parents.set(child, parent);
      // Blocks below one another share a level, so a long stack does not count as deep.
      if (connection.type === 'input') inside.add(child);
    }
  }
  check_levels(parents, inside, name);
}

function check_levels(parents: Map<string, string>, inside: Set<string>, name: (id: string) => string) {
  const levels = new Map<string, number>();
  for (const start of parents.keys()) {
    const path = new Set<string>();
    let id: string | undefined = start;
    // Ends past a top block or at a block whose level is known, so shared ancestors are climbed
    // once.
    while (id !== undefined && !levels.has(id)) {
      if (path.has(id)) throw new Error(`Block ${name(id)} is inside itself`);
      path.add(id);
      id = parents.get(id);
    }
    let level = levels.get(id ?? '') ?? 0;
    // Outermost first, since a level builds on the parent's: with B in an input of A and C below
    // B, the path C, B, A gives A 0, B 1, C 1.
    for (const seen of [...path].reverse()) {
      if (inside.has(seen)) level += 1;
      if (level > MOST_LEVELS) throw new Error(`Block ${name(seen)} is inside too many others`);
      levels.set(seen, level);
    }
  }
}
