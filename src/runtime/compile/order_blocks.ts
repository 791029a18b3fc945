import type { BlockDataJson, BlockRecord } from '#plyk';

type Blocks = BlockDataJson['blocks'];

/** The order in which an entity's scripts run within a frame: from the top down, then from left to right. */
export function order_blocks(blocks: Blocks): Blocks {
  const is_placed = ({ location: [x, y] }: BlockRecord) => x !== 0 || y !== 0;
  const entries = Object.entries(blocks);
  const placed = entries.filter(([, block]) => is_placed(block));
  // Of scripts in the same place the later one runs first.
  placed.reverse().sort(([, { location: a }], [, { location: b }]) => a[1] - b[1] || a[0] - b[0]);
  return Object.fromEntries([...placed, ...entries.filter(([, block]) => !is_placed(block))]);
}
