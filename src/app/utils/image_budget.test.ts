import { expect, test } from 'vitest';
import { image_budget } from './image_budget.ts';

test.each([
  ['photographs of a good camera', 200, 6000, 4000, 1_500_000, true],
  ['plain backgrounds', 300, 1920, 1080, 5000, true],
  ['one image of one colour, larger than any camera takes', 1, 16_000, 16_000, 40_000, false],
  ['many large images of one colour', 20, 8000, 8000, 10_000, false],
])('%s', (_, count, width, height, bytes, is_allowed) => {
  const budget = image_budget();
  const load_all = () => Array.from({ length: count }, () => budget.add_bitmap(width, height, bytes));
  if (is_allowed) expect(load_all).not.toThrow();
  else expect(load_all).toThrow();
});
