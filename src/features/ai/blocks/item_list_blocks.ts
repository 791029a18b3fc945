import type { TableBlock } from '#blocks/definitions/building/block_table.ts';
import { buttons, growing, type InputPart } from '#blocks/definitions/building/changing_inputs.ts';

/** Gives a block from one to `most` items, with the buttons that add and remove them. */
export const with_items = (
  block: TableBlock,
  growth: { start: number; most: number; value?: number },
  item: (index: number) => InputPart,
): TableBlock => ({
  ...block,
  members: growing({ least: 1, ...growth }),
  layout: ({ itemCount_: count = growth.start }) => [
    ...Array.from({ length: count }, (_, index) => item(index)),
    buttons({ minus: count > 1, plus: count < growth.most }),
  ],
});
