import type { BlockDataJson } from '#plyk';

/** Nobody has drawn these scripts, so their sizes are only guessed: a line for each block. */
const [LINE_HEIGHT, WIDTH] = [40, 280];

function get_stacks({ blocks, connections }: BlockDataJson) {
  const children_of = (id: string) => Object.keys(connections[id] ?? {});
  const inside = new Set(Object.keys(connections).flatMap(children_of));
  const roots = Object.values(blocks).filter(({ id }) => !inside.has(id));
  return roots.map(({ id, location: [x, y] }) => {
    const stack = new Set([id]);
    // The set grows while it is walked.
    for (const block of stack) for (const child of children_of(block)) stack.add(child);
    return { id, x, y, bottom: y + stack.size * LINE_HEIGHT };
  });
}

/** Moves scripts to the right or down, whichever is nearer, until they hide none of those that are there. */
export function move_beside(added: BlockDataJson, present: BlockDataJson): BlockDataJson {
  const taken = get_stacks(present);
  const moved = get_stacks(added).map((stack) => {
    const height = stack.bottom - stack.y;
    const find_hidden = (x: number, y: number) =>
      taken.find((other) => Math.abs(other.x - x) < WIDTH && other.y < y + height && y < other.bottom);
    let { x, y } = stack;
    while (find_hidden(x, stack.y)) x += WIDTH;
    for (let other = find_hidden(stack.x, y); other; other = find_hidden(stack.x, y)) y = other.bottom;
    const location = y - stack.y < x - stack.x ? [stack.x, y] : [x, stack.y];
    return { ...added.blocks[stack.id], location };
  });
  return { ...added, blocks: { ...added.blocks, ...Object.fromEntries(moved.map((block) => [block.id, block])) } };
}
