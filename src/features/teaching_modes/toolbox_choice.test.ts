import { expect, test } from 'vitest';
import { category_tick, choice_of, hidden_lists_of, toggle_block, toggle_category } from './toolbox_choice.ts';

const whitelist = { control: ['wait', 'break'], pen: ['stamp', 'clear'] };

// Clicks on a category's mark or on a block of Control; then the mark of Control and what is stored.
test.each([
  [['pen', 'wait'], 'mixed', ['pen'], ['wait']],
  [['wait', 'break'], false, ['control'], []],
  [['wait', 'control'], true, [], []],
  [['control', 'wait'], 'mixed', [], ['break']],
])('after clicks on %j Control is %s', (clicks, tick, toolbox, blocks) => {
  let choice = choice_of(whitelist, { toolbox: [], blocks: [] });
  for (const name of clicks) {
    choice = name in whitelist ? toggle_category(choice, name) : toggle_block(choice, 'control', name);
  }
  expect(category_tick(choice, 'control')).toBe(tick);
  expect(hidden_lists_of(choice)).toEqual({ toolbox, blocks });
  expect(choice_of(whitelist, { toolbox, blocks })).toEqual(choice);
});
