import { reporter } from './building/block_table.ts';

/** A number that is also set with a dial or a slider; the blocks that use it say which. */
export const controller_shadow = {
  controller_shadow: reporter('Number', '%1', { type: 'field_number_tavlon', name: 'NUM', custom: true }),
};
