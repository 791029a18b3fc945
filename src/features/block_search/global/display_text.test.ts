/*
 * Checks where keyword_segments cuts a text, by joining the pieces again with the matched ones in
 * angle brackets.
 */
import { expect, test } from 'vitest';
import { keyword_segments, markers } from './display_text.ts';

/**
 * Wraps a text as the value of a field is wrapped, so its brackets are markers, which the keyword
 * '[' cannot match.
 */
const value = (text: string) => markers.LeftBracket + text + markers.RightBracket;

test.each([
  ['xAbc', 'ab', 'x<Ab>c'],
  ['xAbc', ' ', 'xAbc'],
  ['xAbc', 'abd', 'xAbc'],
  [`move${value('10')}steps`, 'move 10', '<move> [<10>] steps'],
  [value('×'), '*', ' [<×>] '],
  [value('a.b'), '[', ' [a.b] '],
  ['Répéter jusqu’à 2', "repeter jusqu'a", '<Répéter jusqu’à> 2'],
  ['CAT2 （1）', 'ｔ２（', 'CA<T2 （>1）'],
  ['(a-b) 🙂', '(a-b)🙂', '<(a-b) 🙂>'],
])('in %j the keyword %j is marked as %j', (text, keyword, marked) => {
  const segments = keyword_segments(text, keyword);
  expect(segments.map(({ value, highlight }) => (highlight ? `<${value}>` : value)).join('')).toBe(marked);
});
