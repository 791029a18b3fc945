import { expect, test } from 'vitest';
import { tokenize } from './syntax_tokens.ts';

test.each([
  ["Velmora.say('a # b', 1.5) # note", "object:Velmora call:say string:'a # b' number:1.5 comment:# note"],
  ["if iffy2 in 'it\\'s':", "keyword:if keyword:in string:'it\\'s'"],
  ['def 跳(高度):', 'keyword:def call:跳'],
  ["x = 'goes on\\", "string:'goes on\\"],
])('%s is coloured without losing a character', (line, coloured) => {
  const tokens = tokenize(line);
  expect(tokens.map(({ text }) => text).join('')).toBe(line);
  expect(tokens.flatMap(({ kind, text }) => (kind ? `${kind}:${text}` : [])).join(' ')).toBe(coloured);
});
