import type { BlockDataJson } from '#plyk';

/** Nobody has drawn these scripts, so their sizes are only guessed: a line for each block. */
const [LINE_HEIGHT, WIDTH] = [40, 280];

function get_stacks({ blocks }: BlockDataJson) {
  const root_of = (id: string): string => {
    const parent = blocks[id]?.parent_id;
    return parent && blocks[parent] ? root_of(parent) : id;
  };
  const lines = new Map<string, number>();
  for (const id of Object.keys(blocks)) lines.set(root_of(id), (lines.get(root_of(id)) ?? 0) + 1);
  return [...lines].flatMap(([id, count]) => {
    const place = blocks[id]?.location;
    return place ? [{ id, x: place[0], y: place[1], bottom: place[1] + count * LINE_HEIGHT }] : [];
  });
}

/** Moves scripts to the right, until they hide none of those that are there. */
export function move_beside(added: BlockDataJson, present: BlockDataJson): BlockDataJson {
  const taken = get_stacks(present);
  const moved = get_stacks(added).map((stack) => {
    let { x } = stack;
    const is_hidden = () =>
      taken.some((other) => Math.abs(other.x - x) < WIDTH && other.y < stack.bottom && stack.y < other.bottom);
    while (is_hidden()) x += WIDTH;
    return { ...added.blocks[stack.id], location: [x, stack.y] };
  });
  return { ...added, blocks: { ...added.blocks, ...Object.fromEntries(moved.map((block) => [block.id, block])) } };
}
